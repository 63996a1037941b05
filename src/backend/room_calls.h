#pragma once

#include "backend/service.h"

// The rooms' rows of the call table.
namespace backend {

template <class Call, protocol::RoomState (Rooms::*enter)(Session&, const Call&)>
protocol::RoomState EnterRoom(Service& service, Session& session, const Call& call) {
    return (service.rooms.*enter)(session, call);
}

template <class Call, void (Rooms::*act)(Session&, const Call&)>
protocol::Empty InRoom(Service& service, Session& session, const Call& call) {
    (service.rooms.*act)(session, call);
    return {};
}

constexpr auto CreateRoom = EnterRoom<protocol::CreateRoom, &Rooms::Create>;
constexpr auto SearchRoom = EnterRoom<protocol::SearchRoom, &Rooms::Search>;
constexpr auto JoinRoom = EnterRoom<protocol::JoinRoom, &Rooms::Join>;
constexpr auto SetRoomAccess = InRoom<protocol::SetRoomAccess, &Rooms::SetAccess>;
constexpr auto SetProperties = InRoom<protocol::SetProperties, &Rooms::SetProperties>;
constexpr auto SendRemoteCall = InRoom<protocol::SendRemoteCall, &Rooms::Relay>;

inline protocol::Empty LeaveRoom(Service& service, Session& session, const protocol::LeaveRoom&) {
    service.rooms.Leave(session);
    return {};
}

}   // namespace backend
