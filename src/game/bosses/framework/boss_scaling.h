#pragma once

#include <string>

#include "platform/io/json.h"

struct DifficultScaling;

// A boss's or miniboss's attack stats, interpolated by difficulty between the minimum and maximum values in
// Data/bossscaling.txt.
class BossScaling {
public:
    BossScaling(std::string bossName, const DifficultScaling& range, float difficulty);

    // If the stat is missing, logs an error and leaves `value` unchanged.
    void Read(const std::string& stat, float& value) const;
    void Read(const std::string& stat, int& value) const;   // truncates

    // Clamps the battle's boss difficulty to the valid range, stores it and returns it.
    static float ClampBattleDifficulty();

private:
    std::string bossName;
    Json entry;
    float fraction;   // 0 at minimum difficulty, 1 at maximum
};
