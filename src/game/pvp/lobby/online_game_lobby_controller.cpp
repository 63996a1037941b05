#include "game/pvp/lobby/online_game_lobby_controller.h"

#include "game/core/app_settings.h"
#include "game/pvp/duel_message.h"
#include "game/pvp/duel_shorthands.h"
#include "game/pvp/online_game_data.h"
#include "game/pvp/simulated_opponent.h"
#include "game/pvp/upcalls.h"
#include "game/services/monetization/ads_manager.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/photon_setting.h"
#include "game/ui/fader_scene.h"
#include "platform/net/web.h"

COMPONENT(OnlineGameLobbyController)
COMPONENT(OnlineGameLobbyView)

using namespace duel;
using protocol::Comparison;
using protocol::ErrorCode;

namespace {

constexpr const char* lobbyName = "myLobby/2.12";   // with the version of the duel's rules
constexpr const char *roomCoinKey = "C0", *leagueKey = "C1", *creatorKey = "C2", *applicationKey = "C4";
constexpr int anyLeagueStep = 2;   // the steps before it search that many leagues up and down

// Times in seconds.
constexpr float connectTimeOut = 60, startTimeOut = 45;
constexpr int minSearchAgainTime = 10, maxSearchAgainTime = 14;
constexpr int minFakeAITime = 15, maxFakeAITime = 19;
constexpr float searchPause = 0.8f;   // after an opponent has left
constexpr float answerTime = 3;       // for an opponent who is met when that time is nearly up
constexpr float faceOffTime = 3;      // both cards show before the match loads
constexpr float reconnectInterval = 3;
constexpr int reconnectTries = 5;

float DrawSeconds(int from, int to) { return static_cast<float>(Random::gameplay.Int(from, to + 1)); }

}   // namespace

void OnlineGameLobbyView::SendPlayerInfor(const OnlinePlayerInfor& infor) {
    OnlineGameLobbyController::Instance()->SetOtherPlayerInfor(infor);
}

// Beginning

bool OnlineGameLobbyController::IsSearching() {
    // An ad may be the video that an entry costs.
    if (Match().quick_rematch || AdsManager::ShowingAds()) return true;
    return instance && (instance->state != State::Idle || BaseBox::CurrentBaseBox());
}

bool OnlineGameLobbyController::CheckInternet() {
    if (!Web::HasNetwork()) ShowDuelMessage("tit_error", "lb_check_internet");
    return Web::HasNetwork();
}

void OnlineGameLobbyController::ButtonEvent_ConnecRoom(const PvPEntryButtonInfo& entry) {
    if (state != State::Idle || !CheckInternet() || !Begin(PvPMode::SearchRoom, entry)) return;
    search.searchAgainAt = DrawSeconds(minSearchAgainTime, maxSearchAgainTime);
    Connect("lb_check_connecting");
}

void OnlineGameLobbyController::OnClickCreateRoomButton() {
    if (state != State::Idle || !CheckInternet() || !Begin(PvPMode::Create, {})) return;
    Connect("lb_creating_room");
}

void OnlineGameLobbyController::JoinRoom(const std::string& name) {
    if (state != State::Idle || !CheckInternet() || !Begin(PvPMode::Join, {})) return;
    search.roomName = name;
    Connect("lb_joining_room");
}

bool OnlineGameLobbyController::Begin(PvPMode mode, const PvPEntryButtonInfo& entry) {
    if (!Match().stake.ChargeFee(entry)) return false;
    search = {.pvPMode = mode};
    Match().isInvitation = mode != PvPMode::SearchRoom;
    // Or one player who never plays could keep another from all duels, as the same two may meet again and again.
    if (mode == PvPMode::SearchRoom) search.isForComputerPilot = std::exchange(Match().opponentNeverBegan, false);
    ResetMyOnlineStatus();
    return true;
}

void OnlineGameLobbyController::ResetMyOnlineStatus() {
    OnlineGameData& match = Match();
    const OnlinePlayerInfor infor = OnlinePlayerInfor::OfLocalPlayer();
    match.MyPlayerProperties = {.infor = infor,
                                .countryCode = infor.countryCode,
                                .IdPlayfab = MyPlayFabManager::AccountId(),
                                .PlayerLive = infor.life,
                                .PlayerShip = infor.shipID[0]};
    match.OtherPlayerProperties = {};
    match.MyPvPLeague = infor.onlineRank;
    match.isAI = false;
    screen->ShowSearch(infor, search.pvPMode == PvPMode::Create);
}

