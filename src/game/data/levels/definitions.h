#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/data/levels/names.h"
#include "game/data/names.h"

class DesignKeys;

// A kind of enemy. Waves copy it before they scale it.
struct Enemy {
    float baseHP = 0;
    std::string enemyName;   // also the name of its template and in the pool
    std::vector<BehaviorType> behaviors;
    EnemyType enemyType = EnemyType::Creep;
    int difficultPoint = 1;    // what it weighs when a wave's difficulty is summed up
    std::string evolveTo;      // a kind that stays what it is names itself
    bool developing = false;   // not for endless play and duels

    bool EvolveAble() const { return enemyName != evolveTo; }

    void VisitKeys(DesignKeys& key);
};

// What an enemy may leave behind.
struct DropItem {
    std::string itemId;
    std::string itemName;     // of the pickup in the pool
    float itemDropRate = 0;   // its weight among the others

    void VisitKeys(DesignKeys& key);
};

struct ShipBaseDamage {
    float cannonBaseDamage = 0, turretBaseDamage = 0, subTurretBaseDamage = 0;
    float cannonAttackSpeed = 0, turretAttackSpeed = 0, subTurretAttackSpeed = 0;   // s from shot to shot

    void VisitKeys(DesignKeys& key);
};

struct ShipData {
    // The id under which the ship stands in the table: "Ship01" for the first one, whose number is 0.
    static std::string KeyOf(int shipId);

    std::string shipId;   // "Ship01"
    std::string shipName;
    std::array<ShipBaseDamage, 5> shipBaseDamages;   // by evolve step, from 0
    // What a gun upgrade raises: the weight of a shot, or else the rate of fire.
    bool mainGunUpDamage = false, turretGunUpDamage = false, subTurretGunUpDamage = false;
    float rarityMod = 0;   // a factor of its power

    void VisitKeys(DesignKeys& key);
};

struct DroneBaseDamage {
    float mainBaseDamage = 0, secondaryBaseDamage = 0;
    float attackSpeed = 0;   // s from shot to shot

    void VisitKeys(DesignKeys& key);
};

struct DroneData {
    DRONE_NAME droneName = DRONE_NAME::Falcon;
    std::array<DroneBaseDamage, 4> droneBaseDamages;   // by evolve step, from 1
    float rarityMod = 0;

    void VisitKeys(DesignKeys& key);
};
