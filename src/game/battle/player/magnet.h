#pragma once

#include "platform/scene/node.h"

class Item;
class ShipController;

// Draws in the pickups around the ship.
class Magnet : public Component {
public:
    void CheckItem();    // from now on it looks for them
    void CancelPull();   // lets go of all and looks no further
    void CancelCheck();
    void RemoveItem(Item* item) { std::erase(itemsInRange, item); }   // that one has gone

    void Created() override;

    float magnetRange = 1.2f;   // units
    bool useMaxRange = false;   // it reaches across the screen

private:
    Routine ItemChecking();

    std::vector<Item*> itemsInRange;   // those that it draws in
    Running checking;
    ShipController* shipController = nullptr;
    AUTHORED(Component)
};
