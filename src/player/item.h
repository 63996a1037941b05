#pragma once

#include "platform/scene/node.h"

class Collider;
class Magnet;
class ShipController;

// What falls from destroyed enemies. It scatters, falls, blinks and vanishes, unless the ship's magnet draws it in:
// only then it has its effect.
class Item : public Component {
public:
    void InititalScatter();   // it has just been dropped
    void ItemFall();
    void ItemPull(Magnet* magnet, ShipController* shipController);
    void StopBeingPull();
    void ItemRemove();
    virtual void ItemEffect();

    void Created() override;
    void Disabled() override;

    std::string itemName;   // of its template; "Coin" for every coin
    Collider* boxCollider = nullptr;
    bool onScreen = false, falling = false, beingPull = false;

protected:
    ShipController* shipController = nullptr;   // that has drawn it in
    float maxSpeed = 1.5f;                      // units/s
    AUTHORED(Component)
};

class Coin : public Item {
public:
    int coinValue = 0;

    void ItemEffect() override;
    AUTHORED(Item)
};
