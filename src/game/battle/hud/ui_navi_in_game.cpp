/*
 * Keeps the battle's gun power bar, its warning and quest notices, and the report of a level's
 * end. OnCreate copies the ship, mode and level chosen in the menus from UIPlayerInfor, and Reset
 * puts the notices and the revive count back for a new battle. The bar is drawn from two members,
 * numPowerActivated and isOverloaded: a method changes one of them and then calls ShowPower, which
 * repaints the cells. Which cells are visible at all is a separate matter, decided by
 * SetPowerBarCount from the ship's maximum.
 */
#include "game/battle/hud/ui_navi_in_game.h"

#include "game/battle/hud/ui_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/in_game_sound.h"
#include "game/data/game_data.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/quests/quest_data_collection.h"
#include "platform/graphics/sprite.h"

void UINaviInGame::OnCreate() {
    SceneSingleton::OnCreate();
    const UIPlayerInfor* player = UIPlayerInfor::Instance();
    // Without player data the defaults stay: no ship, campaign mode, level 1.
    if (!player) return;
    const DataKeeper& keeper = Save();
    if (const ShipInfo* ship = keeper.GetShipInfo(keeper.CurrentSelectedShipId())) mShip = *ship;
    mode = player->curModePlay;
    curLevel = player->currentLevel;
}

void UINaviInGame::Reset() {
    popupQuestInGame->GetNode()->SetActive(false);
    QuestDataCollection::Instance().ResetDataPlay();   // the last battle may have been left during an overload
    popupWarning->SetActive(false);
    reviveCount = maxRevives;
    bar_power->SetActive(true);
    GameController* battle = GameController::Instance();
    if (battle && battle->isTestShip()) UIPlayerInfor::Instance()->isTestRide = true;
}

void UINaviInGame::ResetUI() {
    Reset();
    // Cells stay hidden after a reset until SetPowerBarCount shows as many as the ship can use.
    for (size_t index = 0; index < bar_power->ChildCount(); ++index) Cell(index)->SetActive(false);
}

bool UINaviInGame::isLevelPassed() const {
    // The rating is looked up for the difficulty being played, hard or normal.
    bool isHard = GameController::Instance()->isHardMode();
    return Save().GetStarRatingByLevel(UIPlayerInfor::Instance()->currentLevel, isHard) > 0;
}

std::string UINaviInGame::CountHoarders() const {
    const GameController& battle = *GameController::Instance();
    return "(" + std::to_string(battle.killedHoarder) + "/" + std::to_string(battle.totalHoarder) + ")";
}

void UINaviInGame::ReportLevelEnd(const std::string& result, int stars, const std::string& exit,
                                  bool summaryFirst) const {
    bool isHard = GameController::Instance()->isHardMode();
    // The third argument is the number of revives used: with 1 of 3 left it is 2.
    auto logSummary = [&] {
        AnalyticsManager::CustomLevelEnd(UIPlayerInfor::Instance()->currentLevel, result, maxRevives - reviveCount,
                                         isHard);
    };
    if (summaryFirst) logSummary();
    if (isHard) AnalyticsManager::HardLevelEnd(result, stars, exit);
    else AnalyticsManager::LevelEnd(result, stars, exit);
    if (!summaryFirst) logSummary();
}

// Warnings and quest notices

void UINaviInGame::ShowPopupWarning() {
    // Switching the popup off first lets a warning that is still up start afresh.
    popupWarning->SetActive(false);
    popupWarning->SetActive(true);
    UIInGame::Instance()->ArrangeLabels();
}

void UINaviInGame::HideWarning() {
    popupWarning->SetActive(false);
    if (InGameSound* sound = InGameSound::Instance()) sound->BossWarningSound(false);
}

void UINaviInGame::ShowPopupQuestInGame() {
    // The notice appears only if SetContent reports that it has something to show.
    if (popupQuestInGame->SetContent()) popupQuestInGame->GetNode()->SetActive(true);
}

// The power bar

void UINaviInGame::SetPowerBarCount() {
    int count = GameController::Instance()->playerShip->maxPowerUp;
    for (size_t index = 0; index < bar_power->ChildCount(); ++index) {
        Cell(index)->SetActive(static_cast<int>(index) < count);
    }
}

void UINaviInGame::ShowPower() {
    const std::string& lit = isOverloaded ? powerOverloadPicture : powerActivePicture;
    for (size_t index = 0; index < bar_power->ChildCount(); ++index) {
        bool isLit = static_cast<int>(index) < numPowerActivated;
        Cell(index)->Get<Sprite>()->SetPicture(isLit ? lit : powerInActivePicture);
    }
}

void UINaviInGame::SetNumPowerActivated(int power) {
    // Power 0 hides the whole bar; InCreaseNumPowerActived brings it back.
    bar_power->SetActive(power != 0);
    numPowerActivated = power;
    ShowPower();
}

void UINaviInGame::SetOverloaded(bool value) {
    isOverloaded = value;
    ShowPower();
}

Vec2 UINaviInGame::NextPowerUpPosition() const {
    // Cells count from 0, so the index of the first unlit cell equals the number lit: with 3 lit
    // it is cell 3. On a full bar of 8, min(8, 7) gives the last cell. The bar must have at least
    // one child.
    size_t next = std::min(static_cast<size_t>(numPowerActivated), bar_power->ChildCount() - 1);
    return Cell(next)->WorldPosition();
}

void UINaviInGame::InCreaseNumPowerActived() {
    // Counted before the check for the maximum, so a pickup at full power still counts for quests.
    QuestDataCollection::Instance().CollectPowerUp();
    if (numPowerActivated >= GameController::Instance()->playerShip->maxPowerUp) return;
    bar_power->SetActive(true);
    ++numPowerActivated;
    ShowPower();
    // An earlier flash must be stopped, or the end of its 2.5 s wait would hide the new one too
    // early.
    powerFlash.Stop();
    powerFlash = StartCoroutine(ShowEffPowerUp(static_cast<size_t>(numPowerActivated - 1)));
}

Coroutine UINaviInGame::ShowEffPowerUp(size_t cell) {
    aniUpPower->SetActive(false);
    aniUpPower->SetWorldPosition(Cell(cell)->WorldPosition());
    aniUpPower->SetActive(true);
    // Two loops of 0.1 s: the cell grows to 1.35 and shrinks back.
    TweenLocalScale(Cell(cell), 1.35f, 0.1f, {.loops = 2, .loop = Loop::PingPong});
    co_await Seconds(2.5f);
    aniUpPower->SetActive(false);
}
