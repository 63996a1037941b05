#include "game/pvp/coop_online_data.h"

#include "game/pvp/player_properties.h"
#include "game/services/online/room_client.h"

COMPONENT(Coop_OnlineData)   // dormant

void Coop_OnlineData::SetPlayerProperties(int actor, Coop_PlayerOnlineData data) {
    RoomClient::Instance().SetPlayerProperties(actor, ToPropertyTable(data));
}

void Coop_OnlineData::UpdatePlayerProperties(int actor, const Json& changes) {
    MergePropertyTable(changes, actor == RoomClient::Instance().LocalActor() ? myData : otherPlayerData);
}

void Coop_OnlineData::ClearListPlayer() {
    otherPlayerData = {};
    isOpponentPause = false;
}
