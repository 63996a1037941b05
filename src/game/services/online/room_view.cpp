#include "game/services/online/room_view.h"

void RoomView::Send(Target target, const protocol::RemoteCall& call) {
    RoomClient& client = RoomClient::Instance();
    client.SendToOthers(call, target == Target::OthersBuffered);
    if (target == Target::All) OnRemoteCall(client.LocalActor(), call);
}

void RoomView::OnRemoteCall(int caller, const protocol::RemoteCall& call) {
    auto receiver = receivers.find(call.method);
    if (call.view != static_cast<int>(ViewId()) || receiver == receivers.end() || !call.arguments.IsArray()) return;
    sender = caller;
    receiver->second(call.arguments);
}
