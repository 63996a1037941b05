#include "game/pvp/match/online_game_controller.h"

#include "game/pvp/battle/game_scene.h"
#include "game/pvp/battle/popup_pvp_result.h"
#include "game/pvp/battle/pvp_controller.h"
#include "game/pvp/duel_message.h"
#include "game/pvp/duel_shorthands.h"
#include "game/pvp/match/online_game_data_view.h"
#include "game/pvp/online_game_data.h"
#include "game/pvp/simulated_opponent.h"
#include "game/ui/fader_scene.h"
#include "platform/scene/monotonic_clock.h"

COMPONENT(OnlineGameController)

using namespace duel;
using Phase = OnlineGameDataView::Phase;
using Status = PlayerOnlineStatus;
using Target = RoomView::Target;

namespace {

// Times in seconds.
constexpr float scoreInterval = 1;
constexpr float TIMEOUT_SEND = 5;        // between pings, and between the checks for them
constexpr float firstCheckDelay = 3;     // keeps the checks out of step with the pings
constexpr float timeToDisconnect = 10;   // from a failed check
constexpr float rejoinWait = 5;          // for an opponent who has left the room
constexpr float retryInterval = 3;
constexpr int ReytryTime = 5;          // tries to reconnect
constexpr float dialInterval = 0.2f;   // within a try
constexpr int maxRematches = 6;
constexpr int maxRepeatedStarts = 20;   // or an opponent who comes back without end would use up this player's calls

// Lives only fall, and a player who has finished or left can do nothing but leave.
bool TakesBack(const OnlinePlayerProperties& before, const OnlinePlayerProperties& after) {
    if (after.status == Status::Disconnect) return false;
    return after.infor.life > before.infor.life || before.HasFinished() || before.status == Status::Disconnect;
}

}   // namespace

// Starting

void OnlineGameController::OnCreate() {
    SceneSingleton::OnCreate();
    OnlineGameData& match = Match();
    match.IsUpdateValueAfterMatch = match.IGameStarted = match.PvP_ReplayRequest = false;
    match.ResetScores();
    match.serverStartTime = Client().ServerStartTime();
}

void OnlineGameController::Start() {
    Client().SetRoomAccess({.isVisible = false, .isOpen = false});   // the opponent may have left that out
    if (Client().IsMaster()) Client().SetRoomProperty(OnlineGameData::sceneKey, OnlineGameData::matchScene);
    Match().SetPlayerStatus(Status::ReadyToStartLevel);
    display->ShowPlayers();
    display->ShowMessage(Translate("Waiting for other player"));
    if (Match().isAI) {
        _view->SendStartGame();
        StartCoroutine(SimulateOpponent());
    } else if (!Client().HasOpponent()) {
        _view->AbortStart("Info", "Other player is disconnected");
    }
}

void OnlineGameController::OnPlayStarted() {
    if (Match().isAI) return;
    OnPing();
    StartCoroutine(PublishScore());
    StartCoroutine(SendPings());
    StartCoroutine(CheckPlayerPing());
}

// Playing

// The last tick comes after the clock has run out, and answers the player's final score.
Coroutine OnlineGameController::SimulateOpponent() {
    SimulatedOpponent opponent(Other(), Match().ratioFake, Random::gameplay.Fork());
    const double start = MonotonicClock::Now();
    for (;; co_await Seconds(scoreInterval)) {
        const auto seconds = static_cast<float>(std::min(MonotonicClock::Now(), Match().EndTime) - start);
        opponent.Tick(seconds, display->Score(), !PvPController::Instance()->Enemies().empty());
        display->ShowOpponent();
        if (Other().infor.life < 1) _view->ShowResult(true);
        if (_view->GetPhase() > Phase::Playing) co_return;
    }
}

void OnlineGameController::HandleScoreMessage(int score) { Me().infor.score = score; }

// A change after a quiet second goes out at once, later ones once a second.
Coroutine OnlineGameController::PublishScore() {
    for (;; co_await Seconds(scoreInterval)) {
        co_await Until{[] { return Me().PlayerScore != Me().infor.score; }};
        Me().PlayerScore = Me().infor.score;
        Match().SetPlayerProperties(Me());
    }
}

void OnlineGameController::ChangeCurrentPlayerLife(int life) {
    Me().PlayerLive = Me().infor.life = life;
    _view->Send(Target::Others, "UpdateOtherLife", life);
    Match().SetPlayerProperties(Me());
}

void OnlineGameController::Surrender() {
    if (_view->GetPhase() != Phase::CountDown && _view->GetPhase() != Phase::Playing) return;
    display->SetLife(0);
    _view->ShowResult(false);
}

