/*
 * Two endless coroutines drive the time-based upkeep of the save, and the rest works out on
 * request what the menus should highlight. The loops skip their work until a save is loaded.
 * ShowNotiCanEvolve and ShowNotiFinishQuest read the save, quests and configuration, keep their
 * results in members and post an event. The badges for ships and new unlocks compare the current
 * state with what the save has recorded as seen, so the matching Set method has to run once the
 * player has looked.
 */
#include "game/session/check_live_time.h"

#include "game/core/event_dispatcher.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/session/notification_manager.h"
#include "game/session/quests/quest_keeper.h"
#include "game/session/shop/offers.h"
#include "game/session/shop/purchase_bonus_damage.h"
#include "game/session/tutorial_triggers.h"
#include "game/session/ui_player_infor.h"

namespace {

constexpr int hour = 3600;   // s

void CheckOfferReviveReset() {
    int startTime = Save().GetTimeOffersRevive();
    // A start below 1 counts as not set. With a start of 10000 the hour is over at 13600.
    if (startTime < 1 || Static::CurrentTimeInSecond() - startTime >= hour) Save().CreateTimeOffersRevive();
}

// Save key for "shown on the home screen". Prefixed because tutorial hints use the plain feature name.
std::string ShownKey(UNLOCK_PROGRESS feature) { return "HOME_" + std::string(EnumName(feature)); }

// CheckHasNewUnLockProgress and SetShownUnlocks both go through this list, so a feature added here
// is both announced and marked as shown.
constexpr UNLOCK_PROGRESS shownAtHome[] = {UNLOCK_PROGRESS::UNLOCK_SHOP,       UNLOCK_PROGRESS::UNLOCK_UPGRADESHIP,
                                           UNLOCK_PROGRESS::UNLOCK_EVOLVESHIP, UNLOCK_PROGRESS::UNLOCK_QUEST,
                                           UNLOCK_PROGRESS::UNLOCK_GACHA,      UNLOCK_PROGRESS::UNLOCK_ENDLESS,
                                           UNLOCK_PROGRESS::UNLOCK_SPITFIRE,   UNLOCK_PROGRESS::UNLOCK_REDTAIL};

bool IsFinishedUnseen(const IQuest& quest) { return quest.isFinish && !quest.questFinishViewed; }

// The pointers refer to elements of the caller's vector, so they have to be used before it
// changes. Spending and video quests are left out.
std::vector<const IQuest*> FinishedInBattle(const std::vector<IQuest>& quests) {
    std::vector<const IQuest*> finished;
    for (const IQuest& quest : quests) {
        if (IsFinishedUnseen(quest) && quest.strTypeQuest != "SPEND" && quest.strTypeQuest != "ADS")
            finished.push_back(&quest);
    }
    return finished;
}

}   // namespace

void CheckLiveTime::Start() {
    StartCoroutine(CheckEveryMinute());
    StartCoroutine(CheckEverySecond());
}

Coroutine CheckLiveTime::CheckEveryMinute() {
    for (;;) {
        // The wait comes first in the loop, so that the continue below still pauses for a minute
        // instead of spinning while no save is loaded.
        co_await Seconds(60);
        if (!LoadedSave()) continue;
        CheckOfferReviveReset();
        PostEvent(EventID::UPDATE_BUFF);
    }
}

Coroutine CheckLiveTime::CheckEverySecond() {
    for (;;) {
        co_await Seconds(1);
        if (!LoadedSave()) continue;
        Save().ClampTimestamps();   // the clock may have been changed
        Offers::Update();
        CheckTutorialFocus();
        PurchaseBonusDamage::Instance().CountStackPer1Second();
        Quests().CheckRefeshDailyQuest();
        const UIPlayerInfor* player = UIPlayerInfor::Instance();
        if (player && !player->isInGame()) Quests().SaveIfChanged();   // a battle saves when it ends
        if (NotificationManager::HasInstance()) NotificationManager::Instance().RemoveNotifyLocal();
    }
}

void CheckLiveTime::OnQuit() {
    if (PurchaseBonusDamage::HasInstance()) PurchaseBonusDamage::Instance().SaveStack();
}

// Features

bool CheckLiveTime::IsUnlockProgression(UNLOCK_PROGRESS feature) {
    int level = Save().GetCurrentLevelUnlockProgression();
    return UIConfig::Instance().GetUnlockConfig().CheckAbleUnlockProgression(feature, level);
}

bool CheckLiveTime::IsShowTutProgression(UNLOCK_PROGRESS feature) {
    if (Static::flags.isUnlockAll || UIConfig::Instance().GetUnlockConfig().GetLevelUnlockProgress(feature) < 1)
        return false;
    if (!IsUnlockProgression(feature) || !Save().IsFirstTimeProgression(EnumName(feature))) return false;
    // A player who already has a ship above level 2 gets no hint about upgrading.
    return feature != UNLOCK_PROGRESS::UNLOCK_UPGRADESHIP || !PlayerHasUpgrade();
}

