#include "game/pvp/match/online_game_data_view.h"

#include "game/core/ulvo.h"
#include "game/data/static.h"
#include "game/pvp/battle/game_scene.h"
#include "game/pvp/battle/pvp_controller.h"
#include "game/pvp/duel_message.h"
#include "game/pvp/duel_shorthands.h"
#include "game/pvp/match/online_game_controller.h"
#include "game/pvp/online_game_data.h"
#include "game/ui/fader_scene.h"
#include "platform/scene/monotonic_clock.h"

COMPONENT(OnlineGameDataView)

using namespace duel;
using Status = PlayerOnlineStatus;

namespace {

constexpr double matchEnd = OnlineGameData::startCountDown + OnlineGameData::Online_LevelTimeOut;   // s after the call

// The end sequence, in seconds.
constexpr float connectionWait = 10, bonusTime = 4, waitingTextTime = 2, finalScoreWait = 3;

int LifeBonus(int life) { return life * OnlineGameData::Score_Online_LiveScore; }

OnlineGameController& Controller() { return *OnlineGameController::Instance(); }

}   // namespace

void OnlineGameDataView::OnCreate() {
    using View = OnlineGameDataView;
    Bind("StartGame", &View::StartGame);
    Bind("EndGame", &View::EndGame);
    Bind("SendPing", &View::SendPing);
    Bind("UpdateOtherLife", &View::UpdateOtherLife);
    Bind("UpdateOtherScore", &View::UpdateOtherScore);
    Bind("OtherPause", &View::OtherPause);
    Bind("OtherDisconectedTimeOut", &View::OtherDisconectedTimeOut);
    Bind("RequestReplay", &View::RequestReplay);
    Bind("ReplyReplay", &View::ReplyReplay);
    Bind("QuitGame", &View::QuitGame);
}

// Before the start

void OnlineGameDataView::Update() {
    if (phase != Phase::Waiting) return;
    if (Ulvo::ManualCoutdown(_startGameTimeOut) == 1 || Other().status == Status::Disconnect)
        AbortStart("tit_info", "Other player is disconnected");
}

void OnlineGameDataView::OtherDisconectedTimeOut() { AbortStart("tit_info", "Other player is disconnected"); }

void OnlineGameDataView::AbortStart(const char* titleKey, const char* textKey) {
    if (phase != Phase::Waiting) return;
    // Out of the room, this line has failed.
    Match().opponentNeverBegan |= Client().IsInRoom() && !Match().isInvitation;
    CallOff(titleKey, textKey);
}

void OnlineGameDataView::CallOff(const char* titleKey, const char* textKey) {
    if (phase >= Phase::Over) return;
    if (IsUnderWay()) Match().stake.ReturnKeptFee();
    else Match().stake.RefundFee();
    phase = Phase::Aborted;
    StopCoroutines();
    Send(Target::OthersBuffered, "OtherDisconectedTimeOut");
    Client().Disconnect();
    display->Freeze();
    ShowMatchInterrupted(titleKey, textKey, [] {
        Match().isClickFromPvP = true;
        FaderScene::Instance().GotoScreen(SCREEN_NAME::HOME);
    });
}

void OnlineGameDataView::SendStartGame() {
    std::vector<int> levelsIndex{0, 1, 2, 3};
    Static::Shuffle(levelsIndex);
    Send(Target::All, "StartGame", OnlineGameData::startCountDown, matchEnd, PvPController::Instance()->OwnStartWave(),
         levelsIndex);
}

void OnlineGameDataView::StartGame(double startTime, double endTime, int zoneIndex, const std::vector<int>&) {
    OnlineGameData& match = Match();
    bool isAllowed = phase == Phase::Waiting && (match.isAI || IsSentByMaster());
    bool isValid = startTime == OnlineGameData::startCountDown && endTime == matchEnd && zoneIndex >= 1 &&
                   zoneIndex <= PvPController::MaxStartWave();
    if (!isAllowed || !isValid) return;
    phase = Phase::CountDown;
    if (Client().IsMaster()) OnlineGameData::SetRoomState(MatchState::Started);
    match.StartTime = MonotonicClock::Now() + startTime;
    match.EndTime = MonotonicClock::Now() + endTime;
    match.wave = zoneIndex;
    match.stake.KeepFee();
    match.SetPlayerStatus(Status::PlayGame);
    StartCoroutine(DoStartGame());
}

// The match

