#pragma once

#include "game/session/shop/packs.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

// Shows a pack in the shop's list or in a popup, and keeps its price and countdown current. Each prefab names the parts
// that it has room for.
class PackCard : public Component {
public:
    void Show(const ItemCrystalsPacksData& pack);
    const ItemCrystalsPacksData* Pack() const { return pack; }
    void Confirm();   // opens the purchase popup

    void Update() override;

private:
    void ShowShips();
    void ShowCrystals();

    const ItemCrystalsPacksData* pack = nullptr;

    Sprite* picture = nullptr;
    Text* price = nullptr;
    Optional<Text*> title, description;
    Optional<Node*> contents;
    Optional<Sprite*> shipBefore, shipAfter;   // on an evolve pack's picture
    Optional<Text*> countdown;                 // its parent is the tag
    Optional<Text*> licenseTime;               // its parent covers the price
    Optional<Text*> crystals, extraBoxes;
    METHODS(Confirm)
    PROPERTIES(Component, picture, price, title, description, contents, shipBefore, shipAfter, countdown, licenseTime,
               crystals, extraBoxes)
};
