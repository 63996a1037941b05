#pragma once

#include "game/pvp/duel_stake.h"
#include "game/pvp/lobby/lobby_screen.h"
#include "game/services/online/room_view.h"
#include "game/ui/confirm_box.h"

// Receives the lobby's remote calls.
class OnlineGameLobbyView : public RoomView {
public:
    void OnCreate() override { Bind("SendPlayerInfor", &OnlineGameLobbyView::SendPlayerInfor); }

private:
    Id ViewId() const override { return Id::Lobby; }
    void SendPlayerInfor(const OnlinePlayerInfor& infor);
    PROPERTIES(RoomView)
};

// Finds the opponent for a duel, as one state machine:
//
//     Idle -> Connecting -> Searching -> Waiting -> Met -> Starting -> the match
//
// A search tries the player's league, its neighbours and then any league. If it finds no room it creates one and waits
// there, leaving it once to search again. From the third step on, or from the first meeting, a computer pilot counts
// down to step in (Simulated), and only an opponent who is ready to play keeps it out. A lost connection leads to
// Reconnecting, and an opponent who leaves back to the search. Every other way out is GoBack, which refunds the fee.
// After an opponent who never began the match, the next search only waits for a computer pilot.
class OnlineGameLobbyController : public SceneSingleton<OnlineGameLobbyController, RoomListener> {
public:
    enum class State { Idle, Connecting, Searching, Waiting, Reconnecting, Met, Starting, Simulated };
    State GetState() const { return state; }
    // Also while one is about to begin, and until the message that says why it ended is closed. What opens by itself
    // has to wait, or it would cover the search or end it.
    static bool IsSearching();
    // The highest league whose computer pilots step in. Those above rarely lose a life, so nobody would reach the top;
    // tools/economy/duels.py has the figures.
    static constexpr RankingEnum maxFakeAILeague = RankingEnum::Bronze;

    // These three do nothing unless the lobby is idle.
    // Charges the entry's fee and searches, if the player can afford it.
    void ButtonEvent_ConnecRoom(const PvPEntryButtonInfo& entry);
    // A practice match in a private room, which the other player joins from the chat.
    void OnClickCreateRoomButton();
    void JoinRoom(const std::string& name);
    // Says so if there is no network.
    static bool CheckInternet();

    void ButtonSendToChat();
    // Ends the search, unless the opponent is already known.
    void Back();
    void SetOtherPlayerInfor(const OnlinePlayerInfor& infor);

    void OnDisable() override;
    void OnQuit() override { GoBack(); }

private:
    enum class PvPMode { SearchRoom, Create, Join };

    bool Begin(PvPMode mode, const PvPEntryButtonInfo& entry);
    void ResetMyOnlineStatus();
    void Enter(State next, std::optional<Coroutine> routine = {});
    void Connect(const char* statusKey);
    Coroutine TimeOutConnection();
    void OnConnectedToMaster() override;

    void SearchRoom(int step);
    void OnJoinFailed(protocol::ErrorCode code) override;
    void CreateNewRoom();
    void CreatePrivateRoom();
    void OnCreatedRoom() override;
    void OnJoinedRoom() override;
    Coroutine WaitForOpponent();
    void CountDownToFakeAI();
    Coroutine IFakeAI();
    Coroutine StartSimulatedMatch();

    void OnPlayerEntered() override;
    void MeetOpponent();
    Coroutine WaitForStart();
    static bool IsMasterInMatch();
    void OnPlayerPropertiesChanged(int actor, const Json& changes) override;
    Coroutine DoStartGame();
    void OnPlayerLeft() override;
    Coroutine SearchAgain();

    void OnDisconnected(DisconnectCause cause) override;
    Coroutine IEReconnect();
    void CloseConnectionMessage();
    void Fail(const char* titleKey, const char* textKey);
    void GoBack();
    void WithdrawInvite();
    bool HasOpponent() const { return state >= State::Met; }
    static bool IsOpponentReady();

    State state = State::Idle;
    CoroutineHandle stateRoutine, fakeAIRoutine;
    struct Search {
        PvPMode pvPMode = PvPMode::SearchRoom;
        bool isForComputerPilot = false;
        std::string roomName;   // of a private room, once it is known
        bool isInviteSent = false;
        int searchStep = 0;
        float timeWaited = 0;                 // s, in this player's own rooms
        std::optional<float> searchAgainAt;   // on that clock; empty once it has happened
        double metAt = 0;                     // when the latest opponent was met
    } search;
    Ref<ConfirmBox> connectionMessage;

    LobbyScreen* screen = nullptr;
    OnlineGameLobbyView* view = nullptr;
    METHODS(Back, OnClickCreateRoomButton, ButtonSendToChat)
    PROPERTIES(SceneSingleton, screen, view)
};
