#pragma once

// Level-design files store these enums by number: only append new values.

// What an enemy, or a whole wave, can do.
enum class BehaviorType {
    Dive,
    Stalk,
    Shoot,
    Retreat,
    SDive,
    ODive,
    FreeShooting,
    MassDive,
    AimShooting,
    TrainDive,
    StickDive,
    DragonFlyDive,
};

enum class BehaviorScript {
    MixedBalance,
    MixedDiveFocus,
    MixedShootFocus,
    ShootOnlyStraight,
    ShootOnlyAim,
    DiveOnlyStraight,
    DiveOnlyHoming,
    StalkWave,
    FreeWave,
    AsteroidWave,
    BossWave,
    StaticWave,
    FastAsteroidWave,
    FloatingWave,
    MixedBalanceWeak,
    AimedShotOnlyWeak,
};

enum class WaveType { Formation, Free, Boss, MiniBoss, Elite, Meteor, Stalk, Floating, Sequence };

inline bool IsFight(WaveType type) { return type == WaveType::Boss || type == WaveType::MiniBoss; }

enum class EnemyType { Creep, Boss, MiniBoss, Elite, Meteor, Obstacle };
