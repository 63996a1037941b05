#pragma once

#include "game/pvp/match/online_game_data_view.h"

// Keeps the two sides of a match in touch: publishes this player's score and lives, notices an opponent who has gone,
// reconnects, and arranges a rematch. Against a simulated opponent it runs that instead.
class OnlineGameController : public SceneSingleton<OnlineGameController, RoomListener> {
public:
    void HandleScoreMessage(int score);
    void ChangeCurrentPlayerLife(int life);
    // Loses the match at once.
    void Surrender();
    // Gives the connection up, which loses a match that has started.
    void RealDisconect();

    // The result's buttons.
    void RematchButtonEvent();
    void QuicklyMatch();
    void OnClickQuitGame();

    // From the view.
    void OnPlayStarted();
    void OnPing() { otherLastSendPing = Time::Now(); }
    void OnResultShown();
    void OnRematchRequested();
    void OnRematchAccepted(bool byThisPlayer);
    void OnRematchDeclined();

    OnlineGameDataView& View() const { return *_view; }

    void OnCreate() override;
    void Start() override;
    int StartOrder() const override { return 200; }   // after the battle, which loads the ship table
    void OnQuit() override { Leave(); }
    void OnDestroy() override { Leave(); }

private:
    Coroutine SimulateOpponent();
    Coroutine PublishScore();
    Coroutine SendPings();
    Coroutine CheckPlayerPing();
    void OnPlayerPropertiesChanged(int actor, const Json& changes) override;
    void CheckHandshakes();

    void OnPlayerLeft() override;
    void OnPlayerEntered() override;
    Coroutine OtherDisconnect();
    void DeclareOpponentLost();

    void OnDisconnected(DisconnectCause cause) override;
    Coroutine RetryConnect();
    void OnJoinedRoom() override;
    void OnJoinFailed(protocol::ErrorCode code) override;

    void ShowRematchButton();
    void Leave();

    double otherLastSendPing = 0;   // game time
    bool isOpponentLost = false;    // final, even if the opponent comes back
    int repeatedStarts = 0;         // for an opponent who has missed the call
    CoroutineHandle otherDisconnect, retry;
    struct Rematch {
        bool isRequested = false, isReceived = false, isDeclined = false;
    } rematch;

    OnlineGameDataView* _view = nullptr;
    GameScene* display = nullptr;
    PROPERTIES(SceneSingleton, _view, display)
};
