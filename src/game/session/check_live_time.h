#pragma once

#include "game/core/singleton.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"

// Looks after what runs out by itself: offers, the revives of an hour, daily quests. And it knows what the menus' notice
// dots tell: ships that can evolve, finished quests, features that have just opened, a free supply box.
class CheckLiveTime : public TSingleton<CheckLiveTime> {
public:
    // Whether the levels won so far open a feature.
    static bool IsUnlockProgression(UNLOCK_PROGRESS feature);
    // Whether it is open and a hint to it is still to be shown.
    static bool IsShowTutProgression(UNLOCK_PROGRESS feature);
    // Whether something has opened that the home screen hasn't shown yet: players who leave a battle then come there.
    static bool CheckHasNewUnLockProgress();
    static void SetShownUnlocks();   // by the home screen
    static bool PlayerHasUpgrade();

    void ShowNotiCanEvolve();        // posts NOTI_CAN_EVOLVE
    void SetViewedShipCanEvolve();   // the hangar has shown them
    void HasShipEvolve();            // one of them has evolved
    std::vector<int> listIdShipCanEvolve;
    inline static bool canUnlockOrEvolve = false;   // there are more than the player has seen

    void ShowNotiFinishQuest();   // posts HasFinishQuest
    std::vector<const IQuest*> GetFinishDailyQuestInGame() const;
    std::vector<const IQuest*> GetFinishAchivementsQuestInGame() const;
    bool hasFinishAchievement = false, hasFinishDailyQuest = false;

    static bool IsWatchAdsGacha();   // eight hours after the last one
    void ShowNotiWatchAdsGacha();    // posts NOTI_FREE_SUPPLY_BOX

    inline static bool isDailyGiftShowed = false;   // or there was none, in this run

    void Started() override;
    void Quitting() override;

private:
    Routine LookAfterMinutes();
    Routine LookAfterSeconds();

    AUTHORED(TSingleton<CheckLiveTime>)
};
