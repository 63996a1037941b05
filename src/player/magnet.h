#pragma once

#include "platform/scene/node.h"

class Collider;
class Item;
class ShipController;

// Draws in the pickups around the ship.
class Magnet : public Component {
public:
    void CheckItem();    // from now on it looks for them
    void CancelPull();   // lets go of all and looks no further
    void CancelCheck();
    void RemoveItem(Item* item);   // that one has gone

    float magnetRange = 1.2f;   // units
    bool useMaxRange = false;

private:
    AUTHORED(Component)
};
