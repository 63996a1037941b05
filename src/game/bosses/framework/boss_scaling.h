#pragma once

#include <string>

#include "platform/io/json.h"

struct DifficultScaling;

// The attack numbers of one boss or miniboss for a battle's difficulty. Data/bossscaling.txt holds each of them for the
// lowest and for the highest.
class BossScaling {
public:
    BossScaling(std::string bossName, const DifficultScaling& range, float difficult);

    // Leaves the value as it is, with a line in the log, when the table lacks it.
    void Read(const std::string& stat, float& value) const;
    void Read(const std::string& stat, int& value) const;   // the fraction is dropped

    // Brings the battle's own boss difficulty into the range, for the rest of the battle.
    static float ClampOfBattle();

private:
    std::string bossName;
    Json entry;
    float share;   // of the way from the lowest to the highest
};
