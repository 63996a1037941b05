#pragma once

#include <deque>

#include "backend/room_protocol.h"
#include "game/core/singleton.h"
#include "platform/scene/scene_listener.h"

class Connection;

enum class DisconnectCause { ConnectFailed, TooManyPlayers, ConnectionLost, InBackground };

// A component that hears the room client's events while it is enabled.
class RoomListener : public Component {
public:
    // After connecting, and again after every leave.
    virtual void OnConnectedToMaster() {}
    // Never after RoomClient::Disconnect.
    virtual void OnDisconnected(DisconnectCause) {}
    virtual void OnCreatedRoom() {}   // OnJoinedRoom follows
    // The buffered calls follow, then one OnPlayerPropertiesChanged for each player.
    virtual void OnJoinedRoom() {}
    virtual void OnJoinFailed(protocol::ErrorCode) {}   // also when a search finds nothing
    virtual void OnPlayerEntered() {}
    virtual void OnPlayerLeft() {}
    // Also for this player's own pushes.
    virtual void OnPlayerPropertiesChanged(int /*actor*/, const Json& /*changes*/) {}
    virtual void OnRemoteCall(const protocol::RemoteCall&) {}   // from the opponent

    void OnEnable() override;
    PROPERTIES(Component)
};

// This player's side of a duel room, on a connection of its own. Events are raised in Update, in the order of their
// arrival; during a scene change they wait until the new scene has started. Outside a room, the room's operations do
// nothing.
class RoomClient : public TSingleton<RoomClient>, public SceneListener {
public:
    RoomClient();
    ~RoomClient() override;

    // Does nothing while connecting or connected.
    void Connect();
    // Leaves the room and drops the events that are still waiting.
    void Disconnect();
    bool IsConnected() const { return isConnected; }
    // When the server of the latest connection was started; 0 if unknown. It stays after the connection is lost, so
    // another value after reconnecting means that a restart has ended the rooms.
    int64_t ServerStartTime() const { return serverStartTime; }

    void CreateRoom(const protocol::CreateRoom& options);
    void JoinRandomRoom(const protocol::SearchRoom& search);
    void JoinRoom(const std::string& name);
    // Takes the slot back in the room in which the connection was lost. Does nothing while an attempt is under way.
    void ReconnectAndRejoin();
    void LeaveRoom();

    bool IsInRoom() const { return isInRoom; }
    bool IsMaster() const { return isInRoom && room.master == room.actor; }
    bool HasOpponent() const;   // an active one
    // These keep their values after the connection is lost. An absent player is 0.
    const std::string& RoomName() const { return room.name; }
    int LocalActor() const { return room.actor; }
    int OpponentActor() const;
    const Json& RoomProperties() const { return room.properties; }
    const Json& PlayerProperties(int actor) const;

    void SetRoomAccess(const protocol::SetRoomAccess& access);
    void SetRoomProperty(const char* key, Json value);
    void SetPlayerProperties(int actor, const Json& properties);
    void SendToOthers(const protocol::RemoteCall& call, bool isBuffered);

    bool IsLoadingScene() const { return isLoadingScene; }

    void Update() override;
    void OnPause(bool paused) override;
    void OnSceneLoading() override { isLoadingScene = true; }
    void OnSceneLoaded() override { isLoadingScene = false; }

private:
    friend class RoomListener;

    template <class Request>
    void Enter(const Request& request);
    template <class Event>
    void Handle(void (RoomClient::*handler)(const Event&));
    template <class... Parameters, class... Values>
    void Raise(void (RoomListener::*event)(Parameters...), const Values&... values);

    void OnEntered(const protocol::RoomState& state, bool isCreator);
    void OnPlayerEntered(const protocol::PlayerEntered& event);
    void OnPlayerLeft(const protocol::PlayerLeft& event);
    void OnPropertiesChanged(const protocol::PropertiesChanged& event);
    void OnRemoteCall(const protocol::RemoteCallReceived& event);
    void OnConnectionEnded(DisconnectCause cause);
    void CheckBackgroundTimeout();
    void Push(const protocol::SetProperties& change);
    void Store(const protocol::SetProperties& change);

    std::unique_ptr<Connection> connection;   // null unless connecting or connected
    std::deque<std::function<void()>> events;
    std::vector<Ref<RoomListener>> listeners;
    protocol::RoomState room;
    int64_t serverStartTime = 0;
    bool isConnected = false, isInRoom = false, isRejoining = false, isLoadingScene = false;
    std::optional<double> pausedAt;
    PROPERTIES(TSingleton)
};
