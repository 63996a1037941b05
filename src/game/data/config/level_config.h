#pragma once

#include <vector>

#include "game/data/names.h"
#include "platform/io/record.h"

// The pieces that a level's second star gives.
struct LevelCfg {
    int level = 0;
    ITEM_NAME rwPeice2Star = ITEM_NAME::VALIANT_PIECES;
    int sumReward = 0;   // 0: the default for the level type

    RECORD(level, rwPeice2Star, sumReward)
};

struct InventoryLevel {
    std::vector<LevelCfg> listLevelConfig;

    RECORD(listLevelConfig)
};

class LevelConfig {
public:
    int GetLevelCount() const { return static_cast<int>(asset.listLevelConfig.size()); }
    const LevelCfg* GetConfig(int level) const;   // from 1

    InventoryLevel asset;
};
