/*
 * Keeps the daily quests and achievements from loading to claiming. LoadData reads them through
 * the journal, Parse checks them, and lists that are missing or out of date are built anew. Count
 * passes events to the quests and only marks a change, which SaveIfChanged writes later; claims
 * and changes of the daily list by the player are written at once. Claim pays, moves the quest on
 * and saves, in that order.
 */
#include "game/session/quests/quest_keeper.h"

#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/data/save/journal.h"
#include "game/data/save/save_repair.h"
#include "game/data/static.h"
#include "game/data/upcalls.h"
#include "game/services/upcalls.h"
#include "game/session/check_live_time.h"
#include "game/session/ui_player_infor.h"
#include "platform/base/random.h"
#include "platform/io/preferences.h"
#include "platform/io/save_files.h"

namespace {

constexpr const char* questFile = "uq.txt";
constexpr Journal journal{"quest_journal", questFile};
constexpr size_t maxQuests = 50;   // in a list of a save, which others may have written

// The daily set: one condition is drawn from each row.
const std::vector<std::string_view> dailyChoices[] = {
    {"VIDEO_ADS"},           {"LOGIN"},
    {"ANY_ENEMY"},           {"SPEND_GOLD", "UPGRADE"},
    {"PASS_WAVE_WITH_TIME"}, {"POWER_UP_COLLECTED", "KILL_ENEMY_OVERLOAD", "PICK_GOLD"},
    {"KILLER_BOSS"},         {"PASS_WAVE_X_ENDLESS"},
};

// Skips records that this version doesn't understand.
std::vector<IQuest> ReadQuests(const Json& list) {
    if (!list.IsNull() && !list.IsArray()) throw DataError("the quests should be a list");
    std::vector<IQuest> quests;
    // The limit applies to records read, not to quests kept: of 60 records the last 10 are
    // ignored, even if some of the first 50 were skipped.
    for (size_t index = 0; index < std::min(list.Size(), maxQuests); ++index) {
        IQuest quest;
        if (!ReadRecord(SanitizeSavedJson(list[index]), quest, questFile)) continue;
        const QuestCondition* condition = QuestCondition::Find(quest.strCondition);
        // Both stored names must agree with the condition table, so a known condition with the
        // wrong type is dropped too.
        if (condition && EnumName(condition->kind) == quest.strTypeQuest) quests.push_back(std::move(quest));
        else LogError("GetDailyQuest From Data Err: unknown quest " + quest.strTypeQuest + " " + quest.strCondition);
    }
    return quests;
}

}   // namespace

// Loading and saving

void QuestKeeper::LoadData() {
    const bool wasRead = journal.Load([this](const std::string& text) { Parse(text); });
    // False only if nothing could be read and the file is protected. SaveQuest then leaves the
    // journal alone.
    continuesFile = wasRead || !SaveFiles::IsProtected(journal.Path());

    if (Save().IsRefreshDailyQuest() || !wasRead) CreateNewDailyQuest();
    // Without the flag the stored achievements aren't relied on: the list is emptied and built
    // again from the table.
    if (!isHasAchievements) {
        listAchievementsQuest.clear();
        CheckNewAchivements();
    } else if (Preferences::Get("version_achievement", 0) != 1) {
        // The stored number makes this addition run once; later starts skip it.
        Preferences::Set("version_achievement", 1);
        CheckNewAchivements();
    }
    SaveIfChanged();
}

void QuestKeeper::Parse(const std::string& text) {
    Json stored = Json::Parse(text);
    if (!stored.IsObject()) throw DataError("should be an object");
    // The daily list waits in a local variable, because reading the achievements may throw as
    // well. A bad list thus leaves both member lists as they were.
    std::vector<IQuest> daily = ReadQuests(stored["listDailyQuest"]);
    listAchievementsQuest = ReadQuests(stored["listAchievementsQuest"]);
    listDailyQuest = std::move(daily);
    isHasAdsQuest = stored["isHasAdsQuest"].AsBool();
    isHasDailyGift = stored["isHasDailyGift"].AsBool();
    isHasAchievements = stored["isHasAchievements"].AsBool();
}

std::string QuestKeeper::GetQuestJson() const { return WriteRecord(*this).Write(); }

void QuestKeeper::SaveQuest(int copies) {
    isChanged = false;
    if (continuesFile) journal.Save(GetQuestJson(), copies);
    else Save().SaveAllData();   // a journal would replace the real quests at the next start
}

// A damaged file is replaced by its previous version, which must not offer the claim again.
void QuestKeeper::SaveClaim() { SaveQuest(2); }

void QuestKeeper::SaveIfChanged() {
    if (isChanged) SaveQuest();
}

// The lists

void QuestKeeper::CreateNewDailyQuest() {
    listDailyQuest.clear();
    for (const auto& choices : dailyChoices) {
        // Find's result is used unchecked, so each name in dailyChoices must exist in the
        // condition table. Rows with a single name always give that quest, so a new set of eight
        // always holds VIDEO_ADS and LOGIN, and both flags below can be set to true.
        listDailyQuest.push_back(IQuest::Create(*QuestCondition::Find(Random::gameplay.Pick(choices))));
    }
    isHasAdsQuest = isHasDailyGift = isChanged = true;
    Save().CreateNewDailyQuestTime();

    // Its quest is gone, and a tutorial that can't be finished blocks the others.
    const std::vector<TutorialData>& tutorials = Save().GetTutorialQueue();
    if (std::ranges::count(tutorials, TutorialData::DailyQuest) == 0) return;
    // The step is reset only if this tutorial is at the front. If it waits further back, the one
    // in front keeps its step.
    if (tutorials.front() == TutorialData::DailyQuest) Save().SetTutorialStep(0);
    Save().ChangeTutorialQueue(TutorialData::DailyQuest, false);
}

