#include "data/level_config.h"

#include "data/rows.h"

const LevelCfg* LevelConfig::GetConfig(int level) const { return RowAt(asset.listLevelConfig, level - 1); }
