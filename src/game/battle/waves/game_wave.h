#pragma once

#include <map>

#include "game/data/levels/definitions.h"
#include "game/data/levels/difficulty.h"
#include "game/data/levels/enemy_slot.h"

// One wave, ready to be played: all that the battle has worked out ahead. The wave runner works on a copy of its own.
struct GameWave {
    std::vector<Enemy> enemies;          // scaled for this wave
    std::vector<EnemySlot> enemySlots;   // of each enemy
    std::vector<BehaviorType> behaviorTypes;
    Difficult waveDifficult;
    MobBehaviorDifficult mobDifficult;   // rises while the wave takes too long
    std::string formationName;
    float waveGold = 0;      // of all its enemies together
    float hoarderGold = 0;   // of its hoarder
    WaveType waveType = WaveType::Formation;
    BehaviorScript behaviorScript = BehaviorScript::MixedBalance;
    bool swap = false;          // swinging enemies also change places
    bool dropPowerUp = false;   // one comes as the wave starts
    std::string powerUpName;
    bool timeLimiting = false;
    std::map<std::string, std::vector<std::string>> meAndTheBoys;   // whom an enemy brings along
    std::map<int, std::vector<std::string>> dropPowerUpWhen;        // what each so-manieth kill leaves behind
};
