#include "game/services/online/avatar.h"

#include "game/core/format_text.h"
#include "platform/graphics/sprite.h"

std::string AvatarAddress(int index) { return FormatText("avatar-{0:00}", {index + 1}); }

bool IsShippedAvatar(std::string_view address) {
    for (int index = 0; index < avatarCount; ++index) {
        if (address == AvatarAddress(index)) return true;
    }
    return false;
}

void ShowAvatar(Sprite& sprite, std::string_view address, std::string_view fallback) {
    sprite.SetPicture(IsShippedAvatar(address) ? "Menu/Avatars/" + std::string(address) : std::string(fallback));
}
