#include "game/battle/player/pickups/item.h"
#include "game/battle/player/ship_controller.h"

// The power-ups that enemies drop.

class GunUpgradeItem : public Item {
    void ItemEffect() override {
        Item::ItemEffect();
        shipController->PowerUp();
        Announce("txt_atkup", "gunupgrade");
    }
    AUTHORED(Item)
};

class ShieldItem : public Item {
    void ItemEffect() override {
        Item::ItemEffect();
        shipController->ShieldUp();
        Announce("txt_shield", "shield");
    }
    AUTHORED(Item)
};

class MagnetItem : public Item {
    void ItemEffect() override {
        Item::ItemEffect();
        shipController->MagnetUpgrade();
        Announce("txt_magnet", "magnet");
    }
    AUTHORED(Item)
};

class MissileItem : public Item {
    void ItemEffect() override {
        Item::ItemEffect();
        shipController->ShootMissle();
        Announce("txt_missile", "missile");
    }
    AUTHORED(Item)
};

class OverLoadItem : public Item {
    void ItemEffect() override {
        Item::ItemEffect();
        shipController->OverLoad();
        Announce("txt_overload", "overload");
    }
    AUTHORED(Item)
};

// Only shows the label: wingmen are not implemented yet.
class WingmanItem : public Item {
    void ItemEffect() override {
        Item::ItemEffect();
        Announce("txt_atkup", "");
    }
    AUTHORED(Item)
};

COMPONENT(GunUpgradeItem)
COMPONENT(ShieldItem)
COMPONENT(MagnetItem)
COMPONENT(MissileItem)
COMPONENT(OverLoadItem)
COMPONENT(WingmanItem)
