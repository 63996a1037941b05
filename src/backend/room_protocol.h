#pragma once

#include "backend/protocol.h"

// The calls and events of duel rooms. A property table is a JSON object whose values the service relays unread.
namespace protocol {

constexpr int roomCapacity = 2;
constexpr double playerTimeToLive = 10;   // s for which a room keeps the slot of a player who left
constexpr double shortAbsence = 4;        // s in which the other player can't write into that slot's table

// A method call on the other player's networked component.
struct RemoteCall {
    int view = 0;   // a constant for each type of component
    std::string method;
    Json arguments;   // a list
    RECORD(view, method, arguments)
};

struct RoomPlayer {
    int actor = 0;   // from 1, in the order of joining
    bool isActive = true;
    Json properties = Json::MakeObject();
    RECORD(actor, isActive, properties)
};

// A room as a player finds it on entering.
struct RoomState {
    std::string name;
    int actor = 0, master = 0;
    Json properties = Json::MakeObject();
    std::vector<RoomPlayer> players;
    std::vector<RemoteCall> bufferedCalls;   // those of the other player
    RECORD(name, actor, master, properties, players, bufferedCalls)
};

// Entering. An account has one slot, so entering a room gives up any other.

struct CreateRoom {
    CALL("createRoom", RoomState)
    std::string lobby;   // a search sees only its own lobby
    bool isVisible = true;
    Json properties = Json::MakeObject();
    RECORD(lobby, isVisible, properties)
};

enum class Comparison { Equal, NotEqual, AtMost, AtLeast };

// Compares a room property with an integer or a string. A missing key or another type fails every comparison.
struct RoomCondition {
    std::string key;
    Comparison comparison = Comparison::Equal;
    Json value;
    RECORD(key, comparison, value)
};

// Joins the visible, open room that has waited longest and meets all conditions. Error: RoomGone.
struct SearchRoom {
    CALL("searchRoom", RoomState)
    std::string lobby;
    std::vector<RoomCondition> filter;
    RECORD(lobby, filter)
};

// Errors: RoomGone, RoomClosed, RoomFull. An account that still has a slot in the room gets it back, with its actor
// number; with `rejoin` nothing else will do.
struct JoinRoom {
    CALL("joinRoom", RoomState)
    std::string name;
    bool rejoin = false;
    RECORD(name, rejoin)
};

// Inside. The other player hears of each call through the event below it.

// The player becomes inactive, as when the connection ends.
struct LeaveRoom {
    CALL("leaveRoom", Empty)
    RECORD()
};
struct PlayerLeft {
    EVENT("playerLeft")
    int actor = 0;   // whoever remains is the master
    RECORD(actor)
};
struct PlayerEntered {
    EVENT("playerEntered")
    int actor = 0;
    RECORD(actor)
};

// A closed room stays closed.
struct SetRoomAccess {
    CALL("setRoomAccess", Empty)
    std::optional<bool> isVisible, isOpen;
    RECORD(isVisible, isOpen)
};

// Overwrites the given keys in the room's table (actor 0), the caller's, or that of an opponent who has been inactive
// for `shortAbsence`.
struct SetProperties {
    CALL("setProperties", Empty)
    int actor = 0;
    Json properties;
    RECORD(actor, properties)
};
struct PropertiesChanged : SetProperties {
    EVENT("propertiesChanged")
};

// A buffered call also reaches whoever joins or rejoins later.
struct SendRemoteCall : RemoteCall {
    CALL("remoteCall", Empty)
    bool isBuffered = false;
    RECORD_OF(RemoteCall, isBuffered)
};
struct RemoteCallReceived : RemoteCall {
    EVENT("remoteCall")
};

}   // namespace protocol
