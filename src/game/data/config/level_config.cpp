/*
 * Finds a level's row by position, so level 1 reads row 0 and level 0 gives null.
 */
#include "game/data/config/level_config.h"

#include "game/data/config/rows.h"

const LevelCfg* LevelConfig::GetConfig(int level) const { return RowAt(asset.listLevelConfig, level - 1); }
