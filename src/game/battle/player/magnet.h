#pragma once

#include "platform/scene/node.h"

class Item;
class ShipController;

// Attracts the pickups around the ship.
class Magnet : public Component {
public:
    void CheckItem();    // starts scanning for pickups
    void CancelPull();   // releases all pickups and stops scanning
    void CancelCheck();
    void RemoveItem(Item* item) { std::erase(itemsInRange, item); }

    void OnCreate() override;

    float magnetRange = 1.2f;   // units
    bool useMaxRange = false;   // cover the whole screen

private:
    Coroutine ItemChecking();

    std::vector<Item*> itemsInRange;   // being pulled
    CoroutineHandle checking;
    ShipController* shipController = nullptr;
    PROPERTIES(Component)
};
