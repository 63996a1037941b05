#include "game/data/save/save_repair.h"

#include <set>

#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"

namespace {

constexpr int64_t minNumber = -1'000'000;
constexpr int maxStars = 3;
constexpr int maxDroneLevel = 60;

void Clamp(int& value, int min, int max) { value = std::clamp(value, min, max); }

template <class... Ints>
void ClampCounts(Ints&... values) {
    (Clamp(values, 0, maxCount), ...);
}

// Removes the rows with an invalid key, and all but the first with each key.
template <class Row, class Key, class IsValid>
void KeepValidRows(std::vector<Row>& rows, Key Row::*key, IsValid isValid) {
    std::set<Key> seen;
    std::erase_if(rows, [&](const Row& row) { return !isValid(row.*key) || !seen.insert(row.*key).second; });
}

// Levels outside the campaign, such as the test flight, have negative numbers.
void RepairLevels(std::vector<LevelProgress>& levels) {
    KeepValidRows(levels, &LevelProgress::level, [](int level) { return level >= -maxCount && level <= maxCount; });
    for (LevelProgress& level : levels) {
        Clamp(level.star, 0, maxStars);
        ClampCounts(level.totalPlayedTimes, level.winTimes, level.oneStarCount, level.twoStarCount,
                    level.threeStarCount, level.conditionOne, level.conditionTwo, level.conditionThree);
    }
}

const UpgradeShip* ShipRow(int shipId) { return UIConfig::Instance().GetUpgradeConfig().GetShipConfig(shipId); }

}   // namespace

Json SanitizeSavedJson(const Json& value) {
    if (value.IsNumber() && value.AsNumber() < minNumber) return minNumber;
    if (value.IsNumber() && value.AsNumber() > maxNumber) return maxNumber;
    if (!value.IsObject() && !value.IsArray()) return value;
    Json result = value.IsObject() ? Json::MakeObject() : Json::MakeArray();
    for (size_t index = 0; index < value.Size(); ++index) {
        if (value[index].IsNull()) continue;
        if (value.IsObject()) result.Add(value.Key(index), SanitizeSavedJson(value[index]));
        else result.Add(SanitizeSavedJson(value[index]));
    }
    return result;
}

void Repair(PlayerData& data) {
    data.gold = std::max(data.gold, 0);
    data.crystal = std::max(data.crystal, 0);
    data.stackPurchaseBonusDamage = std::max(data.stackPurchaseBonusDamage, 0.0f);
    ClampCounts(data.totalStar, data.numberFreeRevive, data.numberFreeSupplyBox, data.booster.shieldBoosterCount,
                data.booster.overloadBoosterCount, data.booster.gunBoosterCount);
    for (ItemInfo& item : data.itemInfos) ClampCounts(item.quantity);
}

void Repair(PlayerShip& owned) {
    KeepValidRows(owned.ships, &ShipInfo::shipId, ShipRow);
    for (ShipInfo& ship : owned.ships) {
        const UpgradeShip& row = *ShipRow(ship.shipId);
        ship.shipName = row.nameShip;
        Clamp(ship.evolve, 0, row.max_evolve);
        Clamp(ship.level, 1, row.max_level);
        ClampCounts(ship.power);
    }
    const auto& droneData = GameData::Instance()->drones;
    KeepValidRows(owned.drones, &DroneI::droneName, [&](DRONE_NAME name) { return droneData.Find(name); });
    for (DroneI& drone : owned.drones) {
        Clamp(drone.evolve, 1, static_cast<int>(droneData.Find(drone.droneName)->droneBaseDamages.size()));
        Clamp(drone.level, 1, maxDroneLevel);
        ClampCounts(drone.power);
    }
}

void Repair(PlayerProgress& progress) {
    RepairLevels(progress.levelProgress);
    RepairLevels(progress.hardLevelProgress);
    Clamp(progress.lastPlayedLevel, -maxCount, maxCount);
    ClampCounts(progress.lastPlayedHardLevel, progress.maxEndlessPassedWave, progress.sessionCount,
                progress.weeklyPassedEndlessWaves);
}

void Repair(PlayerInapp& inapp) {
    for (InappData& product : inapp.inappDatas) ClampCounts(product.purchaseTimes);
    for (DailyGiftPack& pack : inapp.dailyGiftPacks) ClampCounts(pack.remainDays);
}

void Repair(TrackingData& tracking) {
    ClampCounts(tracking.currentLevelUnlockProgression, tracking.currentHardLevelUnlockProgression,
                tracking.dailyGiftProgress.curDay, tracking.tutorialStep, tracking.maxResetSupplyShop);
    for (QuestCount& quest : tracking.questCounts) ClampCounts(quest.count);
    for (int* shipId : {&tracking.shipIdCurrentEvolveRarePack, &tracking.shipIdCurrentEvolveEpicPack}) {
        if (!ShipRow(*shipId)) *shipId = -1;
    }
    std::erase_if(tracking.listNewShipUnlock, [](int shipId) { return !ShipRow(shipId); });
    for (auto* tutorials : {&tracking.tutorialQueue, &tracking.tutorialSuccess}) {
        std::erase_if(*tutorials, [](TutorialData tutorial) { return EnumName(tutorial).empty(); });
    }
    if (auto& rewards = tracking.endlessRewardTracking.rewards) rewards->resize(EndlessRewardTracking::milestoneCount);
}

void Repair(PilotTraining& training) {
    ClampCounts(training.trainingCard);
    for (TrainingTrack* track : {&training.gunUpgrade, &training.overload, &training.shield, &training.missile,
                                 &training.wealth, &training.drones}) {
        if (*track) (*track)->resize(PilotTraining::stepsPerTrack);
    }
}

void Repair(DynamicDifficulty& difficulty) {
    for (auto* scores : {&difficulty.failScores, &difficulty.failScoresHardMode}) {
        for (FailScore& entry : *scores) Clamp(entry.score, -maxCount, maxCount);
    }
}

void KeepEssentials(PlayerData& data) {
    data.buffInfos.clear();
    KeepValidRows(data.itemInfos, &ItemInfo::itemName,
                  [](const std::string& name) { return EnumValue<ITEM_NAME>(name); });
}

void KeepEssentials(PlayerProgress& progress) {
    const GameData& game = *GameData::Instance();
    KeepValidRows(progress.levelProgress, &LevelProgress::level, [&](int level) { return game.levels.Has(level); });
    KeepValidRows(progress.hardLevelProgress, &LevelProgress::level,
                  [&](int level) { return game.hardLevels.Has(level); });
    progress.usedLootBoxIds.clear();
}

void KeepEssentials(PlayerInapp& inapp) {
    inapp.inappDatas.clear();
    inapp.dailyGiftPacks.clear();
}

void KeepEssentials(TrackingData& tracking) {
    tracking.questCounts.clear();
    tracking.listNewShipUnlock.clear();
    tracking.progressionCounts.clear();
    tracking.FB_FRIENDS.clear();
    tracking.tutorialQueue.clear();
    tracking.listGiftCodeClaimed.clear();
    tracking.playerFbName.clear();
    tracking.listGiftCodeReceved.clear();
    const std::set<TutorialData> finished(tracking.tutorialSuccess.begin(), tracking.tutorialSuccess.end());
    tracking.tutorialSuccess.assign(finished.begin(), finished.end());
}
