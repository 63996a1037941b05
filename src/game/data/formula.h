#pragma once

#include "game/data/levels/names.h"

// The arithmetic of the game's balance. Its numbers come from the difficulty asset; tools/economy plays them through.
class Formula {
public:
    // Factors of the power at a level, from 1, and an evolve step, from 0.
    static float GetShipUpgradeModifier(int level);
    static float GetShipEvolveModifier(int evolve);
    static float GetShipPower(int level, int evolve, float rarityMod);
    static float GetDroneUpgradeModifier(int level);
    static float GetDroneEvolveModifier(int evolve);
    static float GetDronePower(int level, int evolve, float rarityMod);

    // Gold for the next level of a ship that has this one.
    static int UpgradeShipCost(int level);
    // Pieces for an evolve step.
    static int GetPieceCostToEvolveShip(int evolve);

    // The power that a campaign level asks for.
    static int GetLevelDifficulty(int level);
    // Gold of its first win. Hard levels are balanced like campaign levels from 42 on.
    static int LevelReward(int level, bool isHardMode);

    // Where a ship begins in endless play: 1, 6, 11 ...
    static int GetEndlessStartWaveNumber(int level, int evolve, float rarityMod);
    static float GetEndLessMobHp(int wave);
    // Rises with each wave of its kind, which the caller's counter counts.
    static float GetEndlessWaveGold(WaveType waveType, bool hasHoarder, int& counter);
};
