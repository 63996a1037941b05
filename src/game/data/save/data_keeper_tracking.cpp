/*
 * Holds the smaller pieces of player state in trackingData: quest counts, refresh timers, gift
 * codes, tutorials, progression marks and endless rewards. Timers store a start time and compare
 * it with the clock when asked, so nothing runs in the background. A refresh check does not
 * restart its timer; the caller does that with the matching Create method. Several getters also
 * write, because they reset or correct a stale value before returning it.
 */
#include "game/core/event_dispatcher.h"
#include "game/data/config/rows.h"
#include "game/data/save/data_keeper.h"
#include "game/data/static.h"
#include "platform/base/clock.h"
#include "platform/io/preferences.h"

namespace {

constexpr int day = Clock::secondsPerDay;
constexpr int lastGiftDay = 14;

template <class List, class Value>
bool Contains(const List& list, const Value& value) {
    return std::ranges::find(list, value) != std::ranges::end(list);
}

// Removes one match at most and leaves the list alone if there is none.
template <class List, class Value>
void RemoveFirst(List& list, const Value& value) {
    auto found = std::ranges::find(list, value);
    if (found != list.end()) list.erase(found);
}

// For text of whitespace only, the first search finds nothing and returns npos, so the whole text
// is erased.
std::string Trimmed(std::string text) {
    const char* whitespace = " \t\r\n";
    text.erase(0, text.find_first_not_of(whitespace));
    // If nothing is left, npos + 1 wraps round to 0, and erasing from 0 is valid on an empty
    // string.
    text.erase(text.find_last_not_of(whitespace) + 1);
    return text;
}

}   // namespace

// Mode and quest together form the key, so the same quest has separate counts in different modes.
// Use the reference at once, as a later add may move the rows.
QuestCount& DataKeeper::FindOrAddQuestCount(std::string_view questMode, std::string_view quest) {
    for (QuestCount& count : trackingData.questCounts) {
        if (count.questMode == questMode && count.quest == quest) return count;
    }
    return trackingData.questCounts.emplace_back(QuestCount{std::string(questMode), std::string(quest)});
}

void DataKeeper::CountFinishQuest(std::string_view questMode, std::string_view quest) {
    ++FindOrAddQuestCount(questMode, quest).count;
}

void DataKeeper::ResetCountFinishQuest(std::string_view questMode, std::string_view quest) {
    FindOrAddQuestCount(questMode, quest).count = 0;
}

// Searches by itself instead of using FindOrAddQuestCount, so that asking about an unknown quest
// adds no row.
int DataKeeper::GetFinishQuestCount(std::string_view questMode, std::string_view quest) const {
    for (const QuestCount& count : trackingData.questCounts) {
        if (count.questMode == questMode && count.quest == quest) return count.count;
    }
    return 0;
}

void DataKeeper::CreateNewDailyQuestTime() { trackingData.dailyQuestCreateTime = Clock::Midnight(); }

// Also clears the gift code send counter when a new day is due. It stays true, and clears again,
// until CreateNewDailyQuestTime moves the start.
bool DataKeeper::IsRefreshDailyQuest() {
    if (Clock::Seconds() - trackingData.dailyQuestCreateTime <= day) return false;
    trackingData.countSendGiftCode = 0;
    return true;
}

// The weekly endless waves are reset with the timer, so both cover the same week.
void DataKeeper::CreateNewWeeklyQuestTime() {
    trackingData.weeklyQuestCreateTime = Clock::Midnight();
    ResetWeeklyPassedEndlessWaves();
}

bool DataKeeper::IsRefreshWeekyQuest() const { return Clock::Seconds() - trackingData.weeklyQuestCreateTime > 7 * day; }

// Restarts the ad timer too, unless noChangeAds is set.
void DataKeeper::CreateNewSupplyShopTime(bool noChangeAds) {
    trackingData.supplyShopCreateTime = Clock::Seconds();
    if (!noChangeAds) CreateAdsSupplyShopTime();
}

// Also refreshes if the clock was set back, since the countdown would otherwise run too long.
bool DataKeeper::IsRefreshSupplyShop() const {
    int age = Clock::Seconds() - trackingData.supplyShopCreateTime;
    return age < 0 || age > Static::resetSupplyShopTime;
}

void DataKeeper::CreateAdsSupplyShopTime() { trackingData.adsSupplyShopCreateTime = Clock::Seconds(); }

// Same rule as IsRefreshSupplyShop, but with its own start time and period.
bool DataKeeper::IsRefreshAdsSupplyShop() const {
    int age = Clock::Seconds() - trackingData.adsSupplyShopCreateTime;
    return age < 0 || age > Static::resetAdsSupplyShopTime;
}

