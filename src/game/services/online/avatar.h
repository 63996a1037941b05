#pragma once

#include <string>

#include "platform/engine.h"

// Shows a player's picture, or else a default one, which differs for our own player. Safe for addresses from other
// players: it opens only the drawings that protocol::AvatarName names.
void ShowAvatar(Sprite& sprite, std::string_view address, bool isMine = false);