void OnlineGameController::OnPlayerPropertiesChanged(int actor, const Json& changes) {
    if (_view->GetPhase() >= Phase::Over || isOpponentLost) return CheckHandshakes();
    const OnlinePlayerProperties before = Other();
    Match().UpdatePlayerPropertiesOnChange(actor, changes);
    if (_view->IsUnderWay()) {   // until then, pushes from before a rematch can arrive
        if (TakesBack(before, Other())) Other() = before;
        display->ShowOpponent();
    }
    CheckHandshakes();
}

void OnlineGameController::CheckHandshakes() {
    // A previous master may have begun alone, if the line broke just then.
    const bool isOpponentReady = Other().status == Status::ReadyToStartLevel || Other().status == Status::PlayGame;
    if (_view->GetPhase() == Phase::Waiting && Client().IsMaster() && isOpponentReady) _view->SendStartGame();
    bool isOpponentDone = Other().HasFinished() || Other().status == Status::Disconnect;
    if (_view->GetPhase() == Phase::Ending && Me().status == Status::WaitForEnd && isOpponentDone)
        _view->Send(Target::All, "EndGame");
}

// The opponent's connection

Coroutine OnlineGameController::SendPings() {
    for (;;) {
        co_await Seconds(TIMEOUT_SEND);
        _view->Send(Target::Others, "SendPing");
    }
}

// Silence is only the opponent's fault while this device can hear.
Coroutine OnlineGameController::CheckPlayerPing() {
    auto isSilent = [this] {
        return Time::Now() - otherLastSendPing > TIMEOUT_SEND && Other().status != Status::PauseGame &&
               Client().IsInRoom() && _view->GetPhase() == Phase::Playing;
    };
    co_await Seconds(firstCheckDelay);
    while (!isOpponentLost) {
        co_await Seconds(TIMEOUT_SEND);
        const double deadline = Time::Now() + timeToDisconnect;
        co_await Until{[&] { return !isSilent() || Time::Now() > deadline; }};
        if (isSilent()) DeclareOpponentLost();
    }
}

void OnlineGameController::OnPlayerLeft() {
    ShowRematchButton();
    bool hasFinalScore = _view->GetPhase() != Phase::Waiting && Other().HasFinished();
    otherDisconnect.Stop();
    if (!hasFinalScore && _view->GetPhase() < Phase::Over) otherDisconnect = StartCoroutine(OtherDisconnect());
}

void OnlineGameController::OnPlayerEntered() {
    otherDisconnect.Stop();
    OnPing();
    display->ShowOtherReconnect(false);
    ShowRematchButton();
    const bool hasMissedStart = _view->IsUnderWay() && Other().status == Status::ReadyToStartLevel;
    if (hasMissedStart && repeatedStarts++ < maxRepeatedStarts) _view->SendStartGame();
}

Coroutine OnlineGameController::OtherDisconnect() {
    display->ShowOtherReconnect(true);
    co_await Seconds(rejoinWait);
    display->ShowOtherReconnect(false);
    DeclareOpponentLost();
}

// An opponent who rejoins later finds the verdict in their own properties.
void OnlineGameController::DeclareOpponentLost() {
    isOpponentLost = true;
    Other().status = Status::Disconnect;
    display->ShowOpponent();
    if (!Client().HasOpponent()) Match().SetPlayerProperties(Other());
}

// This device's connection

void OnlineGameController::OnDisconnected(DisconnectCause cause) {
    otherDisconnect.Stop();
    display->ShowReconnect(retry.IsRunning());
    ShowRematchButton();
    const bool isDecided = Me().HasFinished() || isOpponentLost || Other().infor.life < 1;
    if (_view->GetPhase() >= Phase::Over || isDecided) return;
    if (cause == DisconnectCause::InBackground) RealDisconect();
    else if (!retry.IsRunning()) retry = StartCoroutine(RetryConnect());
}

// The opponent waits for rejoinWait only, so each try dials until it gets through.
Coroutine OnlineGameController::RetryConnect() {
    display->ShowReconnect(true);
    const double deadline = Time::Now() + ReytryTime * retryInterval;
    for (; Time::Now() < deadline; co_await Seconds(dialInterval)) Client().ReconnectAndRejoin();
    RealDisconect();
}