// Seconds left: the full period less the shop's age. It goes negative once a refresh is overdue.
int DataKeeper::GetTimeRemainSupplyShopReset() const {
    return trackingData.supplyShopCreateTime - Clock::Seconds() + Static::resetSupplyShopTime;
}

int DataKeeper::GetTimeRemainAdsSupplyShopReset() const {
    return trackingData.adsSupplyShopCreateTime - Clock::Seconds() + Static::resetAdsSupplyShopTime;
}

// Clears the reset counter on the first call of a new day; further calls that day leave it alone.
void DataKeeper::CheckButtonResetSupplyShop() {
    if (trackingData.dayResetSupplyShop == Clock::Day()) return;
    trackingData.dayResetSupplyShop = Clock::Day();
    trackingData.maxResetSupplyShop = 0;
}

// Adds the offset and returns the new total, so an offset of 0 just reads it.
int DataKeeper::GetMaxResetSupplyShop(int offset) { return trackingData.maxResetSupplyShop += offset; }

// Codes are kept in one string, each followed by a comma: adding B2 to "A1," gives "A1,B2,".
// RemoveGiftCodeReceved relies on that trailing comma.
void DataKeeper::AddGiftCodeReceved(std::string_view giftCode) {
    trackingData.listGiftCodeReceved = Trimmed(trackingData.listGiftCodeReceved + std::string(giftCode) + ",");
}

void DataKeeper::RemoveGiftCodeReceved(std::string_view giftCode) {
    std::string& codes = trackingData.listGiftCodeReceved;
    std::string code = std::string(giftCode) + ",";
    // Erasing pulls the following text down to found, so the search resumes there and not behind
    // it. From "B2,B2," both entries go.
    for (size_t found = codes.find(code); found != std::string::npos; found = codes.find(code, found)) {
        codes.erase(found, code.size());
    }
    codes = Trimmed(codes);
}

// Each code is stored once, however often it is claimed.
void DataKeeper::AddListGiftCodeClaimed(std::string_view giftcode) {
    if (!Contains(trackingData.listGiftCodeClaimed, giftcode)) trackingData.listGiftCodeClaimed.emplace_back(giftcode);
}

void DataKeeper::AddFriendFB(std::string_view idFriend) {
    if (!Contains(trackingData.FB_FRIENDS, idFriend)) trackingData.FB_FRIENDS.emplace_back(idFriend);
}

void DataKeeper::SetPlayerFbName(std::string_view playerName) {
    trackingData.playerFbName = playerName;
    PostEvent(EventID::SET_INFO_PILOT);
}

// Falls back to the name in the preferences while none is stored here.
std::string DataKeeper::GetPlayerFbName() const {
    const std::string& name = trackingData.playerFbName;
    return name.empty() ? Preferences::Get("FacebookUserName", "") : name;
}

// Adding appends to the back and skips a tutorial that is already queued.
void DataKeeper::ChangeTutorialQueue(TutorialData tut, bool addQueue) {
    if (!addQueue) RemoveFirst(trackingData.tutorialQueue, tut);
    else if (!Contains(trackingData.tutorialQueue, tut)) trackingData.tutorialQueue.push_back(tut);
}

void DataKeeper::AddTutorialSuccess(TutorialData tut) {
    auto& queue = trackingData.tutorialQueue;
    auto& finished = trackingData.tutorialSuccess;
    // Comes before the finished check, so that a tutorial completed again still leaves the queue.
    ChangeTutorialQueue(tut, false);
    if (Contains(finished, tut)) return;
    finished.push_back(tut);

    constexpr TutorialData back = TutorialData::BackToCampaign;
    bool leadsBack = tut != TutorialData::SelectNewShip && tut != TutorialData::Booster && tut != back;
    // The return to the campaign is queued at most once, and not after it has been finished.
    if (!leadsBack || !trackingData.enableTutorial || Contains(finished, back) || Contains(queue, back)) return;
    queue.push_back(back);
    std::ranges::reverse(queue);   // moves it to the front
    // Another tutorial now heads the queue, so its steps begin at 0.
    trackingData.tutorialStep = 0;
    PostEvent(EventID::UPDATE_STATE_TUTORIAL);
}

// Adds up per box type and returns true when 5 is reached. The count then restarts at 0 and any
// excess is dropped: 4 plus 3 returns true and leaves 0, not 2. A type seen for the first time
// starts at 0.
bool DataKeeper::CountMap4Focus(BOX_TYPE key, int value) {
    int& count = trackingData.map4BoxFocus[key];
    count += value;
    if (count < 5) return false;
    count = 0;
    return true;
}

