#include "game/session/tutorial_triggers.h"

#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/session/check_live_time.h"
#include "game/session/shop/loot_boxes.h"
#include "game/session/ui_player_infor.h"

namespace {

// Levels won before each is taught.
constexpr int upgradeLevels = 3, boosterLevels = 7, questLevels = 10, boxLevels = 13;
constexpr int maxIgnoredLessons = 2;   // on boosters, until the next start

int FirstShipToAdvance(bool isOwned) {
    for (int id : CheckLiveTime::ShipsThatCanAdvance()) {
        if (UIPlayerInfor::Instance()->HasOwnShip(id) == isOwned) return id;
    }
    return -1;
}

bool CanUpgradeFirstShip() {
    return Save().GetLevelMaxCurrent(false) >= upgradeLevels && UIPlayerInfor::Instance()->CheckCanUpgrade(0);
}

bool CanLearnFirstTraining() {
    auto* first = UIConfig::Instance().GetPilotTrainingConfig().GetTrainingConfig(TRANING_TYPE::PILOT_GUN, 1);
    return Save().GetGunUpgradeLevel() == 0 && Save().TrainingCardAmount() >= first->cardRequire;
}

bool HasBoosterToTeach() {
    int boosters = Save().BoosterGunCount() + Save().BoosterShieldCount() + Save().BoosterOverloadCount();
    return boosters > 0 && Save().GetLevelMaxCurrent(false) >= boosterLevels &&
           Static::flags.ignoredBoosterLessons < maxIgnoredLessons;
}

bool HasQuestToTeach(const std::vector<const IQuest*>& finished) {
    return !finished.empty() && Save().GetLevelMaxCurrent(false) >= questLevels;
}

bool HasBoxToTeach() {
    return Save().GetLevelMaxCurrent(false) >= boxLevels && LootBoxes::CanAfford(BOX_TYPE::CLASSIC_BOX, 1);
}

using enum UNLOCK_PROGRESS;
const struct {
    TutorialData tutorial;
    UNLOCK_PROGRESS feature;
    bool (*condition)() = nullptr;
    bool staysQueued = false;   // set where following the tutorial ends its condition before the last step
} triggers[] = {
    {TutorialData::UpgradeShip, UNLOCK_UPGRADESHIP, CanUpgradeFirstShip},
    {TutorialData::UnlockShip, UNLOCK_UPGRADESHIP, [] { return FirstShipToUnlock() >= 0; }},
    {TutorialData::EvolveShip, UNLOCK_UPGRADESHIP, [] { return FirstShipToEvolve() >= 0; }},
    {TutorialData::Gacha, UNLOCK_GACHA, HasBoxToTeach},
    {TutorialData::DailyQuest, UNLOCK_QUEST,
     [] { return HasQuestToTeach(CheckLiveTime::Instance().GetFinishDailyQuestInGame()); }, true},
    {TutorialData::Achievement, UNLOCK_QUEST,
     [] { return HasQuestToTeach(CheckLiveTime::Instance().GetFinishAchivementsQuestInGame()); }, true},
    {TutorialData::Endless, UNLOCK_ENDLESS},
    {TutorialData::PilotTraining, UNLOCK_UPGRADESHIP, CanLearnFirstTraining},
    {TutorialData::Booster, UNLOCK_CAMPAIGN_MAP, HasBoosterToTeach},
    {TutorialData::UnlockDrone, UNLOCK_UPGRADESHIP, [] { return FirstDroneToUnlock() >= 0; }},
    {TutorialData::UnlockHardMode, UNLOCK_CAMPAIGN_HARD},
};

// A tutorial that the player can no longer pay for would block the others. It is queued again when they can.
void Withdraw(TutorialData tutorial) {
    const std::vector<TutorialData>& queue = Save().GetTutorialQueue();
    if (!queue.empty() && queue.front() == tutorial) Save().SetTutorialStep(0);
    Save().ChangeTutorialQueue(tutorial, false);
}

}   // namespace

void CheckTutorialFocus() {
    if (!Save().GetEnableTutorial() || !UIPlayerInfor::Instance()) return;
    for (const auto& [tutorial, feature, condition, staysQueued] : triggers) {
        if (std::ranges::count(Save().GetTutorialSuccess(), tutorial) > 0) continue;
        if (!CheckLiveTime::IsUnlockProgression(feature)) continue;
        if (condition && !condition()) {
            if (!staysQueued) Withdraw(tutorial);
            continue;
        }
        if (Save().GetTutorialQueue().empty()) Save().SetTutorialStep(0);
        Save().ChangeTutorialQueue(tutorial, true);
    }
}

void IgnoreBoosterLesson() {
    const std::vector<TutorialData>& queue = Save().GetTutorialQueue();
    if (!Save().GetEnableTutorial() || queue.empty() || queue.front() != TutorialData::Booster) return;
    if (++Static::flags.ignoredBoosterLessons >= maxIgnoredLessons) Withdraw(TutorialData::Booster);
}

int FirstShipToUnlock() { return FirstShipToAdvance(false); }
int FirstShipToEvolve() { return FirstShipToAdvance(true); }

int FirstDroneToUnlock() {
    int price = UIConfig::Instance().GetDroneEvolveConfig().asset.listDroneEvolve.front().drone_part;
    for (const DroneInfo& card : UIConfig::Instance().GetDroneUpgradeConfig().asset.listDroneInfo) {
        if (!Save().GetDroneI(card.drone_name) && Save().GetItemQuantity(EnumName(card.drone_part)) >= price) {
            return card.id;
        }
    }
    return -1;
}
