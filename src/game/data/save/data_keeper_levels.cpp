/*
 * Keeps the player's campaign results, one row per level in two lists, normal and hard, and works
 * out stars, play counts and the highest playable level from them. PlayLevel or PlayHardLevel
 * counts a start; UpdateLevelProgress books the outcome, refreshes the star total and copies
 * figures to GameData. The per-level getters read through GetLevelStat. The highest playable level
 * is not stored but counted from the won rows, so adding or dropping rows changes what can be
 * played.
 */
#include "game/data/config/rows.h"
#include "game/data/game_data.h"
#include "game/data/save/data_keeper.h"
#include "game/data/static.h"

namespace {

constexpr int highestLevel = 129;   // in both modes; a missing level is never playable

// Counts won rows rather than looking for the largest level number: 5 rows with a star give 6, and
// 129 give 129 because of the cap. Rows that were only played have no star and unlock nothing.
int HighestPlayable(const std::vector<LevelProgress>& levels) {
    if (Static::flags.isTest) return highestLevel;
    auto won =
        std::ranges::count_if(levels, [](const LevelProgress& entry) { return entry.star >= 1 && entry.level > 0; });
    return static_cast<int>(std::min<int64_t>(won + 1, highestLevel));
}

int SumOfStars(const std::vector<LevelProgress>& levels) {
    int sum = 0;
    for (const LevelProgress& progress : levels) sum += progress.star;
    return sum;
}

}   // namespace

// Returns the live list, so FindOrAdd can append to it.
std::vector<LevelProgress>& DataKeeper::Levels(bool hardMode) {
    return hardMode ? playerProgress.hardLevelProgress : playerProgress.levelProgress;
}

const LevelProgress* DataKeeper::GetLevelProgress(int level) const {
    return FindRow(playerProgress.levelProgress, &LevelProgress::level, level);
}

const LevelProgress* DataKeeper::GetHardLevelProgress(int level) const {
    return FindRow(playerProgress.hardLevelProgress, &LevelProgress::level, level);
}

// The member pointer picks the field, so one lookup serves all the getters below. A level without
// a row reads as 0, and no row is created.
int DataKeeper::GetLevelStat(int level, bool hardMode, int LevelProgress::*field) const {
    const LevelProgress* progress = hardMode ? GetHardLevelProgress(level) : GetLevelProgress(level);
    return progress ? progress->*field : 0;
}

void DataKeeper::PlayLevel(int level) {
    ++FindOrAdd(playerProgress.levelProgress, &LevelProgress::level, level).totalPlayedTimes;
    playerProgress.lastPlayedLevel = level;
    SaveSoon();
}

void DataKeeper::PlayHardLevel(int level) {
    ++FindOrAdd(playerProgress.hardLevelProgress, &LevelProgress::level, level).totalPlayedTimes;
    playerProgress.lastPlayedHardLevel = level;
    SaveSoon();
}

// Condition counts add up over runs, and the stars come from those totals, not from this run
// alone. If the first run meets condition one and the second only condition two, the second call
// sees two totals above 0, so it raises twoStarCount and sets star to 2.
int DataKeeper::UpdateLevelProgress(int level, bool result, bool status1, bool status2, bool status3, bool hardMode) {
    LevelProgress& progress = FindOrAdd(Levels(hardMode), &LevelProgress::level, level);
    // A result implies at least one play, even if the row was only just created here.
    progress.totalPlayedTimes = std::max(progress.totalPlayedTimes, 1);
    progress.winTimes += result;
    progress.conditionOne += status1;
    progress.conditionTwo += status2;
    progress.conditionThree += status3;
    int stars = (progress.conditionOne > 0) + (progress.conditionTwo > 0) + (progress.conditionThree > 0);
    if (stars == 1) ++progress.oneStarCount;
    if (stars == 2) ++progress.twoStarCount;
    if (stars == 3) ++progress.threeStarCount;
    // The best rating is kept.
    progress.star = std::max(progress.star, stars);
    // Must follow the star update, because it sums the stored rows.
    SetTotalStar();
    SaveSoon();

    std::string number = std::to_string(level);
    GameData& data = *GameData::Instance();
    data.AddValue("qvd_campaign_times_played_lv_" + number, progress.totalPlayedTimes);
    data.AddValue("qvd_campaign_star_lv_" + number, progress.star);
    data.AddValue("qvd_campaign_times_win_lv_" + number, progress.winTimes);
    return progress.star;
}

