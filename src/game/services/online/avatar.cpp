#include "game/services/online/avatar.h"

#include "backend/protocol.h"
#include "platform/graphics/sprite.h"

void ShowAvatar(Sprite& sprite, std::string_view address, bool isMine) {
    if (protocol::IsValidAvatar(address)) sprite.SetPicture(address);
    else sprite.SetPicture(isMine ? protocol::AvatarName(1) : "Menu/Avatars/unknown");
}