void QuestKeeper::CheckNewAchivements() {
    for (const QuestCondition& condition : QuestCondition::Achievements()) {
        // Conditions that are already held are skipped, so running this again adds only what is
        // missing and keeps existing progress.
        if (GetQuest(condition.name)) continue;
        listAchievementsQuest.push_back(IQuest::Create(condition));
        isChanged = true;
    }
    isHasAchievements = true;
}

void QuestKeeper::CheckRefeshDailyQuest() {
    if (!Save().IsRefreshDailyQuest()) return;
    CreateNewDailyQuest();
    SaveQuest();
    // The old quests are gone by now, so listeners have to fetch their pointers from GetQuest
    // again.
    PostEvent(EventID::CREATE_NEW_DAILY_QUEST);
    CheckLiveTime::Instance().ShowNotiFinishQuest();
}

IQuest* QuestKeeper::GetQuest(std::string_view condition) {
    for (auto* list : {&listDailyQuest, &listAchievementsQuest}) {
        auto found = std::ranges::find(*list, condition, &IQuest::strCondition);
        if (found != list->end()) return &*found;
    }
    return nullptr;
}

void QuestKeeper::AddQuestAds() {
    listDailyQuest.push_back(IQuest::Create(*QuestCondition::Find("VIDEO_ADS")));
    isHasAdsQuest = true;
    SaveQuest();
}

void QuestKeeper::RemoveDailyQuest(size_t index) {
    if (index >= listDailyQuest.size()) return;
    // The flags have to follow the list, since other code such as DailyGift::CanClaim reads them
    // instead of searching it.
    if (listDailyQuest[index].IsKind(QUEST_TYPE2::ADS)) isHasAdsQuest = false;
    if (listDailyQuest[index].IsKind(QUEST_TYPE2::LOGIN)) isHasDailyGift = false;
    listDailyQuest.erase(listDailyQuest.begin() + static_cast<ptrdiff_t>(index));
    SaveClaim();
}

void QuestKeeper::RemoveDailyGiftQuest() {
    // The test comes before the decrement, so an empty list ends the loop at once although the
    // index is unsigned. The return stops after one removal, as the erase shifts the indices.
    for (size_t index = listDailyQuest.size(); index-- > 0;) {
        if (listDailyQuest[index].IsKind(QUEST_TYPE2::LOGIN)) return RemoveDailyQuest(index);
    }
}

// Progress and claims

void QuestKeeper::Count(EventID event, float value) {
    bool hasFinished = false;
    for (auto* list : {&listDailyQuest, &listAchievementsQuest}) {
        for (IQuest& quest : *list) {
            bool wasFinished = quest.isFinish;
            // The |= operator evaluates its right side even when isChanged is already true. With a
            // short-circuiting || the remaining quests would miss the event.
            isChanged |= quest.Count(event, value);
            hasFinished |= quest.isFinish != wasFinished;
        }
    }
    // Notifies once per event, however many quests it finished.
    if (hasFinished) CheckLiveTime::Instance().ShowNotiFinishQuest();
}

void QuestKeeper::CountWatchedVideo() {
    // The time is stored even if no video quest exists. Progress is raised directly here, not
    // through an event.
    Save().SetTimeWatchAdsQuest();
    if (IQuest* quest = GetQuest("VIDEO_ADS")) {
        ++quest->curProgress;
        quest->questFinishViewed = false;
        quest->CheckStatus();
    }
    SaveQuest();
}

// The exchange returns the old value, so only the first viewing marks a change; showing the same
// quest again causes no save.
void QuestKeeper::SetViewed(IQuest& quest) { isChanged |= !std::exchange(quest.questFinishViewed, true); }

bool QuestKeeper::Claim(std::string_view condition) {
    IQuest* quest = GetQuest(condition);
    if (!quest || !quest->CanClaim()) return false;
    // Pays before UpdateNewLevelContent moves the quest on, so the reward is that of the level
    // just finished. The cast drops fractions: 2.9 pays 2.
    UIPlayerInfor::Instance()->AddReward(quest->reward, static_cast<int>(quest->sumReward));
    quest->questFinishViewed = true;
    // Count changes no list, so the quest pointer stays valid for the next test.
    if (!quest->UpdateNewLevelContent()) Count(EventID::COMPLETE_A_DAILY_QUEST, 1);
    // This erases the quest, so the pointer must not be used afterwards.
    if (quest->IsKind(QUEST_TYPE2::LOGIN)) RemoveDailyGiftQuest();   // saves
    else SaveClaim();
    return true;
}

void QuestKeeper::ClaimDailyGiftQuest() {
    // Collecting the gift finishes the login quest whatever its progress was. Claim still asks
    // CanClaim before it pays.
    if (IQuest* quest = GetQuest("LOGIN")) quest->isFinish = true;
    Claim("LOGIN");
}

BIND_UPCALL(questJson, [] { return Quests().GetQuestJson(); })

// Through the journal, so that the quests reach the disk together with the records that they belong to.
BIND_UPCALL(replaceQuests, [](const std::string& json) {
    Preferences::Set(journal.key, json);   // an empty text begins new quests
    GameData::Instance()->InitQuest();
})

BIND_UPCALL(loadQuests, [] {
    auto quests = std::make_shared<QuestKeeper>();
    quests->LoadData();
    return quests;
})
