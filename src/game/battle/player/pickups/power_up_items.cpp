/*
 * Each item turns its effect into one call on the ship controller, except the wingman item. The
 * shared Item effect runs first, then the power-up starts, then the label is announced. Nothing is
 * returned by the controller, so the announcement is made even when the controller ignores the
 * call, for example because the gun upgrade comes during the fly-out.
 */
#include "game/battle/player/pickups/item.h"
#include "game/battle/player/ship_controller.h"

// The power-ups that enemies drop.

class GunUpgradeItem : public Item {
    void ItemEffect() override {
        Item::ItemEffect();
        shipController->PowerUp();
        Announce("txt_atkup", "gunupgrade");
    }
    PROPERTIES(Item)
};

class ShieldItem : public Item {
    void ItemEffect() override {
        Item::ItemEffect();
        shipController->ShieldUp();
        Announce("txt_shield", "shield");
    }
    PROPERTIES(Item)
};

class MagnetItem : public Item {
    void ItemEffect() override {
        Item::ItemEffect();
        shipController->MagnetUpgrade();
        Announce("txt_magnet", "magnet");
    }
    PROPERTIES(Item)
};

class MissileItem : public Item {
    void ItemEffect() override {
        Item::ItemEffect();
        // Missiles are launched at once and leave no timer behind, unlike the overload, shield and
        // magnet, which run for a number of seconds.
        shipController->ShootMissle();
        Announce("txt_missile", "missile");
    }
    PROPERTIES(Item)
};

class OverLoadItem : public Item {
    void ItemEffect() override {
        Item::ItemEffect();
        shipController->OverLoad();
        Announce("txt_overload", "overload");
    }
    PROPERTIES(Item)
};

// Shows its label and has no effect on the ship.
class WingmanItem : public Item {
    void ItemEffect() override {
        Item::ItemEffect();
        Announce("txt_atkup", "");
    }
    PROPERTIES(Item)
};

COMPONENT(GunUpgradeItem)
COMPONENT(ShieldItem)
COMPONENT(MagnetItem)
COMPONENT(MissileItem)
COMPONENT(OverLoadItem)
COMPONENT(WingmanItem)
