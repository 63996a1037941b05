#pragma once

#include <string>

#include "game/core/upcall.h"

// What the duel needs of the screens.
namespace upcall {

// Posts a private room to the chat. Returns false if the chat can't take a message now.
inline constinit Upcall<bool(const std::string& room)> sendDuelInvite;
inline constinit Upcall<void(const std::string& room)> expireDuelInvite;

}   // namespace upcall