// What a state waits for ends with it.
void OnlineGameLobbyController::Enter(State next, std::optional<Coroutine> routine) {
    state = next;
    stateRoutine.Stop();
    if (routine) stateRoutine = StartCoroutine(std::move(*routine));
}

void OnlineGameLobbyController::Connect(const char* statusKey) {
    screen->ShowStatus(statusKey);
    Enter(State::Connecting, TimeOutConnection());
    if (Client().IsInRoom()) Client().LeaveRoom();
    else if (Client().IsConnected()) OnConnectedToMaster();
    else Client().Connect();
}

Coroutine OnlineGameLobbyController::TimeOutConnection() {
    co_await Seconds(connectTimeOut);
    Fail("No internet connection", "No internet connection");
}

void OnlineGameLobbyController::OnConnectedToMaster() {
    if (state != State::Connecting && state != State::Reconnecting) return;
    CloseConnectionMessage();
    Enter(State::Searching);
    if (search.pvPMode == PvPMode::SearchRoom) SearchRoom(0);
    else if (search.roomName.empty()) CreatePrivateRoom();
    else Client().JoinRoom(search.roomName);   // the creator gets the slot back
}

// Searching

void OnlineGameLobbyController::SearchRoom(int step) {
    search.searchStep = step;
    if (search.isForComputerPilot) {
        CountDownToFakeAI();
        return CreateNewRoom();
    }
    std::vector<protocol::RoomCondition> filter{
        {creatorKey, Comparison::NotEqual, Me().IdPlayfab},
        {applicationKey, Comparison::Equal, AppSettings::Instance().identifier}};
    if (step < anyLeagueStep) {
        const int league = static_cast<int>(Match().MyPvPLeague);
        filter.push_back({leagueKey, Comparison::AtMost, league + step});
        filter.push_back({leagueKey, Comparison::AtLeast, std::max(league - step, 0)});
    } else {
        CountDownToFakeAI();
    }
    Client().JoinRandomRoom({lobbyName, std::move(filter)});
}

void OnlineGameLobbyController::OnJoinFailed(ErrorCode code) {
    if (state != State::Searching) return;
    if (search.pvPMode == PvPMode::SearchRoom) {
        return search.searchStep < anyLeagueStep ? SearchRoom(search.searchStep + 1) : CreateNewRoom();
    }
    if (search.pvPMode == PvPMode::Create) return CreatePrivateRoom();   // the host was away for too long
    switch (code) {
        case ErrorCode::RoomFull: return Fail("Title", "lb_room_full");
        case ErrorCode::RoomClosed: return Fail("Title", "lb_another_joined");
        case ErrorCode::RoomGone: return Fail("Title", "Rematch_OtherQuit");
        default: return Fail("Joim Room Fail", "lb_room_full");
    }
}

void OnlineGameLobbyController::CreateNewRoom() {
    protocol::CreateRoom options{.lobby = lobbyName, .isVisible = !search.isForComputerPilot};
    options.properties.Set(roomCoinKey, Match().stake.Entry().cost);
    options.properties.Set(leagueKey, WriteValue(Match().MyPvPLeague));
    options.properties.Set(creatorKey, Me().IdPlayfab);
    options.properties.Set(applicationKey, AppSettings::Instance().identifier);
    Client().CreateRoom(options);
}

void OnlineGameLobbyController::CreatePrivateRoom() {
    WithdrawInvite();   // to the previous one
    Client().CreateRoom({.lobby = lobbyName, .isVisible = false});
}

void OnlineGameLobbyController::OnCreatedRoom() { OnlineGameData::SetRoomState(MatchState::Created); }

void OnlineGameLobbyController::OnJoinedRoom() {
    if (state != State::Searching) return;
    Match().SetPlayerStatus(PlayerOnlineStatus::ReadyToPlay);
    if (Client().HasOpponent()) return MeetOpponent();
    if (search.pvPMode == PvPMode::Join) return Fail("Title", "Rematch_OtherQuit");
    screen->ShowStatus("Wait for player");
    if (search.pvPMode == PvPMode::SearchRoom) return Enter(State::Waiting, WaitForOpponent());
    search.roomName = Client().RoomName();
    screen->SetShareEnabled(!search.isInviteSent);
    Enter(State::Waiting);
}