void OnlineGameController::OnJoinedRoom() {
    retry.Stop();
    display->ShowReconnect(false);
    RoomClient& client = Client();
    const Json& myStatus = client.PlayerProperties(client.LocalActor())[OnlinePlayerProperties::statusKey];
    if (myStatus == WriteValue(Status::Disconnect)) return RealDisconect();
    const bool hasEnded = client.RoomProperties()[OnlineGameData::ROOM_STATE] == WriteValue(MatchState::Ended);
    if (hasEnded && _view->IsUnderWay()) {
        // The opponent's final score has come with the room.
        OnPlayerPropertiesChanged(client.OpponentActor(), client.PlayerProperties(client.OpponentActor()));
        return _view->EndAtOnce();
    }
    OnPing();
    Me().PlayerScore = Me().infor.score;
    Match().SetPlayerProperties(Me());
    if (!client.HasOpponent()) OnPlayerLeft();
}

// The slot has expired, or else the server was restarted, which is neither player's fault.
void OnlineGameController::OnJoinFailed(protocol::ErrorCode) {
    if (Client().ServerStartTime() == Match().serverStartTime) return RealDisconect();
    retry.Stop();
    display->ShowReconnect(false);
    _view->CallOff("tit_info", "txt_duel_restarted");
}

void OnlineGameController::RealDisconect() {
    retry.Stop();
    display->ShowReconnect(false);
    if (!_view->IsUnderWay()) return _view->AbortStart("lb_connection_failed", "lb_check_internet");
    Match().SetPlayerStatus(Status::Disconnect);
    Client().Disconnect();
    _view->ShowResult(true);
    ShowMatchInterrupted("lb_connection_failed", "lb_check_internet");
}

// After the result

void OnlineGameController::OnResultShown() {
    StopCoroutines();
    display->ShowReconnect(false);
    ShowRematchButton();
}

void OnlineGameController::ShowRematchButton() {
    using Offer = PopupPvPReSult::Offer;
    display->Result().ShowOffer(!Client().HasOpponent() || isOpponentLost || rematch.isDeclined ? Offer::NewOpponent
                                : rematch.isReceived                                            ? Offer::Accept
                                : rematch.isRequested                                           ? Offer::Waiting
                                                                                                : Offer::Rematch);
}

void OnlineGameController::RematchButtonEvent() {
    const PvPEntryButtonInfo& entry = Match().stake.Entry();
    if (Match().Remath_Count >= maxRematches) {
        ShowDuelMessage("tit_warning", "lb_rematch_limited");
        return OnClickQuitGame();
    }
    if (!entry.CanAfford()) {
        ShowDuelMessage("tit_warning", entry.NotEnoughKey());
        return OnClickQuitGame();
    }
    if (rematch.isReceived) return _view->Send(Target::All, "ReplyReplay");
    rematch.isRequested = true;
    _view->Send(Target::Others, "RequestReplay");
    ShowRematchButton();
}

// Two requests that cross are an agreement.
void OnlineGameController::OnRematchRequested() {
    rematch.isReceived = true;
    if (rematch.isRequested && !rematch.isDeclined) _view->Send(Target::All, "ReplyReplay");
    else ShowRematchButton();
}

// Both sides load the scene themselves, and pay again.
void OnlineGameController::OnRematchAccepted(bool byThisPlayer) {
    OnlineGameData& match = Match();
    const bool isAgreed = (byThisPlayer || rematch.isRequested) && !rematch.isDeclined && Client().HasOpponent();
    if (!isAgreed || match.PvP_ReplayRequest) return;
    if (!match.stake.ChargeFee(match.stake.Entry())) return OnClickQuitGame();
    match.PvP_ReplayRequest = true;
    ++match.Remath_Count;
    if (Client().IsMaster()) OnlineGameData::SetRoomState(MatchState::Created);
    match.ResetScores();
    Other().status = Status::ReadyToPlay;
    match.SetPlayerStatus(Status::ReadyToPlay);
    FaderScene::Instance().GotoScreenNow(SCREEN_NAME::Mutiplayer);
}

void OnlineGameController::OnClickQuitGame() { _view->Send(Target::All, "QuitGame"); }

void OnlineGameController::OnRematchDeclined() {
    rematch.isDeclined = true;
    ShowRematchButton();
}

void OnlineGameController::QuicklyMatch() {
    Client().Disconnect();
    Match().quick_rematch = Match().isClickFromPvP = true;
    FaderScene::Instance().GotoScreen(SCREEN_NAME::ROOMPvP);
}

// Leaving a match that has started loses it; before that, the fee is refunded.
void OnlineGameController::Leave() {
    OnlineGameData& match = Match();
    if (match.PvP_ReplayRequest) return;
    if (_view->GetPhase() < Phase::Over) match.SetPlayerStatus(Status::Disconnect);
    if (_view->IsUnderWay()) match.MyPlayerUpdateValuesAfterMatch(false);
    match.stake.RefundFee();
    Client().Disconnect();
}
