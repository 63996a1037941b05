#pragma once

#include "platform/scene/node.h"

class Magnet;
class ShipController;

// What falls from destroyed enemies. It scatters, falls, blinks and vanishes, unless the ship's magnet draws it in:
// only then it has its effect.
class Item : public Component {
public:
    void InititalScatter();   // it has just been dropped
    void ItemFall();
    void ItemPull(Magnet* magnet, ShipController* shipController);
    void StopBeingPull() { beingPull = false; }
    void ItemRemove();
    virtual void ItemEffect();

    void Created() override;
    void Disabled() override { beingPull = false; }

    std::string itemName;   // of its template; "Coin" for every coin
    Collider* boxCollider = nullptr;
    bool onScreen = false, falling = false, beingPull = false;

protected:
    // How a power-up tells of itself: a text at its place and a sound.
    void Announce(const std::string& textKey, const std::string& sound);

    ShipController* shipController = nullptr;   // that has drawn it in

private:
    Routine Falling();
    Routine ItemDisappearing();
    Routine Pull(Ref<Magnet> magnet);

    void Go(Routine way);   // the one way on which it is now

    Running way, vanishing;
    AUTHORED(Component)
};

class Coin : public Item {
public:
    int coinValue = 0;

    void ItemEffect() override;
    AUTHORED(Item)
};
