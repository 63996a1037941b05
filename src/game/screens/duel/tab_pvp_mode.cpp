/*
 * Connects the parts of the duel tab with the navigation around it. Each frame it picks up duels
 * that were requested elsewhere, handing a room name to the lobby and a rematch to the entries,
 * and hides the navigator while an opponent is shown. The back key goes to the lobby first, as
 * long as that is busy.
 */
#include "game/screens/duel/tab_pvp_mode.h"

#include "game/data/static.h"
#include "game/pvp/duel_message.h"
#include "game/pvp/online_game_data.h"
#include "game/screens/duel/league/league_pages.h"
#include "game/screens/home/ui_navigator_controller.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/online/context.h"
#include "game/services/online/online_service.h"

COMPONENT(TabPvPMode)

using LobbyState = OnlineGameLobbyController::State;

void TabPvPMode::OnEnable() {
    AnalyticDataCollector::EnterMap();
    AnalyticsManager::EnterMap();
    // The notice and the challenge button exclude each other: a local service shows the first, an
    // online one the second.
    localNotice->SetActive(OnlineService::IsLocal());
    challengeButton->SetActive(!OnlineService::IsLocal());
    ownCard->Show(OnlinePlayerInfor::OfLocalPlayer(), true);
}

void TabPvPMode::Start() { UIPlayerInfor::Instance()->isAtLevelMap = false; }

// The header and the tabs make way for the two players.
void TabPvPMode::Update() {
    TakeRequestedDuel();
    UINavigatorController::Instance()->GetNode()->SetActive(!lobbyScreen->IsShowingOpponent());
}

// An invitation from the chat, or the last result's "New opponent".
void TabPvPMode::TakeRequestedDuel() {
    OnlineGameData& match = OnlineGameData::Instance();
    // The exchange empties the name as it is read, so the room is joined once and not again on the
    // next frame.
    if (!Context::RoomName().empty()) lobby->JoinRoom(std::exchange(Context::RoomName(), {}));
    // The flag is cleared even if the stake can't be afforded. The request then lapses silently,
    // without the shop offer that TakeEntry would make.
    if (std::exchange(match.quick_rematch, false) && match.stake.Entry().CanAfford())
        entries->TakeEntry(match.stake.Entry());
}

void TabPvPMode::OnDisable() {
    // The base class has its own work on leaving, which this override would otherwise cut off.
    TabScreen::OnDisable();
    AnalyticDataCollector::ExitMap();
    AnalyticsManager::ExitMap();
}

void TabPvPMode::OnClickLB() {
    Static::flags.canRequestLeaderBoardPvP = true;
    league->ShowBoard();
}

void TabPvPMode::OnClickReward() {
    UINavigatorController::Instance()->ShowHeaderReward();
    CreateInstanceRewardPvP::Instance().Init(*league->GetNode());
}

void TabPvPMode::OnClickShopPvP() {
    UINavigatorController::Instance()->ShowHeaderShopPvP();
    CreateInstanceShopPvP::Instance().Init(*league->GetNode());
}

void TabPvPMode::OnClickInfoPvP() {
    InfoBox::Setup()->Show(Translate("txt_duel_info") + "\n\n" + Translate("txt_duel_computer_pilots"),
                           Translate("tit_duel"));
}

void TabPvPMode::OnClickBack() { UINavigatorController::Instance()->SwitchTab(TAB_TYPE::TAB_PLAY); }

bool TabPvPMode::OnBack() {
    // With a lobby in any other state, the key steps back there and counts as handled, so the tab
    // stays open.
    if (lobby->GetState() == LobbyState::Idle) return TabScreen::OnBack();
    lobby->Back();
    return true;
}
