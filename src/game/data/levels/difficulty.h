#pragma once

#include <vector>

#include "game/data/levels/names.h"
#include "platform/io/record.h"

// Enemy stats for a wave, interpolated between the asset's rows of rising difficulty.
struct Difficult {
    int level = 1;   // the campaign level with this difficulty
    float difficulty = 1;
    float mobHP = 1;
    float mobType = 1;        // scales the budget for evolving enemies into stronger types
    float mobBehavior = 10;   // behaviour difficulty, before the wave's own multiplier
    int mobNumber = 1;

    // Interpolates the other fields between two rows at the current `difficulty`.
    void CalculateDifficult(const Difficult& lower, const Difficult& higher, int mobCount);

    RECORD(level, difficulty, mobHP, mobType, mobBehavior, mobNumber)
};

// Enemy aggression: multipliers for the matching values in DifficultScaling. Cooldowns are divided instead, so higher
// is always harder.
struct MobBehaviorDifficult {
    float difficulty = 1;
    float initialSpeed = 1;
    float acceleration = 1;
    float diveMaxNumber = 1;
    float diveCoolDown = 1;
    float diveTurnRate = 1;
    float bulletSpeed = 1;
    float bulletMaxNumber = 1;
    float bulletCoolDown = 1;
    float formationSpeed = 1;
    float stalkCoolDown = 1;
    float stalkAccel = 1;
    float fastAsteroidSpeed = 1;

    // Interpolates the other fields between two rows at the current `difficulty`.
    void CalculateDifficult(const MobBehaviorDifficult& lower, const MobBehaviorDifficult& higher, int mobCount);

    RECORD(difficulty, initialSpeed, acceleration, diveMaxNumber, diveCoolDown, diveTurnRate, bulletSpeed,
           bulletMaxNumber, bulletCoolDown, formationSpeed, stalkCoolDown, stalkAccel, fastAsteroidSpeed)
};

// Difficulty tuning, loaded from Data/DifficultScaling.json.
struct DifficultScaling {
    float initialSpeed = 3.5f;    // of a dive, units/s
    float diveAcceleration = 4;   // units/s²
    int maxDiveNumber = 1;
    float diveCoolDown = 9;     // s
    float turnRate = 30;        // degrees/s
    float bulletSpeed = 2.5f;   // units/s
    int maxBulletNumber = 1;
    float bulletCoolDown = 8;       // s
    float stalkCoolDown = 0.75f;    // s
    float stalkAccel = 4;           // units/s²
    float fastAsteroidSpeed = 10;   // units/s

    // Endless mode: the growth per wave, the first wave's difficulty, and how far ahead a strong ship starts.
    float endlessScaleFactor = 1.1f;
    float endlessFirstWaveDif = 350;
    float endlessBalanceMod = 0.93f;

    float baseShipPower = 350;
    float baseDronePower = 70;

    // Gold per endless wave.
    int hoarderWaveGold = 108;
    int bossWaveGold = 96;
    int miniBossWaveGold = 84;
    int eliteWaveGold = 72;
    int normalWaveGold = 60;

    int easierWaveAmount = 5;   // endless mode starts this many waves below the ship's power
    std::vector<int> upgradeShipBaseGolds;
    std::vector<int> shipUpgradeKs;

    // Power gained per level and per evolve step.
    float shipUpgradeAmount = 0.343f;
    float droneUpgradeAmount = 0.3f;
    float shipEvolvePower = 0.5f;
    float droneEvolvePower = 0.5f;

    // A battle's waves oscillate between these difficulty multipliers.
    float baseMod = 0.65f;
    float maxMod = 1.35f;
    float modChange = 0.35f;

    float minBossDifficult = 70;
    float maxBossDifficult = 4241;

    // Both are sorted by rising difficulty.
    std::vector<Difficult> difficults;
    std::vector<MobBehaviorDifficult> mobBehaviorDifficults;

    // Returns the interpolated row: the last row above the table's range, default values below it.
    Difficult LevelRow(float difficulty) const;
    MobBehaviorDifficult MobBehaviorRow(float difficulty) const;

    RECORD(initialSpeed, diveAcceleration, maxDiveNumber, diveCoolDown, turnRate, bulletSpeed, maxBulletNumber,
           bulletCoolDown, stalkCoolDown, stalkAccel, fastAsteroidSpeed, endlessScaleFactor, endlessFirstWaveDif,
           endlessBalanceMod, baseShipPower, baseDronePower, hoarderWaveGold, bossWaveGold, miniBossWaveGold,
           eliteWaveGold, normalWaveGold, easierWaveAmount, upgradeShipBaseGolds, shipUpgradeKs, shipUpgradeAmount,
           droneUpgradeAmount, shipEvolvePower, droneEvolvePower, baseMod, maxMod, modChange, minBossDifficult,
           maxBossDifficult, difficults, mobBehaviorDifficults)
};

// A weighted choice of behaviour for generated waves.
struct RandomBehavior {
    BehaviorScript behaviorScript = BehaviorScript::MixedBalance;
    int percento = 0;   // relative weight
    WaveType waveType = WaveType::Formation;

    RECORD(behaviorScript, percento, waveType)
};
