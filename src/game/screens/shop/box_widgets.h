#pragma once

#include "game/screens/shop/price_label.h"
#include "platform/animation/animator.h"

// A loot box, with its ship on the lid. Its clips are Idle, Rattle and Open.
class BoxView : public Component {
public:
    void ChangeViewBox(BOX_TYPE box);
    void Play(std::string_view clip) { GetNode()->Get<Animator>()->Play(clip); }

private:
    Node* parts = nullptr;
    Sprite *face = nullptr, *ship = nullptr;
    PROPERTIES(Component, parts, face, ship)
};

// The button that opens one box or five, with its price or the word "free".
class OpenBoxButton : public Component {
public:
    void Show(BOX_TYPE box);
    void SetPrimary(bool isPrimary);   // gold instead of blue

private:
    int count = 1;
    Text* title = nullptr;
    PriceLabel* price = nullptr;
    Node* glint = nullptr;
    Text* freeBoxes = nullptr;   // how many there are
    PROPERTIES(Component, count, title, price, glint, freeBoxes)
};

// "classic", "rare" or "epic", as in sprite names.
std::string StyleOf(BOX_TYPE box);
