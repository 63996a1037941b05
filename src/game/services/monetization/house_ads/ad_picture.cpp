/*
 * Decides by the address where a promoted game's picture comes from: the web, through a cache
 * file, or the game's own atlas. Any other address ends without a callback.
 */
#include "game/services/monetization/house_ads/ad_picture.h"

#include "game/services/online/picture_cache.h"
#include "platform/graphics/page_cache.h"
#include "platform/os/links.h"

void AdPicture::ShowOn(Sprite& sprite) const {
    if (shippedName.empty()) sprite.SetTexture(texture);
    else sprite.SetPicture(shippedName);
}

Coroutine LoadAdPicture(std::string url, std::string cacheFile, OnAdPicture onPicture) {
    if (!onPicture) onPicture = [](const AdPicture&) {};
    if (IsWebAddress(url)) {
        co_await LoadPicture(url, cacheFile, [&onPicture](auto texture) { onPicture({std::move(texture), {}}); });
    } else if (PageCache::GetAtlas().Find(url)) {
        // Keeps the callback from running within the caller's own step.
        co_await NextFrame();
        onPicture({nullptr, url});
    }
}
