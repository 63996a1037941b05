/*
 * Shows one list of quests at a time and keeps its rows in step with the session's quests.
 * SwitchTab picks the list and calls UpdateUI, which checks each quest, sorts them, reuses or
 * creates rows and sets the dots on the tabs. After a claim, RefreshAfterClaim delays that same
 * update and then slides the rows from their old places to their new ones. The session owns the
 * quests; the screen holds pointers to them only while it updates.
 */
#include "game/screens/quests/quest_screen.h"

#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/ui/screen_preview.h"
#include "game/ui/ui_tweens.h"
#include "platform/ui/layout.h"

namespace {

constexpr float claimEffectTime = 0.8f, slideTime = 0.3f;   // s
// Has to match the distance between two rows in the list, or the slide would start beside the old
// places.
constexpr float rowPitch = 160;                             // canvas units

using Collector = AnalyticDataCollector;

std::vector<IQuest>& QuestsOf(QUEST_TAB tab) {
    return tab == QUEST_TAB::TAB_DAILY ? Quests().listDailyQuest : Quests().listAchievementsQuest;
}

}   // namespace

void IQuestMNG::OnCreate() {
    TabScreen::OnCreate();
    // Both events can arrive while the tab is closed. UpdateUI then returns at once, and OnEnable
    // builds the rows afresh.
    RegisterListener(*this, EventID::CHANGE_LANG, &IQuestMNG::UpdateUI);
    RegisterListener(*this, EventID::CREATE_NEW_DAILY_QUEST, &IQuestMNG::UpdateUI);
}

void IQuestMNG::OnEnable() {
    Collector::QuestEnter();
    AnalyticsManager::QuestEnter(Collector::GetTabDirectpoint(Collector::lastTab));
    CheckLiveTime::Instance().ShowNotiFinishQuest();
    // Opens on the achievements if one is finished, otherwise on the daily quests. The flag is
    // read after ShowNotiFinishQuest, as in UpdateUI.
    SwitchTab(CheckLiveTime::Instance().hasFinishAchievement ? QUEST_TAB::TAB_WEEKLY : QUEST_TAB::TAB_DAILY);
}

void IQuestMNG::OnDisable() {
    TabScreen::OnDisable();
    Collector::QuestExit();
    AnalyticsManager::QuestExit(Collector::GetTabDirectpoint(Collector::nextTab));
}

void IQuestMNG::SwitchTab(QUEST_TAB tab) {
    curTab = tab;
    btnDailyQuest->Set(tab == QUEST_TAB::TAB_DAILY);
    btnWeekQuest->Set(tab == QUEST_TAB::TAB_WEEKLY);
    PostEvent(EventID::NOTI_HIDE_TOOL_TIP);
    // A refresh still waiting after a claim has nothing left to do, as UpdateUI rebuilds the rows
    // right away.
    pendingRefresh.Stop();
    UpdateUI();
    list->ScrollTo(0, ScrollView::ScrollMode::Instant);
    FadeInGroup(list->Content()->Get<FadingGroup>());
}

void IQuestMNG::UpdateUI() {
    if (!IsOpen()) return;
    // Runs before the sort, which reads the quests' finished flags.
    for (IQuest& quest : QuestsOf(curTab)) quest.CheckStatus();
    std::vector<const IQuest*> quests = SortedQuests();
    // Rows are reused by position, so the same row may show another quest after each update. Only
    // the surplus is destroyed, from the bottom up.
    for (; rows.size() > quests.size(); rows.pop_back()) rows.back()->GetNode()->Destroy();
    while (rows.size() < quests.size())
        rows.push_back(Instantiate("UI/Menu/QuestRow", list->Content())->Get<ItemQuest>());
    // After the sort the top row holds a claimable quest if there is one, so index 0 is the row
    // that may have the gold button.
    for (size_t index = 0; index < rows.size(); ++index) rows[index]->SetContentView(*quests[index], index == 0);
    txtNotiEmtry->SetActive(rows.empty() && curTab == QUEST_TAB::TAB_DAILY);

    SetViewed();
    CheckLiveTime& notices = CheckLiveTime::Instance();
    notices.ShowNotiFinishQuest();
    dailyDot->SetActive(notices.hasFinishDailyQuest);
    achievementDot->SetActive(notices.hasFinishAchievement);
}