// Rebuilds the total from both lists instead of adjusting it, so repeated calls can't count a star
// twice.
int DataKeeper::SetTotalStar() {
    playerData.totalStar = SumOfStars(playerProgress.levelProgress) + SumOfStars(playerProgress.hardLevelProgress);
    return playerData.totalStar;
}

// Test mode reports a fixed total and leaves the stored one untouched.
int DataKeeper::TotalStar() const { return Static::flags.isTest ? 1000 : playerData.totalStar; }

int DataKeeper::GetStarRatingByLevel(int level, bool hardMode) const {
    return GetLevelStat(level, hardMode, &LevelProgress::star);
}

// Star values other than 1 to 3 give 0.
int DataKeeper::GetStarRatingCountByLevel(int level, int star, bool hardMode) const {
    if (star == 1) return GetLevelStat(level, hardMode, &LevelProgress::oneStarCount);
    if (star == 2) return GetLevelStat(level, hardMode, &LevelProgress::twoStarCount);
    return star == 3 ? GetLevelStat(level, hardMode, &LevelProgress::threeStarCount) : 0;
}

int DataKeeper::GetConditionCountByLevel(int level, int condition, bool hardMode) const {
    if (condition == 1) return GetLevelStat(level, hardMode, &LevelProgress::conditionOne);
    if (condition == 2) return GetLevelStat(level, hardMode, &LevelProgress::conditionTwo);
    return condition == 3 ? GetLevelStat(level, hardMode, &LevelProgress::conditionThree) : 0;
}

int DataKeeper::GetLevelPlayedTimes(int level) const {
    return GetLevelStat(level, false, &LevelProgress::totalPlayedTimes);
}
int DataKeeper::GetHardLevelPlayedTimes(int level) const {
    return GetLevelStat(level, true, &LevelProgress::totalPlayedTimes);
}
int DataKeeper::GetLevelWinTime(int level) const { return GetLevelStat(level, false, &LevelProgress::winTimes); }
int DataKeeper::GetHardLevelWinTime(int level) const { return GetLevelStat(level, true, &LevelProgress::winTimes); }

int DataKeeper::GetMaxLevel() const { return HighestPlayable(playerProgress.levelProgress); }
int DataKeeper::GetMaxHardLevel() const { return HighestPlayable(playerProgress.hardLevelProgress); }

// The level needs a row in the mode's configuration and must not lie beyond the highest playable
// one.
bool DataKeeper::IsLevelPlayable(int level, bool hardMode) const {
    const auto& levels = hardMode ? GameData::Instance()->hardLevels : GameData::Instance()->levels;
    return levels.Has(level) && level <= (hardMode ? GetMaxHardLevel() : GetMaxLevel());
}

// Steps back from the highest playable level: with 5 levels won that is 6, so this gives 5. With
// none won it gives 0.
int DataKeeper::GetLevelMaxCurrent(bool isHard) const {
    return std::max((isHard ? GetMaxHardLevel() : GetMaxLevel()) - 1, 0);
}

void DataKeeper::SaveHighestEndlessPassedWave(int wave) {
    playerProgress.maxEndlessPassedWave = std::max(playerProgress.maxEndlessPassedWave, wave);
}

// Returns whether the box was already used. The first call for an id records it and returns false,
// so calling this is not a plain query.
bool DataKeeper::UseLootBox(int lootBoxId) {
    auto& used = playerProgress.usedLootBoxIds;
    if (std::ranges::find(used, lootBoxId) != used.end()) return true;
    used.push_back(lootBoxId);
    return false;
}

// Sets normal progress to exactly this level. The row count stands for the last level reached,
// which relies on rows running from 1 without gaps. With 3 rows, level 5 adds rows 4 and 5 as
// two-star wins, while level 2 drops row 3.
void DataKeeper::SetCurrentPlayProgress(int level) {
    auto& levels = playerProgress.levelProgress;
    for (int next = static_cast<int>(levels.size()) + 1; next <= level; ++next) {
        levels.push_back({.level = next,
                          .totalPlayedTimes = 1,
                          .winTimes = 1,
                          .star = 2,
                          .twoStarCount = 1,
                          .conditionOne = 1,
                          .conditionTwo = 1});
    }
    // Only shortens the list, since the loop has already filled it up to the level. A negative
    // level empties it.
    levels.resize(static_cast<size_t>(std::max(level, 0)));
    playerProgress.lastPlayedLevel = level;
    SetTotalStar();
}
