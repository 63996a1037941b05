/*
 * Plays the opponent in a duel through a real connection to the test service. Enter opens the
 * connection, joins or creates a room, remembers it and publishes the rival's properties, which
 * later changes send again in full. Events from the service arrive through the handlers set in the
 * constructor, which update `heard`, `player` and `hasPlayerLeft` for the test to inspect.
 */
#include "harness/rival.h"

#include "game/core/app_settings.h"
#include "game/pvp/player_properties.h"

using protocol::ErrorCode;

constexpr const char* lobby = "myLobby/2.12";

Rival::Rival(World& world)
    : device(world.Service().NewPlayer()), connection(std::make_unique<Connection>(device->Options(true))) {
    properties = {.infor = {.playerName = "Haruto", .countryCode = Country::JP, .life = 3, .shipID = {30, 1, -1}},
                  .IdPlayfab = device->AccountId(),
                  .PlayerLive = 3};
    connection->On<protocol::RemoteCallReceived>([this](const auto& call) { heard.push_back(call); });
    connection->On<protocol::PlayerLeft>([this](const auto&) { hasPlayerLeft = true; });
    connection->On<protocol::PlayerEntered>([this](const auto&) { hasPlayerLeft = false; });
    connection->On<protocol::PropertiesChanged>([this](const auto& change) {
        // Actor 0 is the room, as in OpenMatch, and its properties don't belong in `player`.
        if (change.actor != 0) MergePropertyTable(change.properties, player);
    });
}

template <class Request>
ErrorCode Rival::Enter(const Request& request) {
    // Opens the connection on every entry, so that Rejoin works after Drop.
    connection->Open();
    auto response = TestDevice::Await(connection->Call(request));
    if (response.error) return response.error->code;
    room = response.result;
    // Needs the actor number from `room`, so it comes after the assignment. A rival that rejoins
    // keeps a status beyond ReadyToPlay, and a lower one is raised to it.
    Publish(std::max(properties.status, PlayerOnlineStatus::ReadyToPlay));
    return ErrorCode::None;
}

ErrorCode Rival::CreateRoom(RankingEnum league) {
    protocol::CreateRoom options{.lobby = lobby};
    options.properties.Set("C1", WriteValue(league));
    options.properties.Set("C2", device->AccountId());
    options.properties.Set("C4", AppSettings::Instance().identifier);
    return Enter(options);
}

ErrorCode Rival::JoinAnyRoom() { return Enter(protocol::SearchRoom{.lobby = lobby}); }
ErrorCode Rival::Join(const std::string& name) { return Enter(protocol::JoinRoom{.name = name}); }
// Uses the name from the last successful entry, so the rival must have been in a room before.
ErrorCode Rival::Rejoin() { return Enter(protocol::JoinRoom{.name = room.name, .rejoin = true}); }

void Rival::Publish(PlayerOnlineStatus status) {
    properties.status = status;
    SetProperties(room.actor, ToPropertyTable(properties));
}

void Rival::SetScore(int score) {
    // The score is stored in two places, which must agree before both are published.
    properties.PlayerScore = properties.infor.score = score;
    Publish(properties.status);
}

void Rival::Send(const std::string& method, const std::string& arguments, int view) {
    connection->Post(protocol::SendRemoteCall{{view, method, Json::Parse(arguments)}});
}

// Counts everything since the rival was made, including calls from earlier rooms, unless the test
// clears `heard`.
int Rival::TimesHeard(const std::string& method) const {
    return static_cast<int>(std::ranges::count(heard, method, &protocol::RemoteCall::method));
}