// Two players who create their rooms at the same moment find each other when the first one searches again.
Coroutine OnlineGameLobbyController::WaitForOpponent() {
    for (; search.timeWaited <= PhotonSetting::Online_TimeOut; search.timeWaited += Time::Delta()) {
        screen->ShowEstimatedTime(PhotonSetting::Online_EstimateTime - search.timeWaited);
        co_await NextFrame();
        if (!search.searchAgainAt || search.timeWaited <= *search.searchAgainAt) continue;
        search.searchAgainAt.reset();
        Client().SetRoomAccess({.isVisible = false});
        Connect("Wait for player");
        co_return;
    }
    Fail("Title", "notfoundOtherPlayer");
}

void OnlineGameLobbyController::ButtonSendToChat() {
    auto send = [self = Ref(this)] {
        if (!self || self->state != State::Waiting) return;
        self->search.isInviteSent = upcall::sendDuelInvite(self->search.roomName);
        self->screen->SetShareEnabled(!self->search.isInviteSent);
    };
    ConfirmBox::Setup()->AddMessageYesNo(Translate("Title"), Translate("lb_send_challenge_messgage"), send);
}

void OnlineGameLobbyController::WithdrawInvite() {
    if (std::exchange(search.isInviteSent, false)) upcall::expireDuelInvite(search.roomName);
}

// The simulated opponent

void OnlineGameLobbyController::CountDownToFakeAI() {
    if (!fakeAIRoutine.IsRunning()) fakeAIRoutine = StartCoroutine(IFakeAI());
}

// It runs on after a meeting, or else an opponent who never answers would block the search.
Coroutine OnlineGameLobbyController::IFakeAI() {
    co_await Seconds(DrawSeconds(minFakeAITime, maxFakeAITime));
    // Fixed now, or else a crowd of silent opponents could put it off for ever.
    const double answerUntil = search.metAt + answerTime;
    co_await Until{[answerUntil] { return !IsOpponentReady() && Time::Now() >= answerUntil; }};
    Enter(State::Simulated, StartSimulatedMatch());
}

Coroutine OnlineGameLobbyController::StartSimulatedMatch() {
    Client().SetRoomAccess({.isVisible = false, .isOpen = false});
    Client().Disconnect();
    SimulatedOpponent::Choose(Match(), std::min(Match().MyPvPLeague, maxFakeAILeague), Random::gameplay);
    screen->ShowOpponent(Other().infor);
    co_await Seconds(faceOffTime);
    FaderScene::Instance().GotoScreenNow(SCREEN_NAME::Mutiplayer);
}

// A human opponent

void OnlineGameLobbyController::OnPlayerEntered() {
    if (state == State::Waiting) MeetOpponent();
}

void OnlineGameLobbyController::MeetOpponent() {
    if (search.pvPMode == PvPMode::SearchRoom) CountDownToFakeAI();
    WithdrawInvite();
    if (search.pvPMode == PvPMode::Create) search.roomName.clear();   // once closed, that room admits nobody else
    screen->HideBackButton();
    search.metAt = Time::Now();
    Enter(State::Met, WaitForStart());
    view->Send(RoomView::Target::Others, "SendPlayerInfor", Me().infor);
}

// A guest follows the master into the match, but only once both cards have shown: a master who opens it earlier may
// leave again at once, and the search must then go on.
Coroutine OnlineGameLobbyController::WaitForStart() {
    co_await Seconds(faceOffTime);
    const double deadline = search.metAt + startTimeOut;
    co_await Until{[deadline] { return IsMasterInMatch() || Time::Now() > deadline; }};
    if (!IsMasterInMatch()) {
        Match().opponentNeverBegan |= !Match().isInvitation;
        co_return Fail("Title", "Other player is disconnected");
    }
    FaderScene::Instance().GotoScreenNow(SCREEN_NAME::Mutiplayer);
}

bool OnlineGameLobbyController::IsMasterInMatch() {
    const std::string& scene = Client().RoomProperties()[OnlineGameData::sceneKey].AsString();
    return IsOpponentReady() && scene == OnlineGameData::matchScene;
}

