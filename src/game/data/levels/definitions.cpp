/*
 * Binds the fields of the enemy, item, ship and drone records to their short JSON keys. Each
 * VisitKeys serves both directions, so a key changed here changes what is read and what is
 * written.
 */
#include "game/data/levels/definitions.h"

#include "game/data/levels/design_keys.h"

void Enemy::VisitKeys(DesignKeys& key) {
    key("hp", baseHP);
    key("n", enemyName);
    key("bh", behaviors);
    key("et", enemyType);
    key("dp", difficultPoint);
    key("e", evolveTo);
    key("dev", developing);
}

void DropItem::VisitKeys(DesignKeys& key) {
    key("id", itemId);
    key("n", itemName);
    key("dr", itemDropRate);
}

void ShipBaseDamage::VisitKeys(DesignKeys& key) {
    key("cbd", cannonBaseDamage);
    key("tbd", turretBaseDamage);
    key("stbd", subTurretBaseDamage);
    key("cas", cannonAttackSpeed);
    key("tas", turretAttackSpeed);
    key("stas", subTurretAttackSpeed);
}

std::string ShipData::KeyOf(int shipId) {
    // Ids are zero-based but keys count from 1, padded to two digits: 8 gives "Ship09" and 9 gives
    // "Ship10".
    std::string number = std::to_string(shipId + 1);
    return (number.size() < 2 ? "Ship0" : "Ship") + number;
}

void ShipData::VisitKeys(DesignKeys& key) {
    key("id", shipId);
    key("sn", shipName);
    key("sd", shipBaseDamages);
    key("mup", mainGunUpDamage);
    key("tup", turretGunUpDamage);
    key("stup", subTurretGunUpDamage);
    // Without the fallback a missing multiplier would read as 0 and wipe out the ship's power.
    key("rm", rarityMod, 1);
}

void DroneBaseDamage::VisitKeys(DesignKeys& key) {
    key("mbd", mainBaseDamage);
    key("sbd", secondaryBaseDamage);
    key("as", attackSpeed);
}

void DroneData::VisitKeys(DesignKeys& key) {
    key("dn", droneName);
    key("dd", droneBaseDamages);
    key("rm", rarityMod, 1);
}
