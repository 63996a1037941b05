#pragma once

#include <string>

#include "level/names.h"

// What the game reports of a battle. Nothing of it leaves the device yet.
class AnalyticInGame {
public:
    static void PassWave() {}
    static void SetBossMiniBossDuration(WaveType, float /*seconds*/) {}
    static void Die(int /*wave*/) {}
    static void DieAtBossPhase(int /*phase*/) {}
    static void KillEnemy(const std::string&) {}   // "creep" or "elite"
};
