#pragma once

#include "game/data/levels/names.h"

// Game balance formulas. The parameters come from the difficulty asset; tools/economy simulates them.
class Formula {
public:
    // Power and its multipliers. Levels start at 1, evolve steps at 0.
    static float GetShipRarityMod(int shipId);   // 1 for an unknown ship
    static float GetShipUpgradeModifier(int level);
    static float GetShipEvolveModifier(int evolve);
    static float GetShipPower(int level, int evolve, float rarityMod);
    static float GetDroneUpgradeModifier(int level);
    static float GetDroneEvolveModifier(int evolve);
    static float GetDronePower(int level, int evolve, float rarityMod);

    // Gold needed to upgrade a ship or a drone from this level.
    static int UpgradeShipCost(int level);
    // Pieces for an evolve step.
    static int GetPieceCostToEvolveShip(int evolve);

    // Below level 1 there is only the trial flight, which counts as level 8.
    static constexpr int GetBalancedLevel(int level) { return level < 1 ? 8 : level; }
    // The ship power that a campaign level is balanced for.
    static int GetLevelDifficulty(int level);
    // The campaign level that a hard level is balanced like: 42 for the first.
    static int GetCampaignLevelOfHardLevel(int hardLevel);
    // Gold for the first win.
    static int LevelReward(int level, bool isHardMode);
    // Gold that a campaign level drops as coins, hoarders included.
    static float LevelCoins(int level);

    // The wave at which a ship starts endless mode: 1, 6, 11 ...
    static int GetEndlessStartWaveNumber(int level, int evolve, float rarityMod);
    static float GetEndLessMobHp(int wave);
    // Grows with each wave of the type. Increments `counter`, the caller's count of those waves.
    static float GetEndlessWaveGold(WaveType waveType, bool hasHoarder, int& counter);
};
