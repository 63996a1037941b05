/*
 * Declares the component that holds the parts of the duel screen and routes taps, frames and the
 * back key to them. It keeps no duel state of its own: that lives in the lobby and in the shared
 * request data.
 */
#pragma once

#include "game/pvp/lobby/online_game_lobby_controller.h"
#include "game/pvp/online_player_data_ui.h"
#include "game/screens/duel/league/pvp_ranking_panel.h"
#include "game/screens/duel/pvp_entry_button.h"
#include "game/screens/home/tab_screen.h"

// The duel tab: the player's league, the entries, and the lobby that an entry opens.
class TabPvPMode : public TabScreen<TabPvPMode> {
public:
    void OnClickLB();
    void OnClickReward();
    void OnClickShopPvP();
    void OnClickInfoPvP();
    void OnClickBack();
    // Dereferences the pointer unchecked, so the property must be set before this is called.
    PvPEntryButton& Entries() const { return *entries; }

    void OnEnable() override;
    void Start() override;
    void Update() override;
    void OnDisable() override;
    bool OnBack() override;

private:
    // Run from every Update; each request is consumed as it is read.
    void TakeRequestedDuel();

    OnlineGameLobbyController* lobby = nullptr;
    LobbyScreen* lobbyScreen = nullptr;
    PvPRankingPanel* league = nullptr;
    PvPEntryButton* entries = nullptr;
    OnlinePlayerDataUI* ownCard = nullptr;
    Node *localNotice = nullptr, *challengeButton = nullptr;
    METHODS(OnClickLB, OnClickReward, OnClickShopPvP, OnClickInfoPvP, OnClickBack)
    PROPERTIES(TabScreen, lobby, lobbyScreen, league, entries, ownCard, localNotice, challengeButton)
};
