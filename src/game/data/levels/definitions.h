#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/data/levels/names.h"
#include "game/data/names.h"

class DesignKeys;

// An enemy type. Waves copy it before scaling it.
struct Enemy {
    float baseHP = 0;
    std::string enemyName;   // also its prefab name and pool key
    std::vector<BehaviorType> behaviors;
    EnemyType enemyType = EnemyType::Creep;
    int difficultPoint = 1;    // contribution to a wave's total difficulty
    std::string evolveTo;      // its own name if it doesn't evolve
    bool developing = false;   // excluded from endless mode and duels

    bool EvolveAble() const { return enemyName != evolveTo; }

    void VisitKeys(DesignKeys& key);
};

// An item that enemies can drop.
struct DropItem {
    std::string itemId;
    std::string itemName;     // the pickup's pool key
    float itemDropRate = 0;   // relative weight

    void VisitKeys(DesignKeys& key);
};

struct ShipBaseDamage {
    float cannonBaseDamage = 0, turretBaseDamage = 0, subTurretBaseDamage = 0;
    float cannonAttackSpeed = 0, turretAttackSpeed = 0, subTurretAttackSpeed = 0;   // s between shots

    void VisitKeys(DesignKeys& key);
};

struct ShipData {
    // Returns the table key for a zero-based ship id: 0 gives "Ship01".
    static std::string KeyOf(int shipId);

    std::string shipId;   // "Ship01"
    std::string shipName;
    std::array<ShipBaseDamage, 5> shipBaseDamages;   // by evolve step, from 0
    // True if a gun upgrade raises damage, false if it raises the fire rate.
    bool mainGunUpDamage = false, turretGunUpDamage = false, subTurretGunUpDamage = false;
    float rarityMod = 0;   // power multiplier

    void VisitKeys(DesignKeys& key);
};

struct DroneBaseDamage {
    float mainBaseDamage = 0, secondaryBaseDamage = 0;
    float attackSpeed = 0;   // s between shots

    void VisitKeys(DesignKeys& key);
};

struct DroneData {
    DRONE_NAME droneName = DRONE_NAME::Falcon;
    std::array<DroneBaseDamage, 4> droneBaseDamages;   // by evolve step, from 1
    float rarityMod = 0;

    void VisitKeys(DesignKeys& key);
};
