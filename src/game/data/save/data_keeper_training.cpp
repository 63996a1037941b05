/*
 * Handles pilot training and the per-level fail scores. Training tracks are lists of steps, 0 for
 * open and 1 for learned, filled from the front by LearnStep, which pays from one shared card
 * balance. Fail scores halve every hour, but the decay is applied only when CurrentFailScore
 * fetches a row, so reads and updates both go through it.
 */
#include "game/data/config/rows.h"
#include "game/data/save/data_keeper.h"
#include "platform/base/clock.h"

namespace {

constexpr int halfLife = 3600;   // s

// Creates the track with all steps open on first use, which is why even the level getters are not
// const.
std::vector<int>& StepsOf(TrainingTrack& track) {
    if (!track) track.emplace(PilotTraining::stepsPerTrack);
    return *track;
}

// The index of the first open step equals the number learned: {1, 1, 0, 0} gives 2, and a full
// track gives its length.
int LevelOf(TrainingTrack& track) {
    std::vector<int>& steps = StepsOf(track);
    return static_cast<int>(std::ranges::find(steps, 0) - steps.begin());
}

}   // namespace

bool DataKeeper::LearnStep(TrainingTrack& track, int cost) {
    std::vector<int>& steps = StepsOf(track);
    auto next = std::ranges::find(steps, 0);
    // Both conditions are checked before anything changes, so a refusal costs no cards.
    if (next == steps.end() || pilotTraining.trainingCard < cost) return false;
    *next = 1;
    pilotTraining.trainingCard -= cost;
    SaveSoon();
    return true;
}

void DataKeeper::EarnTrainingCard(int value) { ChangeCount(pilotTraining.trainingCard, value); }

int DataKeeper::GetGunUpgradeLevel() { return LevelOf(pilotTraining.gunUpgrade); }
int DataKeeper::GetOverloadLevel() { return LevelOf(pilotTraining.overload); }
int DataKeeper::GetShieldLevel() { return LevelOf(pilotTraining.shield); }
int DataKeeper::GetMissileLevel() { return LevelOf(pilotTraining.missile); }
int DataKeeper::GetWealthLevel() { return LevelOf(pilotTraining.wealth); }
int DataKeeper::GetDroneTrainingLevel() { return LevelOf(pilotTraining.drones); }

bool DataKeeper::GunUpgradeLevelUp(int cost) { return LearnStep(pilotTraining.gunUpgrade, cost); }
bool DataKeeper::OverloadLevelUp(int cost) { return LearnStep(pilotTraining.overload, cost); }
bool DataKeeper::ShieldLevelUp(int cost) { return LearnStep(pilotTraining.shield, cost); }
bool DataKeeper::MissileLevelUp(int cost) { return LearnStep(pilotTraining.missile, cost); }
bool DataKeeper::WealthLevelUp(int cost) { return LearnStep(pilotTraining.wealth, cost); }
bool DataKeeper::DronesLevelUp(int cost) { return LearnStep(pilotTraining.drones, cost); }

// Finds or adds the level's row and brings its score up to date. Use the reference at once, as
// adding or deleting a row can invalidate it.
FailScore& DataKeeper::CurrentFailScore(int level, bool isHardMode) {
    auto& scores = isHardMode ? dynamicDifficulty.failScoresHardMode : dynamicDifficulty.failScores;
    FailScore* entry = FindRow(scores, &FailScore::level, level);
    if (!entry) {
        entry = &scores.emplace_back(FailScore{.level = level, .lastUpdate = Clock::Seconds()});
        SaveSoon();
    }
    int hours = (Clock::Seconds() - entry->lastUpdate) / halfLife;
    if (hours > 0) {
        // One halving per full hour: 100 after 3 h 20 min becomes 100 / 8 = 12. From 31 hours on,
        // the shift would no longer fit an int, so the score is set to 0.
        entry->score = hours < 31 ? entry->score / (1 << hours) : 0;
        // Advances by full hours only, so the 20 minutes left over count towards the next halving.
        entry->lastUpdate += hours * halfLife;
    }
    return *entry;
}

const FailScore& DataKeeper::GetFailScore(int level, bool isHardMode) { return CurrentFailScore(level, isHardMode); }

// The old score decays before the new one is added: 40 from an hour ago plus 10 gives 30.
int DataKeeper::UpdateFailScore(int level, int score, bool isHardMode) {
    return CurrentFailScore(level, isHardMode).score += score;
}

// Drops the whole row, so the next access starts a new one with a new time.
void DataKeeper::DeleteLevelFailScore(int level, bool isHardMode) {
    auto& scores = isHardMode ? dynamicDifficulty.failScoresHardMode : dynamicDifficulty.failScores;
    auto found = std::ranges::find(scores, level, &FailScore::level);
    if (found == scores.end()) return;
    scores.erase(found);
    SaveSoon();
}