bool CheckLiveTime::CheckHasNewUnLockProgress() {
    return !Static::flags.isUnlockAll && std::ranges::any_of(shownAtHome, [](UNLOCK_PROGRESS feature) {
        return IsUnlockProgression(feature) && Save().IsFirstTimeProgression(ShownKey(feature));
    });
}

void CheckLiveTime::SetShownUnlocks() {
    for (UNLOCK_PROGRESS feature : shownAtHome) {
        // Features that are still locked stay unmarked, so they are announced when they unlock
        // later.
        if (IsUnlockProgression(feature)) Save().SetFirstTimeProgression(ShownKey(feature));
    }
}

bool CheckLiveTime::PlayerHasUpgrade() {
    return std::ranges::any_of(Save().GetListShips(), [](const ShipInfo& ship) { return ship.level > 2; });
}

// Ships

std::vector<int> CheckLiveTime::ShipsThatCanAdvance() {
    std::vector<int> ids;
    const UpgradeConfig& ships = UIConfig::Instance().GetUpgradeConfig();
    for (int id = 0; id < ships.GetSumShip(); ++id) {
        const ShipInfo* owned = Save().GetShipInfo(id);
        // An owned ship at evolve 2 is checked against the cost of form 3, and is listed if
        // max_evolve is at least 3. A ship that is not owned has no record and is checked against
        // the cost of 0.
        int next = owned ? owned->evolve + 1 : 0;   // 0 means unlocking the ship
        bool canAfford = UIPlayerInfor::Instance()->GetShipPieceQuantity(id) >= Formula::GetPieceCostToEvolveShip(next);
        if (canAfford && next <= ships.GetShipConfig(id)->max_evolve) ids.push_back(id);
    }
    return ids;
}

void CheckLiveTime::ShowNotiCanEvolve() {
    listIdShipCanEvolve.clear();
    if (IsUnlockProgression(UNLOCK_PROGRESS::UNLOCK_EVOLVESHIP)) listIdShipCanEvolve = ShipsThatCanAdvance();
    // Compares counts, not ids. With 2 ships recorded as seen and 3 in the list the badge is on;
    // after SetViewedShipCanEvolve stores 3, the next call finds 3 < 3 false and turns it off.
    canUnlockOrEvolve = Save().GetSumShipCanEvolve() < static_cast<int>(listIdShipCanEvolve.size());
    PostEvent(EventID::NOTI_CAN_EVOLVE);
}

void CheckLiveTime::SetViewedShipCanEvolve() {
    Save().SetSumShipCanEvolve(static_cast<int>(listIdShipCanEvolve.size()));
}

// Quests

void CheckLiveTime::ShowNotiFinishQuest() {
    auto isUnclaimed = [](const char* condition) {
        const IQuest* quest = Quests().GetQuest(condition);
        // isFinish plays no part here: VIDEO_ADS and LOGIN are counted on the quest screen itself,
        // so the badge shows before they are finished. A quest that is not found gives false.
        return quest && !quest->questFinishViewed;
    };
    bool isAdReady = Save().TimesSinceLastWatchAdsQuest() >= Static::resetAdsQuestTime;
    hasFinishDailyQuest = std::ranges::any_of(Quests().listDailyQuest, IsFinishedUnseen) ||
                          (isAdReady && isUnclaimed("VIDEO_ADS")) || isUnclaimed("LOGIN");
    hasFinishAchievement = std::ranges::any_of(Quests().listAchievementsQuest, IsFinishedUnseen);
    PostEvent(EventID::HasFinishQuest, hasFinishDailyQuest || hasFinishAchievement);
}

std::vector<const IQuest*> CheckLiveTime::GetFinishDailyQuestInGame() const {
    return FinishedInBattle(Quests().listDailyQuest);
}
std::vector<const IQuest*> CheckLiveTime::GetFinishAchivementsQuestInGame() const {
    return FinishedInBattle(Quests().listAchievementsQuest);
}

// Supply boxes

bool CheckLiveTime::IsWatchAdsGacha() { return Save().TimesSinceLastWatchAdsGacha() >= Static::resetGachaTime; }

void CheckLiveTime::ShowNotiWatchAdsGacha() {
    // The event is posted for false as well, which lets a listener hide the badge.
    PostEvent(EventID::NOTI_FREE_SUPPLY_BOX, IsWatchAdsGacha() && !Save().IsViewedNotiAdsSupplyBox());
}

COMPONENT(CheckLiveTime)
