/*
 * Pairs plain row structs with small classes that answer lookups on them. UnlockProgConfig keeps
 * only a map derived from its table; the other classes hold the loaded table in a public asset
 * member and have no constructor, which lets UIConfig fill them from a braced table. Row lookups
 * return pointers into those lists, or null without a match, so a pointer is good only while its
 * list stays unchanged.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/data/names.h"
#include "platform/io/record.h"

// Progression config: feature unlocks, pilot training, endless milestones and drones.

struct UnlockConfig {
    int level = 0;   // campaign level
    // If two rows name the same feature, the earlier row decides its level.
    std::vector<UNLOCK_PROGRESS> listUnlock;

    RECORD(level, listUnlock)
};

struct InventUnLockProgress {
    std::vector<UnlockConfig> listUnlockConfig;

    RECORD(listUnlockConfig)
};

// Holds one unlock level per feature. A default-built object has an empty map, so features count
// as locked unless the global isUnlockAll flag is set.
class UnlockProgConfig {
public:
    UnlockProgConfig() = default;
    explicit UnlockProgConfig(const InventUnLockProgress& asset);

    // The level is inclusive: a feature with level 5 is open at 5. A feature without a row stays
    // locked at any level unless isUnlockAll is set.
    bool CheckAbleUnlockProgression(UNLOCK_PROGRESS feature, int currentLevel) const;
    // Returns 0 if no level unlocks the feature.
    int GetUnlockProgression(UNLOCK_PROGRESS feature) const;
    int GetLevelUnlockProgress(UNLOCK_PROGRESS feature) const { return GetUnlockProgression(feature); }

private:
    std::map<UNLOCK_PROGRESS, int> levels;
};

// One step of a training track.
struct PilotTraningConfig {
    std::string nameTraining;   // localization key; takes the level
    // GetTrainingConfig picks the track by its list and does not read this field.
    TRANING_TYPE type = TRANING_TYPE::PILOT_GUN;
    // Matched by value, so the rows of a track may come in any order; the first row with the level
    // wins.
    int level = 0;
    int cardRequire = 0;
    std::string descTraining;   // localization key
    std::string spItemActive, spSlotActive;
    std::string spItemDeActive, spSlotDeActive;

    RECORD(nameTraining, type, level, cardRequire, descTraining, spItemActive, spSlotActive, spItemDeActive,
           spSlotDeActive)
};

struct InventPilotTraining {
    std::vector<PilotTraningConfig> listGunConfig;
    std::vector<PilotTraningConfig> listOverLoadConfig;
    std::vector<PilotTraningConfig> listShieldConfig;
    std::vector<PilotTraningConfig> listMissileConfig;
    std::vector<PilotTraningConfig> listWealthConfig;
    std::vector<PilotTraningConfig> listDronesConfig;

    RECORD(listGunConfig, listOverLoadConfig, listShieldConfig, listMissileConfig, listWealthConfig, listDronesConfig)
};

class TrainingConfig {
public:
    const PilotTraningConfig* GetTrainingConfig(TRANING_TYPE type, int level) const;

    InventPilotTraining asset;
};

struct EndlessReward {
    // Inclusive: the row counts as reached once exactly this many waves are passed.
    int requireWavePassed = 0;
    ITEM_NAME reward = ITEM_NAME::GOLD_SMALL_AMOUNT;
    int sumReward = 0;

    RECORD(requireWavePassed, reward, sumReward)
};

struct InventEndlessReward {
    std::vector<EndlessReward> listEndlessReward;

    RECORD(listEndlessReward)
};

class EndlessConfig {
public:
    const std::vector<EndlessReward>& GetListReward() const { return asset.listEndlessReward; }
    // The index counts from 0; outside the list the result is null.
    const EndlessReward* GetReward(int index) const;
    // The result is also the index of the next milestone, but only if the rows are sorted by
    // requireWavePassed.
    int CountReached(int wavesPassed) const;

    InventEndlessReward asset;
};

// A drone's card in the hangar.
struct DroneInfo {
    int id = 0;
    DRONE_NAME drone_name = DRONE_NAME::Falcon;
    std::string imgDrone, imgSlotDrone, bgImgRarity;
    ITEM_NAME drone_part = ITEM_NAME::FALCON_PART;
    int max_evolve = 0;
    SHIP_RARITY droneRatity = SHIP_RARITY::COMMON;

    RECORD(id, drone_name, imgDrone, imgSlotDrone, bgImgRarity, drone_part, max_evolve, droneRatity)
};

struct InventoryDroneUpdate {
    std::vector<DroneInfo> listDroneInfo;   // by id

    // Compares drone_name, not id or position, and returns the first match or null.
    const DroneInfo* GetDroneInfo(DRONE_NAME drone) const;

    RECORD(listDroneInfo)
};

class DroneUpgradeConfig {
public:
    const InventoryDroneUpdate& GetInventoryDroneUpdate() const { return asset; }

    InventoryDroneUpdate asset;
};

struct DroneEvolve {
    int evolve = 0;
    int drone_part = 0;       // parts for the next step; for the first one, to unlock the drone
    int max_upgrade_lv = 0;   // level cap after the next step

    RECORD(evolve, drone_part, max_upgrade_lv)
};

struct IventoryDroneEvolve {
    std::vector<DroneEvolve> listDroneEvolve;   // by step

    RECORD(listDroneEvolve)
};

class DroneEvolveConfig {
public:
    IventoryDroneEvolve asset;
};
