#pragma once

#include "game/core/singleton.h"
#include "game/data/config/ui_config.h"
#include "game/data/game_data.h"
#include "game/session/quests/quest_keeper.h"

// Runs the periodic expiry checks for offers, the hourly revive count and daily quests. Also computes the menus'
// notification badges: ships that can evolve, finished quests, newly unlocked features and the free supply box.
class CheckLiveTime : public TSingleton<CheckLiveTime> {
public:
    // Whether the player's campaign progress unlocks a feature.
    static bool IsUnlockProgression(UNLOCK_PROGRESS feature);
    // Whether the feature is unlocked and its tutorial hint has not been shown yet.
    static bool IsShowTutProgression(UNLOCK_PROGRESS feature);
    // Whether there is an unlock the home screen hasn't shown yet. If so, leaving a battle goes to the home screen.
    static bool CheckHasNewUnLockProgress();
    static void SetShownUnlocks();   // called by the home screen
    static bool PlayerHasUpgrade();

    // The ships whose pieces pay for their unlock or their next form, by id.
    static std::vector<int> ShipsThatCanAdvance();
    void ShowNotiCanEvolve();        // posts NOTI_CAN_EVOLVE
    void SetViewedShipCanEvolve();   // the hangar has shown them
    std::vector<int> listIdShipCanEvolve;
    inline static bool canUnlockOrEvolve = false;   // more ships can evolve than the player has seen

    void ShowNotiFinishQuest();   // posts HasFinishQuest
    std::vector<const IQuest*> GetFinishDailyQuestInGame() const;
    std::vector<const IQuest*> GetFinishAchivementsQuestInGame() const;
    bool hasFinishAchievement = false, hasFinishDailyQuest = false;

    static bool IsWatchAdsGacha();   // true eight hours after the last ad box
    void ShowNotiWatchAdsGacha();    // posts NOTI_FREE_SUPPLY_BOX

    inline static bool isDailyGiftShowed = false;   // this session; also true if there was no gift

    void Start() override;
    void OnQuit() override;

private:
    Coroutine CheckEveryMinute();
    Coroutine CheckEverySecond();

    PROPERTIES(TSingleton<CheckLiveTime>)
};
