#pragma once

#include "data/names.h"

// What the home screen looks after from time to time.
class CheckLiveTime {
public:
    // By the levels won so far.
    static bool IsUnlockProgression(UNLOCK_PROGRESS feature);

    // Something has opened that the home screen hasn't shown yet: battles then lead there, not to the level map.
    static bool CheckHasNewUnLockProgress();
    // It has now.
    static void SetShownUnlocks();

    // The tutorial of a feature is due.
    static bool IsShowTutProgression(UNLOCK_PROGRESS feature);
    static bool PlayerHasUpgrade();

    inline static bool canUnlockOrEvolve = false;   // a ship, and the player hasn't looked at it yet
    inline static bool isDailyGiftShowed = false;   // or there was none, in this run
};
