/*
 * Builds up one shared record of the current battle, which the level-end events read. StartLevel
 * must come first because it discards the previous record, and EndLevel must run before reporting
 * because it sets the duration. Certain gem revives are also passed to AnalyticDataCollector as
 * spending.
 */
#include "game/services/analytics/analytic_in_game.h"

#include <algorithm>

#include "game/services/analytics/analytic_data_collector.h"

constexpr int levelsPerBoss = 8;   // a miniboss comes halfway

void AnalyticInGame::StartLevel(int level) {
    record = {.level = level, .levelStartTime = Clock::Seconds()};
    // Levels 8 and 16 are boss levels, 4 and 12 miniboss levels.
    if (level % levelsPerBoss == 0) record.levelType = LevelRecord::Type::Boss;
    if (level % levelsPerBoss == levelsPerBoss / 2) record.levelType = LevelRecord::Type::MiniBoss;
}

void AnalyticInGame::EndLevel() { record.duration = Clock::Seconds() - record.levelStartTime; }

void AnalyticInGame::UseShip(int life, int shipId) {
    // Lives outside 1 to 3 are ignored.
    if (life >= 1 && life <= std::ssize(record.shipsUsed)) record.shipsUsed[static_cast<size_t>(life - 1)] = shipId;
}

void AnalyticInGame::UseDrone(DRONE_NAME left, DRONE_NAME right) {
    record.droneUsed1 = left;
    record.droneUsed2 = right;
}

void AnalyticInGame::SetBossMiniBossDuration(WaveType type, float seconds) {
    if (type == WaveType::Boss) record.boss_duration = seconds;
    if (type == WaveType::MiniBoss) record.miniboss_duration = seconds;
}

void AnalyticInGame::Die(int wave) {
    // Deaths after the fourth are dropped, so deadCount stays within the array.
    if (record.deadCount < record.deathPoints.size()) record.deathPoints[record.deadCount++] = wave;
}

void AnalyticInGame::DieAtBossPhase(int phase) {
    int lastPhase = static_cast<int>(record.bossDeadPhases.size());
    // Phase 6 is clamped to 4 and lands at index 3.
    ++record.bossDeadPhases[static_cast<size_t>(std::clamp(phase, 1, lastPhase) - 1)];
}

void AnalyticInGame::Revive(bool byAdvertisement, int crystals) {
    if (byAdvertisement) record.revive_ads = 1;
    else if (crystals == 1) AnalyticDataCollector::SpentGem(Spent_crystal::revive_x1, crystals);
    else if (crystals == 2) AnalyticDataCollector::SpentGem(Spent_crystal::revive_x2, crystals);
    else if (crystals == 4) AnalyticDataCollector::SpentGem(Spent_crystal::revive_x4, crystals);
    // Other prices, such as 3, log no spending but still add up here.
    record.revive_gem += crystals;
    ++record.revive_times;
}

void AnalyticInGame::Reward(int gold, int gems, int goldDrop) {
    record.reward_gold = gold;
    record.reward_gem = gems;
    record.reward_gold_drop = goldDrop;
}