std::vector<const IQuest*> IQuestMNG::SortedQuests() const {
    std::vector<const IQuest*> quests;
    for (const IQuest& quest : QuestsOf(curTab)) quests.push_back(&quest);
    // False sorts before true: quests ready to claim have the key (false, false), those in
    // progress (false, true), and those with isFinishAll set come last. The stable sort keeps the
    // session's order within each group, so rows do not swap places without a reason.
    std::ranges::stable_sort(quests, {},
                             [](const IQuest* quest) { return std::pair(quest->isFinishAll, !quest->isFinish); });
    return quests;
}

void IQuestMNG::SetViewed() {
    // An ADS quest counts as seen here only if it is finished or enough time has passed since the
    // last video.
    bool isVideoDue = Save().TimesSinceLastWatchAdsQuest() > Static::resetAdsQuestTime;
    for (IQuest& quest : QuestsOf(curTab)) {
        if (quest.isFinish || quest.IsKind(QUEST_TYPE2::LOGIN) || (isVideoDue && quest.IsKind(QUEST_TYPE2::ADS)))
            Quests().SetViewed(quest);
    }
}

void IQuestMNG::RefreshAfterClaim() {
    // A second claim during the wait starts it again, so one refresh serves both and the second
    // effect can play out.
    pendingRefresh.Stop();
    pendingRefresh = StartCoroutine(SlideRowsAfterEffect());
}

Coroutine IQuestMNG::SlideRowsAfterEffect() {
    co_await RealSeconds(claimEffectTime);
    std::vector<std::string> before;
    // The names must be taken before UpdateUI, which refills the same rows with other quests.
    for (const ItemQuest* row : rows) before.push_back(row->ConditionName());
    UpdateUI();
    for (size_t index = 0; index < rows.size(); ++index) {
        // A name that was not in the old list gets the index just past its end, so that row slides
        // in from below.
        ptrdiff_t oldIndex = std::ranges::find(before, rows[index]->ConditionName()) - before.begin();
        // A quest that moves from row 2 to row 0 gets 160 * (0 - 2) = -320: it starts 320 units
        // below its new place and rises to it.
        float distance = rowPitch * (static_cast<float>(index) - static_cast<float>(oldIndex));
        auto* layout = rows[index]->GetNode()->Get<Layout>();
        // Puts the row back at its old place before the slide begins.
        layout->SetOffset({0, distance});
        TweenValue(layout, distance, 0, slideTime,
                   [layout](float y) {
                       layout->SetOffset({0, y});
                   },
                   {.ease = Ease::OutQuad, .realTime = true});
    }
}

COMPONENT(IQuestMNG)

static const Node* PreviewQuests(QUEST_TAB tab) {
    // Progress is made before the tab opens, so the first update already shows it.
    Quests().Count(EventID::NOTI_BOSS_KILLED, 0);
    Quests().Claim("KILLER_BOSS");
    Quests().Count(EventID::NOTI_PASS_WAVE_WITH_TIME, 0);
    Quests().Count(EventID::PASS_X_CAMPAIGN_ACHIEVEMENTS, 24);
    Quests().Count(EventID::GET_STAR_ACHIEVEMENTS, 40);
    for (int kill = 0; kill < 130; ++kill) Quests().Count(EventID::NOTI_ENEMY_KILLED, 0);
    UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_QUEST);
    // OnEnable chooses a tab by itself, so the wanted one is set afterwards.
    IQuestMNG::Instance()->SwitchTab(tab);
    return IQuestMNG::Instance()->GetNode();
}

SCREEN_PREVIEW(
        .name = "quests", .open = [] { return PreviewQuests(QUEST_TAB::TAB_DAILY); })
SCREEN_PREVIEW(
        .name = "achievements", .open = [] { return PreviewQuests(QUEST_TAB::TAB_WEEKLY); })
