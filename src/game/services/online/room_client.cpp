#include "game/services/online/room_client.h"

#include "backend/limits.h"
#include "game/data/config/rows.h"
#include "game/services/online/connection.h"
#include "game/services/online/photon_setting.h"
#include "platform/scene/monotonic_clock.h"

using protocol::ErrorCode;
using protocol::RoomPlayer;

namespace {

// A table that a hostile service made ever larger would freeze the game.
Json Merge(Json table, const Json& changes) {
    const size_t maxKeys = backend::Limits().roomKeys, count = changes.IsObject() ? changes.Size() : 0;
    for (size_t index = 0; index < std::min(count, maxKeys); ++index) {
        const std::string& key = changes.Key(index);
        if (table.Size() < maxKeys || table.Has(key)) table.Set(key, changes[index]);
    }
    return table;
}

}   // namespace

void RoomListener::OnEnable() {
    std::vector<Ref<RoomListener>>& listeners = RoomClient::Instance().listeners;
    std::erase_if(listeners, [this](const Ref<RoomListener>& other) { return !other || other.Get() == this; });
    listeners.push_back(this);
}

RoomClient::RoomClient() = default;
RoomClient::~RoomClient() = default;

// Events

void RoomClient::Update() {
    CheckBackgroundTimeout();
    while (!events.empty() && !isLoadingScene) {
        std::function<void()> event = std::move(events.front());
        events.pop_front();
        event();
    }
}

template <class... Parameters, class... Values>
void RoomClient::Raise(void (RoomListener::*event)(Parameters...), const Values&... values) {
    for (RoomListener* listener : std::vector(listeners)) {
        if (listener && listener->IsActiveAndEnabled()) (listener->*event)(values...);
    }
}

// What was sent to a room that this player has left since is dropped.
template <class Event>
void RoomClient::Handle(void (RoomClient::*handler)(const Event&)) {
    connection->On<Event>([this, handler](const Event& event) {
        events.push_back([this, handler, event] {
            if (isInRoom) (this->*handler)(event);
        });
    });
}

// The connection

void RoomClient::Connect() {
    if (connection) return;
    connection = std::make_unique<Connection>(Connection::Options{.isDuel = true});
    connection->OnStateChange([this](Connection::State state) {
        events.push_back([this, state] {
            if (connection->Refusal() == ErrorCode::TooOften) return OnConnectionEnded(DisconnectCause::TooManyPlayers);
            if (state != Connection::State::Connected)
                return OnConnectionEnded(isConnected ? DisconnectCause::ConnectionLost
                                                     : DisconnectCause::ConnectFailed);
            isConnected = true;
            serverStartTime = connection->Info().startTime;
            Raise(&RoomListener::OnConnectedToMaster);
        });
    });
    Handle(&RoomClient::OnPlayerEntered);
    Handle(&RoomClient::OnPlayerLeft);
    Handle(&RoomClient::OnPropertiesChanged);
    Handle(&RoomClient::OnRemoteCall);
    connection->Open();
}

void RoomClient::Disconnect() {
    if (connection) connection->Close();
    connection.reset();
    events.clear();
    isConnected = isInRoom = isRejoining = false;
}

void RoomClient::OnConnectionEnded(DisconnectCause cause) {
    Disconnect();
    Raise(&RoomListener::OnDisconnected, cause);
}

void RoomClient::OnPause(bool paused) {
    CheckBackgroundTimeout();
    pausedAt = paused ? std::optional(MonotonicClock::Now()) : std::nullopt;
}

void RoomClient::CheckBackgroundTimeout() {
    if (connection && pausedAt && MonotonicClock::Now() - *pausedAt > PhotonSetting::Online_TimeOut_Disconnect)
        events = {[this] { OnConnectionEnded(DisconnectCause::InBackground); }};
}

// Entering and leaving

template <class Request>
void RoomClient::Enter(const Request& request) {
    if (!connection) return;
    connection->Call(request, [this](const Response<protocol::RoomState>& response) {
        events.push_back([this, response] {
            isRejoining = false;
            if (!response.error) return OnEntered(response.result, std::is_same_v<Request, protocol::CreateRoom>);
            ErrorCode code = response.error->code;
            if (code >= ErrorCode::RoomGone) Raise(&RoomListener::OnJoinFailed, code);
            else OnConnectionEnded(isConnected ? DisconnectCause::ConnectionLost : DisconnectCause::ConnectFailed);
        });
    });
}

void RoomClient::CreateRoom(const protocol::CreateRoom& options) { Enter(options); }
void RoomClient::JoinRandomRoom(const protocol::SearchRoom& search) { Enter(search); }
void RoomClient::JoinRoom(const std::string& name) { Enter(protocol::JoinRoom{.name = name}); }

