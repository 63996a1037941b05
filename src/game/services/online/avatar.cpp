#include "game/services/online/avatar.h"

#include "backend/protocol.h"
#include "game/core/format_text.h"
#include "platform/graphics/sprite.h"

std::string AvatarAddress(int index) { return FormatText("Menu/Avatars/avatar-{0:00}", {index + 1}); }

void ShowAvatar(Sprite& sprite, std::string_view address, bool isMine) {
    if (protocol::IsValidAvatar(address)) sprite.SetPicture(address);
    else sprite.SetPicture(isMine ? AvatarAddress(0) : "Menu/Avatars/unknown");
}
