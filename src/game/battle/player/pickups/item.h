#pragma once

#include "platform/engine.h"
#include "platform/scene/node.h"

class Magnet;
class ShipController;

// A pickup dropped by an enemy. It scatters, falls, pulses and disappears. It takes effect only if the ship's magnet
// pulls it in.
class Item : public Component {
public:
    void InititalScatter();   // call when it is dropped
    void ItemFall();
    void ItemPull(Magnet* magnet, ShipController* shipController);
    void StopBeingPull() { beingPull = false; }
    void ItemRemove();
    virtual void ItemEffect();

    void OnCreate() override;
    void OnDisable() override { beingPull = false; }

    std::string itemName;   // prefab name; "Coin" for every coin
    Collider* boxCollider = nullptr;
    bool onScreen = false, falling = false, beingPull = false;

protected:
    // Shows a floating label at the pickup and plays a sound.
    void Announce(const std::string& textKey, const std::string& sound);

    ShipController* shipController = nullptr;   // the ship that pulled it in

private:
    Coroutine Falling();
    Coroutine ItemDisappearing();
    Coroutine Pull(Ref<Magnet> magnet);

    void SetMovement(Coroutine coroutine);   // replaces the current movement

    CoroutineHandle movement, vanishing;
    PROPERTIES(Component)
};

class Coin : public Item {
public:
    int coinValue = 0;

    void ItemEffect() override;
    PROPERTIES(Item)
};
