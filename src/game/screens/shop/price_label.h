#pragma once

#include "game/data/names.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

// A price with its currency's icon, or the request to watch a video.
class PriceLabel : public Component {
public:
    // An `oldPrice` above the price is shown struck through.
    void Show(ItemSupplyTypeCurrency currency, int price, int oldPrice = 0);
    void SetColor(Color color) { amount->color = color; }

private:
    Sprite* icon = nullptr;
    Text* amount = nullptr;
    Optional<Text*> oldAmount;
    PROPERTIES(Component, icon, amount, oldAmount)
};
