#pragma once

#include <string>

// What the game reports of a battle. Nothing of it leaves the device yet.
class AnalyticInGame {
public:
    static void KillEnemy(const std::string&) {}   // "creep" or "elite"
};
