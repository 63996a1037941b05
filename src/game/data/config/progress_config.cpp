/*
 * Answers progression lookups: the level that unlocks a feature, the row of a training step, the
 * endless milestones reached and a drone's card. Unlock rows are inverted once, at construction,
 * into a map from feature to level; the other lookups scan or index the loaded lists on each call.
 */
#include "game/data/config/progress_config.h"

#include "game/data/config/rows.h"
#include "game/data/static.h"

UnlockProgConfig::UnlockProgConfig(const InventUnLockProgress& asset) {
    for (const UnlockConfig& row : asset.listUnlockConfig) {
        // emplace keeps an existing entry, so a feature listed in two rows takes the level of the
        // earlier row, even if the later one is lower.
        for (UNLOCK_PROGRESS feature : row.listUnlock) levels.emplace(feature, row.level);
    }
}

bool UnlockProgConfig::CheckAbleUnlockProgression(UNLOCK_PROGRESS feature, int currentLevel) const {
    auto found = levels.find(feature);
    return (found != levels.end() && currentLevel >= found->second) || Static::flags.isUnlockAll;
}

int UnlockProgConfig::GetUnlockProgression(UNLOCK_PROGRESS feature) const {
    auto found = levels.find(feature);
    return found == levels.end() ? 0 : found->second;
}

const PilotTraningConfig* TrainingConfig::GetTrainingConfig(TRANING_TYPE type, int level) const {
    // The order must match the values of TRANING_TYPE, which index this array.
    const std::vector<PilotTraningConfig>* tracks[] = {&asset.listGunConfig,    &asset.listOverLoadConfig,
                                                       &asset.listShieldConfig, &asset.listMissileConfig,
                                                       &asset.listWealthConfig, &asset.listDronesConfig};
    auto track = static_cast<size_t>(type);
    return track < std::size(tracks) ? FindRow(*tracks[track], &PilotTraningConfig::level, level) : nullptr;
}

const EndlessReward* EndlessConfig::GetReward(int index) const { return RowAt(asset.listEndlessReward, index); }

int EndlessConfig::CountReached(int wavesPassed) const {
    // Checks each row, so the list need not be sorted. With requirements 5, 10 and 20, 12 waves
    // give 2.
    return static_cast<int>(std::ranges::count_if(asset.listEndlessReward, [wavesPassed](const EndlessReward& reward) {
        return reward.requireWavePassed <= wavesPassed;
    }));
}

const DroneInfo* InventoryDroneUpdate::GetDroneInfo(DRONE_NAME drone) const {
    return FindRow(listDroneInfo, &DroneInfo::drone_name, drone);
}
