/*
 * Turns a difficulty into concrete attack stats. The constructor reduces the difficulty to one
 * fraction and copies the boss's entry from the game data; Read then uses that fraction to
 * interpolate any stat of the entry. ClampBattleDifficulty works on the running battle instead and
 * needs no instance.
 */
#include "game/bosses/framework/boss_scaling.h"

#include "game/battle/modes/game_controller.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "platform/base/log.h"

BossScaling::BossScaling(std::string bossName, const DifficultScaling& range, float difficulty)
    : bossName(std::move(bossName)),
      fraction(Static::DifficultStatCalculate(difficulty, range.minBossDifficult, range.maxBossDifficult, 0, 1)) {
    const std::vector<Json>& entries = GameData::Instance()->bossScalings.Items();
    // The lambda must compare with the member, because the parameter of the same name has already
    // been moved from.
    auto found = std::ranges::find_if(
        entries, [this](const Json& entry) { return entry["boss_name"].AsString() == this->bossName; });
    if (found != entries.end()) entry = *found;
}

void BossScaling::Read(const std::string& stat, float& value) const {
    const Json &lowest = entry[stat + "_min"], &highest = entry[stat + "_max"];
    if (!lowest.IsNumber() || !highest.IsNumber()) {
        return LogError("Data/bossscaling.txt has no \"" + stat + "\" for " + bossName);
    }
    // The "_min" value belongs to the lowest difficulty and needn't be the smaller number: from 4
    // to 2 at a fraction of 0.25 gives 3.5.
    value = Lerp(static_cast<float>(lowest.AsNumber()), static_cast<float>(highest.AsNumber()), fraction);
}

// Goes through the float version, so a missing stat hands the old value back. From 2 to 5 at a
// fraction of 0.5 gives 3.5, stored as 3.
void BossScaling::Read(const std::string& stat, int& value) const {
    auto exact = static_cast<float>(value);
    Read(stat, exact);
    value = static_cast<int>(exact);
}

float BossScaling::ClampBattleDifficulty() {
    const DifficultScaling& range = GameData::Instance()->difficultScaling;
    // A reference, so the assignment below changes the controller's own value.
    float& difficulty = GameController::Instance()->bossDifficult;
    return difficulty = std::clamp(difficulty, range.minBossDifficult, range.maxBossDifficult);
}
