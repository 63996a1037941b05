#pragma once

#include <vector>

#include "game/data/levels/names.h"
#include "platform/io/record.h"

// What a wave's enemies are like. The asset holds rows of rising difficulty; a wave gets what lies between two.
struct Difficult {
    int level = 1;   // the campaign level that asks for this much
    float difficulty = 1;
    float mobHP = 1;
    float mobType = 1;        // raises the points by which enemies evolve into stronger kinds
    float mobBehavior = 10;   // the difficulty of the enemies' behaviour, before a wave's own factor
    int mobNumber = 1;

    // Fills in what belongs to the difficulty that is set, between two rows.
    void CalculateDifficult(const Difficult& lower, const Difficult& higher, int mobCount);

    RECORD(level, difficulty, mobHP, mobType, mobBehavior, mobNumber)
};

// How boldly enemies act: factors of the values of the same name in DifficultScaling.
// Those of the cool-downs divide, so that more is always harder.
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

    // Fills in what belongs to the difficulty that is set, between two rows.
    void CalculateDifficult(const MobBehaviorDifficult& lower, const MobBehaviorDifficult& higher, int mobCount);

    RECORD(difficulty, initialSpeed, acceleration, diveMaxNumber, diveCoolDown, diveTurnRate, bulletSpeed,
           bulletMaxNumber, bulletCoolDown, formationSpeed, stalkCoolDown, stalkAccel, fastAsteroidSpeed)
};

// All tuning of difficulty: Data/DifficultScaling.json.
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

    // Endless play: the first wave's difficulty, its growth from wave to wave, and how far a strong ship starts.
    float endlessScaleFactor = 1.1f;
    float endlessFirstWaveDif = 350;
    float endlessBalanceMod = 0.93f;

    float baseShipPower = 350;
    float baseDronePower = 70;

    // Gold of an endless wave.
    int hoarderWaveGold = 108;
    int bossWaveGold = 96;
    int miniBossWaveGold = 84;
    int eliteWaveGold = 72;
    int normalWaveGold = 60;

    int easierWaveAmount = 5;   // waves by which endless play starts below the ship's power
    std::vector<int> upgradeShipBaseGolds;
    std::vector<int> shipUpgradeKs;

    // What a level and an evolve step add to the power.
    float shipUpgradeAmount = 0.343f;
    float droneUpgradeAmount = 0.3f;
    float shipEvolvePower = 0.5f;
    float droneEvolvePower = 0.5f;

    // The waves of a battle swing between these factors of the difficulty.
    float baseMod = 0.65f;
    float maxMod = 1.35f;
    float modChange = 0.35f;

    float minBossDifficult = 70;
    float maxBossDifficult = 4241;

    // Both rise from row to row.
    std::vector<Difficult> difficults;
    std::vector<MobBehaviorDifficult> mobBehaviorDifficults;

    // What belongs to a difficulty: the last row's values above it, those of a new row below the first.
    Difficult LevelRow(float difficulty) const;
    MobBehaviorDifficult MobBehaviorRow(float difficulty) const;

    RECORD(initialSpeed, diveAcceleration, maxDiveNumber, diveCoolDown, turnRate, bulletSpeed, maxBulletNumber,
           bulletCoolDown, stalkCoolDown, stalkAccel, fastAsteroidSpeed, endlessScaleFactor, endlessFirstWaveDif,
           endlessBalanceMod, baseShipPower, baseDronePower, hoarderWaveGold, bossWaveGold, miniBossWaveGold,
           eliteWaveGold, normalWaveGold, easierWaveAmount, upgradeShipBaseGolds, shipUpgradeKs, shipUpgradeAmount,
           droneUpgradeAmount, shipEvolvePower, droneEvolvePower, baseMod, maxMod, modChange, minBossDifficult,
           maxBossDifficult, difficults, mobBehaviorDifficults)
};

// How likely a generated wave behaves in a way, among others.
struct RandomBehavior {
    BehaviorScript behaviorScript = BehaviorScript::MixedBalance;
    int percento = 0;   // its weight
    WaveType waveType = WaveType::Formation;

    RECORD(behaviorScript, percento, waveType)
};
