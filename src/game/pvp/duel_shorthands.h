#pragma once

#include "game/pvp/online_game_data.h"
#include "game/services/online/room_client.h"

// Short names for what the duel's source files use on most of their lines.
namespace duel {

inline RoomClient& Client() { return RoomClient::Instance(); }
inline OnlineGameData& Match() { return OnlineGameData::Instance(); }
inline OnlinePlayerProperties& Me() { return Match().MyPlayerProperties; }
inline OnlinePlayerProperties& Other() { return Match().OtherPlayerProperties; }

}   // namespace duel
