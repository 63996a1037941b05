#pragma once

#include "game/pvp/battle/game_scene.h"
#include "game/services/online/room_view.h"

// The course of a match on this device, from the wait for the start call to the result, and the receiver of the match's
// remote calls. The devices share neither a clock nor a verdict: each counts from the moment the start call arrives, and
// decides from the final scores that both publish. A call that comes out of turn is ignored.
class OnlineGameDataView : public RoomView {
public:
    enum class Phase { Waiting, CountDown, Playing, Ending, Over, Aborted };
    Phase GetPhase() const { return phase; }
    bool IsUnderWay() const { return phase > Phase::Waiting && phase < Phase::Over; }
    static bool IsOpponentOut();   // has lost the last life, or left

    // For the master, or against a simulated opponent: starts both sides from this player's start wave.
    void SendStartGame();
    // Ends the match without a winner: refunds the fee, says why and returns to the duel tab.
    void CallOff(const char* titleKey, const char* textKey);
    void AbortStart(const char* titleKey, const char* textKey);   // the same, unless the match has started
    // For a player who was away when the other side ended the match. The final scores decide.
    void EndAtOnce();
    // Ends the match at once. `win` false is a loss; otherwise the scores decide.
    void ShowResult(bool win);

    void OnCreate() override;
    void Update() override;
    void OnPause(bool paused) override;

private:
    Id ViewId() const override { return Id::Match; }

    // The remote calls.
    void StartGame(double startTime, double endTime, int zoneIndex, const std::vector<int>& levelsIndex);
    void EndGame();
    void SendPing();
    void UpdateOtherLife(int life);
    void UpdateOtherScore(int score);
    void OtherPause();
    void OtherDisconectedTimeOut();
    void RequestReplay();
    void ReplyReplay();
    void QuitGame();

    Coroutine DoStartGame();
    Coroutine DoEndGame(bool isTimeOut);
    void PublishFinalScore();
    void CompareScores();

    Phase phase = Phase::Waiting;
    float _startGameTimeOut = 30;   // s

    GameScene* display = nullptr;
    PROPERTIES(RoomView, display)
};
