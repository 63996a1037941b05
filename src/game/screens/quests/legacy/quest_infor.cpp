/*
 * Builds a quest from a template number and a level, then counts matching reports towards its
 * target. InitQuest calls the SetUp of the quest's kind, which picks the template and hands its
 * texts and target to Describe. Later the Update methods compare each report with what SetUp
 * stored and call Advance on a match, which posts UpdateQuest.
 */
#include "game/screens/quests/legacy/quest_infor.h"

#include "game/core/event_dispatcher.h"
#include "game/core/format_text.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/ui/fader_scene.h"

constexpr int weeklyFactor = 10;

void IQuestInfor::InitQuest(int id) {
    // This check also guards the template arrays in both SetUp methods, which are indexed with
    // idQuest unchecked.
    if (id < 0 || id >= SUM_ACTION) return;
    idQuest = id;
    SetUp();
    // Comes after SetUp, because Describe sets the target there.
    isDone = curProgress >= progress;
}

std::string IQuestInfor::GetCurrentProgress() const { return FormatText("{0}/{1}", {curProgress, progress}); }

void IQuestInfor::Describe(const char* title, const char* text, int target, int detail) {
    // A kill quest of level 1 asks for 10 + 5 * 1 = 15 kills a day, or 150 when weekly. The text
    // below gets the scaled number.
    progress = questType == QUEST_TYPE::WEEKLY_QUEST ? target * weeklyFactor : target;
    name = title;
    desc = FormatText(text, {progress, detail});
}

void IQuestInfor::Advance() {
    // The count does not stop at the target, so it can read 16/15, and the event is posted for
    // every step.
    isDone = ++curProgress >= progress;
    PostEvent(EventID::UpdateQuest);
}

void GQuestInGame::SetUp() {
    actInGame = idQuest < 2 ? ACTION_INGAME::KILL_ENEMY : ACTION_INGAME::PASS_LEVEL;
    targetShip = idQuest == 1 ? 1 : default_value;
    // Template 2 at level 1 asks for level 1 + 2 - 1 = 2, and template 3 for level 3.
    targetLevel = idQuest < 2 ? default_value : levelQuest + idQuest - 1;
    canRetry = idQuest != 3;
    constexpr const char* texts[] = {"Kill {0} enemy", "Kill {0} enemy use ship {1}", "Pass level {1}",
                                     "Pass level {1} and not retry"};
    if (actInGame == ACTION_INGAME::KILL_ENEMY) Describe("Kill enemy", texts[idQuest], 10 + 5 * levelQuest, targetShip);
    else Describe("Pass level", texts[idQuest], levelQuest, targetLevel);
    action = [] { FaderScene::Instance().GotoScreen(SCREEN_NAME::LEVELMAP); };
}

void GQuestInGame::UpdateQuestKillEnemy() {
    int ship = Save().CurrentSelectedShipId();
    if (actInGame == ACTION_INGAME::KILL_ENEMY && (targetShip == default_value || targetShip == ship)) Advance();
}

void GQuestInGame::UpdateQuestPassLevel() {
    // Kill quests keep -1 as their target level. A retry sets useRetry only where retries are
    // forbidden, so template 2 still counts after one.
    if (targetLevel == UIPlayerInfor::Instance()->currentLevel && !useRetry) Advance();
}

void GQuestOutGame::SetUp() {
    using Navigator = UINavigatorController;
    static constexpr struct {
        ACTION_OUTGAME counted;
        const char *title, *text;
        void (*go)();
    } templates[] = {
        {ACTION_OUTGAME::LOGIN, "Login", "Login now", [] { Navigator::Instance()->ShowPlayerInfor_OnClick(); }},
        {ACTION_OUTGAME::SHARE, "Share facebook", "Share facebook {0} time", [] { LogDebug("Share..."); }},
        {ACTION_OUTGAME::GACHA, "Play gacha", "Play gacha {0} time",
         [] { Navigator::Instance()->SwitchTab(TAB_TYPE::TAB_GACHA); }},
        {ACTION_OUTGAME::EVOLVE, "Evolve ship", "Evole a ship {0} time",
         [] { Navigator::Instance()->SwitchTab(TAB_TYPE::TAB_UPGRADE); }},
    };
    // The rows are in template order, which differs from the enum's order, so the action to count
    // is read from the row and not cast from idQuest.
    const auto& row = templates[idQuest];
    actOutGame = row.counted;
    action = row.go;
    Describe(row.title, row.text, levelQuest);
}

void GQuestOutGame::UpdateQuestOutGame(ACTION_OUTGAME done) {
    if (done == actOutGame) Advance();
}