Coroutine OnlineGameDataView::DoStartGame() {
    OnlineGameData& match = Match();
    for (double left; (left = match.StartTime - MonotonicClock::Now()) > 0; co_await NextFrame())
        display->ShowCountDown(static_cast<int>(left - Time::frame / 2));
    display->ShowMessage({});
    phase = Phase::Playing;
    match.IGameStarted = true;
    Controller().OnPlayStarted();

    double left = 0;
    for (; (left = match.EndTime - MonotonicClock::Now()) > 0 && !IsOpponentOut(); co_await NextFrame())
        display->ShowClock(left);
    display->StopClock(left);
    co_await DoEndGame(left <= 0);
}

bool OnlineGameDataView::IsOpponentOut() {
    return Other().infor.life < 1 || Other().status == Status::EndGame || Other().status == Status::Disconnect;
}

void OnlineGameDataView::SendPing() { Controller().OnPing(); }

// Lives only fall, and scores only rise.
void OnlineGameDataView::UpdateOtherLife(int life) {
    if (!IsUnderWay() || life < 0 || life >= Other().infor.life) return;
    Other().PlayerLive = Other().infor.life = life;
    display->ShowOpponent();
}

void OnlineGameDataView::UpdateOtherScore(int score) {
    if (!IsUnderWay() || Other().HasFinished()) return;
    if (score <= Other().infor.score || score > OnlinePlayerInfor::maxScore) return;
    Other().PlayerScore = Other().infor.score = score;
    display->ShowOpponent();
}

// The match clock runs on in the background. Resuming publishes the status again, which ends the pause on the other
// side.
void OnlineGameDataView::OnPause(bool paused) {
    if (paused) Send(Target::OthersBuffered, "OtherPause");
    else Match().SetPlayerProperties(Me());
}

void OnlineGameDataView::OtherPause() {
    if (Other().status == Status::PlayGame) Other().status = Status::PauseGame;
}

// The end

Coroutine OnlineGameDataView::DoEndGame(bool isTimeOut) {
    phase = Phase::Ending;
    GameplayController::Online_EndLevelAndWaitForOther();
    RoomClient& client = Client();
    if (isTimeOut && !Match().isAI && !client.IsInRoom()) {
        display->ShowMessage(Translate("lb_scoreRetryFailed"));
        const double deadline = Time::Now() + connectionWait;
        co_await Until{[&client, deadline] { return client.IsInRoom() || Time::Now() > deadline; }};
        display->ShowMessage({});
        if (!client.IsInRoom()) co_return Controller().RealDisconect();
    }

    if (const int bonus = LifeBonus(display->life); bonus > 0) {
        display->ShowLifeBonus(bonus);
        co_await Seconds(bonusTime);
        display->HideLifeBonus();
        if (Other().status != Status::Disconnect && Other().status != Status::EndGame) {
            display->ShowMessage(Translate("WAITING OTHER PLAYER"));
            co_await Seconds(waitingTextTime);
        }
    }

    PublishFinalScore();
    co_await Seconds(finalScoreWait);
    CompareScores();
}

void OnlineGameDataView::PublishFinalScore() {
    Me().PlayerScore = Me().infor.score = display->Score() + LifeBonus(display->life);
    Match().SetPlayerStatus(Status::WaitForEnd);
}

// An opponent who is simulated, paused or out of reach has earned the bonus too.
void OnlineGameDataView::CompareScores() {
    if (!Other().HasFinished()) Other().infor.score += LifeBonus(Other().infor.life);
    ShowResult(true);
}

void OnlineGameDataView::EndAtOnce() {
    if (!IsUnderWay()) return;
    PublishFinalScore();
    CompareScores();
}

// Either side sends it once both have published their final scores. It can't cut a running match short.
void OnlineGameDataView::EndGame() {
    if (!Me().HasFinished()) return;
    OnlineGameData::SetRoomState(MatchState::Ended);
    ShowResult(true);
}

// The first verdict stands.
void OnlineGameDataView::ShowResult(bool win) {
    if (!IsUnderWay()) return;
    phase = Phase::Over;
    StopCoroutines();
    GameplayController::Online_EndLevelAndWaitForOther();
    display->ActiveWinPanel(win);
    Controller().OnResultShown();
}

void OnlineGameDataView::RequestReplay() {
    if (phase == Phase::Ending || phase == Phase::Over) Controller().OnRematchRequested();
}

void OnlineGameDataView::ReplyReplay() {
    if (phase == Phase::Over) Controller().OnRematchAccepted(IsSentByMe());
}

void OnlineGameDataView::QuitGame() {
    if (phase == Phase::Ending || phase == Phase::Over) Controller().OnRematchDeclined();
}