// Uses find, because indexing would add an entry for an unknown type.
void DataKeeper::ResetItemMap4Focus(BOX_TYPE key) {
    auto found = trackingData.map4BoxFocus.find(key);
    if (found != trackingData.map4BoxFocus.end()) found->second = 0;
}

bool DataKeeper::IsNewShip(int idShip) const { return Contains(trackingData.listNewShipUnlock, idShip); }
void DataKeeper::RemoveNewShipUnlocked(int idShip) { RemoveFirst(trackingData.listNewShipUnlock, idShip); }

void DataKeeper::SetTimeWatchAdsQuest() { trackingData.lastWatchAdsTime = Clock::Seconds(); }
int DataKeeper::TimesSinceLastWatchAdsQuest() const { return Clock::Seconds() - trackingData.lastWatchAdsTime; }
void DataKeeper::SetTimeWatchAdsGacha() { trackingData.lastWatchAdsTimeGacha = Clock::Seconds(); }
int DataKeeper::TimesSinceLastWatchAdsGacha() const { return Clock::Seconds() - trackingData.lastWatchAdsTimeGacha; }

// 0 means read only, so a stored level can't be set back to 0 here.
int DataKeeper::SetGetLevelShowRating(int value) {
    if (value != 0) trackingData.levelShowRating = value;
    return trackingData.levelShowRating;
}

// Progression only rises; a lower level is ignored.
void DataKeeper::SetCurrentLevelUnlock(int level) {
    trackingData.currentLevelUnlockProgression = std::max(trackingData.currentLevelUnlockProgression, level);
}

int DataKeeper::GetCurrentLevelUnlockProgression() {
    SetCurrentLevelUnlock(0);   // clamps a negative value to 0
    return trackingData.currentLevelUnlockProgression;
}

void DataKeeper::SetCurrentHardLevelUnlock(int level) {
    trackingData.currentHardLevelUnlockProgression = std::max(trackingData.currentHardLevelUnlockProgression, level);
}

// Only the first call for a name adds a row, after which IsFirstTimeProgression returns false for
// it.
void DataKeeper::SetFirstTimeProgression(std::string_view progressName) {
    if (IsFirstTimeProgression(progressName)) {
        trackingData.progressionCounts.push_back({std::string(progressName), 1});
    }
}

bool DataKeeper::IsFirstTimeProgression(std::string_view progressName) const {
    return !FindRow(trackingData.progressionCounts, &ProgressionCount::progressionName, progressName);
}

// Days run up to 14. A stored 15 is set back to 0 here, on reading, and the change stays.
int DataKeeper::GetCurDayDailyGift() {
    int& current = trackingData.dailyGiftProgress.curDay;
    if (current > lastGiftDay) current = 0;
    return current;
}

// Counts the milestones before the first 0: {1, 2, 0, 0} gives 2, and a list without a 0 gives its
// full length. Once a day has passed since the stored time, the list is first replaced by zeros,
// so the call can change state.
int DataKeeper::NumEndlessRewardReceived() {
    EndlessRewardTracking& tracking = trackingData.endlessRewardTracking;
    if (Clock::Seconds() - tracking.receivedRewardTime >= day) {
        tracking = {std::vector<int>(EndlessRewardTracking::milestoneCount), Clock::Midnight()};
    }
    if (!tracking.rewards) return 0;
    return static_cast<int>(std::ranges::find(*tracking.rewards, 0) - tracking.rewards->begin());
}

// Marks all milestones up to numReward, each with its own number: 3 turns {1, 0, 0, 0} into {1, 2,
// 3, 0}. Numbers beyond the list are capped to its length.
void DataKeeper::SaveEndlessRewardTimeReceived(int numReward) {
    EndlessRewardTracking& tracking = trackingData.endlessRewardTracking;
    if (!tracking.rewards) return;
    int count = std::min(numReward, static_cast<int>(tracking.rewards->size()));
    // The count is tested first, as 0 would index before the list. A milestone already marked ends
    // the call, so the stored time isn't renewed.
    if (count < 1 || (*tracking.rewards)[static_cast<size_t>(count) - 1] != 0) return;
    for (int milestone = 1; milestone <= count; ++milestone) {
        (*tracking.rewards)[static_cast<size_t>(milestone) - 1] = milestone;
    }
    tracking.receivedRewardTime = Clock::Midnight();
}
