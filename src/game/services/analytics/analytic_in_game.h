#pragma once

#include <string>

#include "game/data/levels/names.h"
#include "game/data/names.h"

// Battle analytics. Nothing is sent yet.
class AnalyticInGame {
public:
    static void PassWave() {}
    static void SetBossMiniBossDuration(WaveType, float /*seconds*/) {}
    static void Die(int /*wave*/) {}
    static void DieAtBossPhase(int /*phase*/) {}
    static void KillEnemy(const std::string&) {}   // "creep" or "elite"
    static void Revive(bool /*byAdvertisement*/, bool /*free*/, int /*crystals*/) {}
    static void UseShip(int /*life*/, int /*shipId*/) {}
    static void UseDrone(DRONE_NAME /*left*/, DRONE_NAME /*right*/) {}

    // Boosters used in this battle.
    inline static bool booster_gunupgrade = false, booster_overload = false, booster_shield = false;
};
