#pragma once

#include "backend/room_protocol.h"
#include "game/pvp/online_game_data.h"
#include "harness/test_service.h"
#include "harness/world.h"

// The other player of a duel, on a device of its own. It does only what the test tells it to, and remembers what it
// hears.
class Rival {
public:
    explicit Rival(World& world);

    // These run frames until the service has answered, and return its error.
    protocol::ErrorCode CreateRoom(RankingEnum league = RankingEnum::Iron);
    protocol::ErrorCode JoinAnyRoom();
    protocol::ErrorCode Join(const std::string& name);
    protocol::ErrorCode Rejoin();
    void Drop() { connection->Close(); }

    void Publish(PlayerOnlineStatus status);   // with all of `properties`
    void SetScore(int score);
    void SetProperties(int actor, const Json& table) { connection->Post(protocol::SetProperties{actor, table}); }
    // As a master whose match scene has loaded.
    void OpenMatch() { SetProperties(0, Json::Parse(R"({"scene": "Mutiplayer"})")); }
    // `arguments` is JSON text.
    void Send(const std::string& method, const std::string& arguments = "[]", int view = 2);
    int TimesHeard(const std::string& method) const;

    OnlinePlayerProperties properties, player;   // its own, and the game's as last heard
    protocol::RoomState room;
    std::vector<protocol::RemoteCall> heard;
    bool hasPlayerLeft = false;

private:
    template <class Request>
    protocol::ErrorCode Enter(const Request& request);

    std::unique_ptr<TestDevice> device;
    std::unique_ptr<Connection> connection;
};
