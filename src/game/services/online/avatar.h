#pragma once

#include <string>

// An avatar's address is the name of one of our drawings, such as "Menu/Avatars/avatar-07".
std::string AvatarAddress(int index);   // from 0

// Shows a player's picture, or else a default one, which differs for our own player. Safe for addresses from other
// players: it never downloads.
void ShowAvatar(Sprite& sprite, std::string_view address, bool isMine = false);
