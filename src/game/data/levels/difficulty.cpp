/*
 * Looks up enemy stats for a difficulty that may fall between two rows of a table.
 * RowForDifficulty finds the neighbouring rows and calls the row type's CalculateDifficult, which
 * passes its list of member pointers to Interpolate. A new factor must be added to its list here,
 * or interpolated rows keep its default.
 */
#include "game/data/levels/difficulty.h"

namespace {

constexpr float MobBehaviorDifficult::*behaviorFactors[] = {
    &MobBehaviorDifficult::initialSpeed,    &MobBehaviorDifficult::acceleration,
    &MobBehaviorDifficult::diveMaxNumber,   &MobBehaviorDifficult::diveCoolDown,
    &MobBehaviorDifficult::diveTurnRate,    &MobBehaviorDifficult::bulletSpeed,
    &MobBehaviorDifficult::bulletMaxNumber, &MobBehaviorDifficult::bulletCoolDown,
    &MobBehaviorDifficult::formationSpeed,  &MobBehaviorDifficult::stalkCoolDown,
    &MobBehaviorDifficult::stalkAccel,      &MobBehaviorDifficult::fastAsteroidSpeed};

// level and mobNumber aren't listed, so an interpolated row keeps their default of 1.
constexpr float Difficult::*levelFactors[] = {&Difficult::mobHP, &Difficult::mobType, &Difficult::mobBehavior};

// The caller must set row.difficulty first, as it determines t. For 150 between rows at 100 and
// 200, t is 0.5, and factors of 2 and 4 give 3.
template <class Row, size_t count>
void Interpolate(Row& row, const Row& lower, const Row& higher, float Row::*const (&factors)[count]) {
    // Handle the ends exactly, which also avoids dividing by zero between two equal rows.
    float t = row.difficulty == lower.difficulty ? 0
              : row.difficulty == higher.difficulty
                  ? 1
                  : (row.difficulty - lower.difficulty) / (higher.difficulty - lower.difficulty);
    for (auto factor : factors) {
        row.*factor = t == 0 ? lower.*factor : t == 1 ? higher.*factor : Lerp(lower.*factor, higher.*factor, t);
    }
}

template <class Row>
Row RowForDifficulty(const std::vector<Row>& rows, float difficulty) {
    // The last row is returned unchanged, so its difficulty can be lower than the one asked for.
    if (!rows.empty() && difficulty >= rows.back().difficulty) return rows.back();
    Row row;
    row.difficulty = difficulty;
    for (size_t index = 0; index + 1 < rows.size(); ++index) {
        // Both ends count as inside. With rows at 100, 200 and 300, a difficulty of 200 matches
        // the first pair and copies the factors of its higher row.
        if (rows[index].difficulty > difficulty || difficulty > rows[index + 1].difficulty) continue;
        row.CalculateDifficult(rows[index], rows[index + 1], 0);
        break;
    }
    return row;
}

}   // namespace

void Difficult::CalculateDifficult(const Difficult& lower, const Difficult& higher, int) {
    Interpolate(*this, lower, higher, levelFactors);
    bool between = difficulty != lower.difficulty && difficulty != higher.difficulty;
    // Values from 0 to 1.5 would give 0.75 halfway, which is raised to 1. An exact match keeps the
    // row's own value, even below 1.
    if (between) mobType = std::max(mobType, 1.0f);
}

void MobBehaviorDifficult::CalculateDifficult(const MobBehaviorDifficult& lower, const MobBehaviorDifficult& higher,
                                              int) {
    Interpolate(*this, lower, higher, behaviorFactors);
}

Difficult DifficultScaling::LevelRow(float difficulty) const { return RowForDifficulty(difficults, difficulty); }

MobBehaviorDifficult DifficultScaling::MobBehaviorRow(float difficulty) const {
    return RowForDifficulty(mobBehaviorDifficults, difficulty);
}
