#include "game/services/online/room_view.h"

void RoomView::Send(Target target, const protocol::RemoteCall& call) {
    RoomClient::Instance().SendToOthers(call, target == Target::OthersBuffered);
    if (target == Target::All) Run(call, true);
}

void RoomView::Run(const protocol::RemoteCall& call, bool byThisPlayer) {
    auto receiver = receivers.find(call.method);
    if (call.view != static_cast<int>(ViewId()) || receiver == receivers.end() || !call.arguments.IsArray()) return;
    isSentByMe = byThisPlayer;
    receiver->second(call.arguments);
}
