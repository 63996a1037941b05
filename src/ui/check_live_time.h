#pragma once

#include "data/game_data.h"
#include "data/ui_config.h"

// What the home screen looks after from time to time.
class CheckLiveTime {
public:
    // By the levels won so far.
    static bool IsUnlockProgression(UNLOCK_PROGRESS feature) {
        int level = GameData::Instance()->dataKeeper()->GetCurrentLevelUnlockProgression();
        return UIConfig::Instance().GetUnlockConfig().CheckAbleUnlockProgression(feature, level);
    }
};