void OnlineGameLobbyController::SetOtherPlayerInfor(const OnlinePlayerInfor& infor) {
    if (state != State::Met && state != State::Starting) return;
    Other().infor = infor;
    screen->ShowOpponent(infor);
}

void OnlineGameLobbyController::OnPlayerPropertiesChanged(int actor, const Json& changes) {
    if (state != State::Met) return;
    Match().UpdatePlayerPropertiesOnChange(actor, changes);
    if (!IsOpponentReady()) return;
    screen->ShowOpponent(Other().infor);
    if (Client().IsMaster()) Enter(State::Starting, DoStartGame());
}

bool OnlineGameLobbyController::IsOpponentReady() {
    const PlayerOnlineStatus status = Other().status;
    return status == PlayerOnlineStatus::ReadyToPlay || status == PlayerOnlineStatus::ReadyToStartLevel;
}

// The other player follows, in WaitForStart.
Coroutine OnlineGameLobbyController::DoStartGame() {
    Client().SetRoomAccess({.isOpen = false});
    co_await Seconds(faceOffTime);
    FaderScene::Instance().GotoScreenNow(SCREEN_NAME::Mutiplayer);
}

// A lobby that loses its connection searches anew, so the opponent won't be back.
void OnlineGameLobbyController::OnPlayerLeft() {
    if (!HasOpponent()) return;
    if (search.pvPMode == PvPMode::Join) return Fail("Title", "Rematch_OtherQuit");
    search.timeWaited = 0;
    ResetMyOnlineStatus();
    Enter(State::Connecting, SearchAgain());
}

// Without the pause, an opponent who comes and goes would make this player exceed the service's limit of calls.
Coroutine OnlineGameLobbyController::SearchAgain() {
    Client().SetRoomAccess({.isVisible = false});
    screen->ShowStatus("Wait for player");
    co_await Seconds(searchPause);
    Connect("Wait for player");
}

// Failures and going back

void OnlineGameLobbyController::OnDisconnected(DisconnectCause cause) {
    if (state == State::Idle || state == State::Reconnecting) return;
    if (cause == DisconnectCause::ConnectFailed) return Fail("lb_connection_failed", "lb_check_internet");
    if (cause == DisconnectCause::TooManyPlayers) return Fail("tit_info", "txt_duel_network_full");
    if (cause == DisconnectCause::InBackground) return Fail("lb_connection_failed", "lb_timeout");
    fakeAIRoutine.Stop();
    search.timeWaited = 0;
    ResetMyOnlineStatus();
    Enter(State::Reconnecting, IEReconnect());
    connectionMessage = ShowDuelMessage("lb_connection_failed", "lb_timeout", [self = Ref(this)] {
        if (self && std::exchange(self->connectionMessage, nullptr)) self->Back();
    });
}

Coroutine OnlineGameLobbyController::IEReconnect() {
    screen->ShowStatus("lb_check_connecting");
    for (int attempt = 0; attempt < reconnectTries; ++attempt) {
        Client().Connect();
        co_await Seconds(reconnectInterval);
    }
    Connect("lb_check_connecting");   // this time a failure ends the search
}

void OnlineGameLobbyController::CloseConnectionMessage() {
    if (Ref<ConfirmBox> box = std::exchange(connectionMessage, nullptr)) box->OnClickCloseButton();
}

void OnlineGameLobbyController::Fail(const char* titleKey, const char* textKey) {
    GoBack();
    ShowDuelMessage(titleKey, textKey);
}

void OnlineGameLobbyController::Back() {
    if (!HasOpponent()) GoBack();
}

// Another tab has opened, or another scene. Only the match carries the search on.
void OnlineGameLobbyController::OnDisable() {
    if (state == State::Idle) return;
    if (!HasOpponent() || !Client().IsLoadingScene()) GoBack();
}

void OnlineGameLobbyController::GoBack() {
    if (state == State::Idle) return;
    Enter(State::Idle);
    fakeAIRoutine.Stop();
    CloseConnectionMessage();
    WithdrawInvite();
    Client().Disconnect();
    Match().isAI = false;
    Match().stake.RefundFee();
    screen->ShowEntries();
}
