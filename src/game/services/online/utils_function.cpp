#include "game/services/online/utils_function.h"

#include "backend/protocol.h"
#include "game/services/online/context.h"
#include "platform/graphics/sprite.h"

void UtilsFunction::LoadSpriteImageFromUrl(const std::string& url, Sprite* sprite) {
    if (!sprite || url.size() <= 2) return;
    sprite->StopCoroutines();
    if (protocol::IsValidAvatar(url)) return sprite->SetPicture(url);
    sprite->StartCoroutine(Context::DownloadOrCache(url, url, [sprite](auto picture) { sprite->SetTexture(picture); }));
}
