// The duel's screens with made-up players, for --screen and the layout test.

#include "game/data/game_data.h"
#include "game/pvp/battle/game_scene.h"
#include "game/pvp/duel_config.h"
#include "game/pvp/duel_message.h"
#include "game/pvp/duel_shorthands.h"
#include "game/pvp/match/online_game_controller.h"
#include "game/pvp/match/online_game_data_view.h"
#include "game/pvp/simulated_opponent.h"
#include "game/screens/duel/tab_pvp_mode.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/ui/screen_preview.h"

using namespace duel;

namespace {

using Offer = PopupPvPReSult::Offer;

// Stages both sides of a duel. The gold is added before the fee is charged, and the opponent is
// chosen last, when the match already holds the player's league and profile.
void PreparePlayers() {
    constexpr int gold = 48'250;
    constexpr size_t entry = 3;
    Save().AddGold(gold);
    OnlineGameData& match = Match();
    // Index 3 is the fourth entry button, so the config needs at least four.
    match.stake.ChargeFee(DuelConfig::Instance().entryButton.at(entry));
    match.MyPvPLeague = RankingEnum::Elite;
    match.MyPlayerProperties.infor = {.playerName = "Captain Nordwind",
                                      .avatarID = protocol::AvatarName(1),
                                      .countryCode = Country::FI,
                                      .maxPower = 2480,
                                      .onlineAreaPoint = 1240,
                                      .onlineLeague = 146,
                                      .life = OnlineGameData::Online_Live,
                                      .shipID = {1, 0, 3}};
    SimulatedOpponent::Choose(match, match.MyPvPLeague, Random::gameplay);
}

// Returns the node of the layer manager, not the tab's own, so the result includes what lies
// around the tab.
const Node* OpenTab() {
    UINavigatorController::Instance()->SwitchToPlayPvP();
    return LayerManager::Instance()->GetNode();
}

const Node* OpenInfo() {
    OpenTab();
    TabPvPMode::Instance()->OnClickInfoPvP();
    // Relies on OnClickInfoPvP having made its box the current one by the time it returns.
    return BaseBox::CurrentBaseBox()->GetNode();
}

// The flag is a template parameter so that each variant is a function without arguments, as
// `.open` takes. Both variants stage the same search; true adds the opponent at the end.
template <bool isFound>
const Node* OpenSearch() {
    const Node* layers = OpenTab();
    auto* screen = Scene::Find<LobbyScreen>();
    screen->ShowSearch(Me().infor, true);
    screen->ShowStatus("Wait for player");
    screen->ShowEstimatedTime(24);
    if (isFound) screen->ShowOpponent(Other().infor);
    return layers;
}

GameScene& PlayAWhile() {
    // The controller and its view each have coroutines of their own. Both are stopped before
    // anything is staged, so that the match doesn't go on and replace the values set below.
    OnlineGameController::Instance()->StopCoroutines();
    OnlineGameController::Instance()->View().StopCoroutines();
    GameScene& display = *GameScene::Instance();
    OnlinePlayerProperties& other = Other();
    // The opponent's score is held in two fields, which are set together so that they agree.
    other.PlayerScore = other.infor.score = 121'900;
    display.AddScore(124'300);
    display.SetLife(2);
    display.ShowOpponent();
    return display;
}

const Node* OpenBattle() {
    GameScene& display = PlayAWhile();
    display.ShowMessage(Translate("WAITING OTHER PLAYER"));
    display.ShowOtherReconnect(true);
    return display.GetNode();
}

const Node* OpenLifeBonus() {
    GameScene& display = PlayAWhile();
    display.ShowMessage({});
    // The bonus for two lives, to match the SetLife(2) in PlayAWhile.
    display.ShowLifeBonus(2 * OnlineGameData::Score_Online_LiveScore);
    return display.GetNode();
}

const Node* OpenRestarted() {
    PlayAWhile();
    OnlineGameController::Instance()->View().CallOff("tit_info", "txt_duel_restarted");
    // CallOff hands back no box here, so the one it opens is looked up in the scene.
    return Scene::Find<ConfirmBox>()->GetNode();
}

// Starting from a score of 0, PlayAWhile puts the player at 124,300 against 121,900, a lead of
// 2,400. A scoreChange of 0 keeps that lead, while -9000 leaves 115,300, which is 6,600 behind.
template <int scoreChange, bool isAlive, Offer offer>
const Node* OpenResult() {
    GameScene& display = PlayAWhile();
    display.AddScore(scoreChange);
    // Set before ShowResult, so that the display agrees with the isAlive passed to it.
    if (!isAlive) display.SetLife(0);
    OnlineGameController::Instance()->View().ShowResult(isAlive);
    // Comes after ShowResult, so that the offer asked for is the last one applied to the popup.
    display.Result().ShowOffer(offer);
    return display.Result().GetNode();
}

// The previews that use GameScene name this scene; those of the tab leave `.scene` out.
constexpr const char* match = OnlineGameData::matchScene;

}   // namespace

// All of these but duel_info stage the players first. duel_won and duel_waiting have the same
// scores and differ in the offer alone, and duel_ship_down ends with no lives in spite of the
// lead.
SCREEN_PREVIEW(.name = "duel_tab", .prepare = PreparePlayers, .open = OpenTab)
SCREEN_PREVIEW(.name = "duel_info", .open = OpenInfo, .settleTime = 0.6f)
SCREEN_PREVIEW(.name = "duel_searching", .prepare = PreparePlayers, .open = OpenSearch<false>)
SCREEN_PREVIEW(.name = "duel_found", .prepare = PreparePlayers, .open = OpenSearch<true>, .settleTime = 1.1f)
SCREEN_PREVIEW(.name = "duel_battle", .scene = match, .prepare = PreparePlayers, .open = OpenBattle)
SCREEN_PREVIEW(.name = "duel_bonus", .scene = match, .prepare = PreparePlayers, .open = OpenLifeBonus)
SCREEN_PREVIEW(.name = "duel_restarted", .scene = match, .prepare = PreparePlayers, .open = OpenRestarted)
SCREEN_PREVIEW(.name = "duel_won", .scene = match, .prepare = PreparePlayers,
               .open = OpenResult<0, true, Offer::Rematch>)
SCREEN_PREVIEW(.name = "duel_lost", .scene = match, .prepare = PreparePlayers,
               .open = OpenResult<-9000, true, Offer::Accept>)
SCREEN_PREVIEW(.name = "duel_waiting", .scene = match, .prepare = PreparePlayers,
               .open = OpenResult<0, true, Offer::Waiting>)
SCREEN_PREVIEW(.name = "duel_ship_down", .scene = match, .prepare = PreparePlayers,
               .open = OpenResult<0, false, Offer::NewOpponent>)
