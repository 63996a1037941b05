#pragma once

#include <map>

#include "game/data/levels/definitions.h"
#include "game/data/levels/difficulty.h"
#include "game/data/levels/enemy_slot.h"

// One wave, precomputed when the level loads. WaveController works on its own copy.
struct GameWave {
    std::vector<Enemy> enemies;          // scaled for this wave
    std::vector<EnemySlot> enemySlots;   // parallel to enemies
    std::vector<BehaviorType> behaviorTypes;
    Difficult waveDifficult;
    MobBehaviorDifficult mobDifficult;   // rises while the wave takes too long
    std::string formationName;
    float waveGold = 0;      // total over its enemies
    float hoarderGold = 0;   // carried by its hoarder
    WaveType waveType = WaveType::Formation;
    BehaviorScript behaviorScript = BehaviorScript::MixedBalance;
    bool swap = false;          // swinging enemies also swap slots
    bool dropPowerUp = false;   // drop one when the wave starts
    std::string powerUpName;
    bool timeLimiting = false;
    std::map<std::string, std::vector<std::string>> meAndTheBoys;   // minions by enemy name
    std::map<int, std::vector<std::string>> dropPowerUpWhen;        // drops by kill number
};