void RoomClient::ReconnectAndRejoin() {
    if (isInRoom || std::exchange(isRejoining, true)) return;
    Connect();
    Enter(protocol::JoinRoom{.name = room.name, .rejoin = true});
}

void RoomClient::OnEntered(const protocol::RoomState& state, bool isCreator) {
    room = state;
    isInRoom = true;
    room.properties = Merge(Json::MakeObject(), state.properties);
    for (RoomPlayer& player : room.players) player.properties = Merge(Json::MakeObject(), player.properties);
    // Ahead of whatever has arrived since.
    std::vector<std::function<void()>> following;
    for (const protocol::RemoteCall& call : state.bufferedCalls) {
        following.push_back([this, call] {
            if (isInRoom) OnRemoteCall({call});
        });
    }
    for (const RoomPlayer& player : state.players) {
        following.push_back([this, player] {
            if (isInRoom) Raise(&RoomListener::OnPlayerPropertiesChanged, player.actor, player.properties);
        });
    }
    events.insert(events.begin(), following.begin(), following.end());
    if (isCreator) Raise(&RoomListener::OnCreatedRoom);
    Raise(&RoomListener::OnJoinedRoom);
}

// A connection's calls run in order, so the next operation needn't wait for a response.
void RoomClient::LeaveRoom() {
    if (!std::exchange(isInRoom, false)) return;
    connection->Post(protocol::LeaveRoom{});
    events.push_back([this] { Raise(&RoomListener::OnConnectedToMaster); });
}

// The players

int RoomClient::OpponentActor() const {
    auto found = std::ranges::find_if(room.players, [&](const RoomPlayer& each) { return each.actor != room.actor; });
    return found == room.players.end() ? 0 : found->actor;
}

bool RoomClient::HasOpponent() const {
    const RoomPlayer* opponent = FindRow(room.players, &RoomPlayer::actor, OpponentActor());
    return isInRoom && opponent && opponent->isActive;
}

void RoomClient::OnPlayerEntered(const protocol::PlayerEntered& event) {
    // A new player can only have taken the slot of one who has gone for good.
    std::erase_if(room.players,
                  [&](const RoomPlayer& each) { return each.actor != room.actor && each.actor != event.actor; });
    FindOrAdd(room.players, &RoomPlayer::actor, event.actor).isActive = true;
    Raise(&RoomListener::OnPlayerEntered);
}

void RoomClient::OnPlayerLeft(const protocol::PlayerLeft& event) {
    if (RoomPlayer* player = FindRow(room.players, &RoomPlayer::actor, event.actor)) player->isActive = false;
    room.master = room.actor;
    Raise(&RoomListener::OnPlayerLeft);
}

// Properties and calls

const Json& RoomClient::PlayerProperties(int actor) const {
    static const Json none{};
    const RoomPlayer* player = FindRow(room.players, &RoomPlayer::actor, actor);
    return player ? player->properties : none;
}

void RoomClient::SetRoomAccess(const protocol::SetRoomAccess& access) {
    if (isInRoom) connection->Post(access);
}

void RoomClient::SetRoomProperty(const char* key, Json value) {
    Json properties = Json::MakeObject();
    properties.Set(key, std::move(value));
    Push({0, properties});
}

void RoomClient::SetPlayerProperties(int actor, const Json& properties) {
    if (!isInRoom || actor == 0) return;
    Push({actor, properties});
    events.push_back([this, actor, properties] {
        if (isInRoom) Raise(&RoomListener::OnPlayerPropertiesChanged, actor, properties);
    });
}

void RoomClient::Push(const protocol::SetProperties& change) {
    if (!isInRoom) return;
    Store(change);
    connection->Post(change);
}

void RoomClient::Store(const protocol::SetProperties& change) {
    RoomPlayer* player = FindRow(room.players, &RoomPlayer::actor, change.actor);
    if (change.actor != 0 && !player) return;
    Json& table = player ? player->properties : room.properties;
    table = Merge(std::move(table), change.properties);
}

void RoomClient::OnPropertiesChanged(const protocol::PropertiesChanged& event) {
    Store(event);
    if (event.actor != 0) Raise(&RoomListener::OnPlayerPropertiesChanged, event.actor, event.properties);
}

void RoomClient::SendToOthers(const protocol::RemoteCall& call, bool isBuffered) {
    if (isInRoom) connection->Post(protocol::SendRemoteCall{call, isBuffered});
}

void RoomClient::OnRemoteCall(const protocol::RemoteCallReceived& event) {
    Raise(&RoomListener::OnRemoteCall, static_cast<const protocol::RemoteCall&>(event));
}

COMPONENT(RoomClient)
