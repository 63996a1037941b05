#pragma once

#include <string>

// An avatar's address is the name of one of our drawings in Art/Menu/Avatars, such as "avatar-07".
constexpr int avatarCount = 12;
std::string AvatarAddress(int index);   // from 0
bool IsShippedAvatar(std::string_view address);

// Shows a player's picture, or the default one. Safe for addresses from other players: it never downloads.
void ShowAvatar(Sprite& sprite, std::string_view address, std::string_view fallback = "Menu/Avatars/unknown");
