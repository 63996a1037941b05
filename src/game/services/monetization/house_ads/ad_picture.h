#pragma once

#include "platform/graphics/sprite.h"

// A picture of a promoted game: a downloaded one, or one of the game's own.
struct AdPicture {
    std::shared_ptr<const Texture> texture;
    std::string shippedName;   // used without a texture

    void ShowOn(Sprite& sprite) const;
};
using OnAdPicture = std::function<void(const AdPicture&)>;

// Loads a web address through `cacheFile`. Any other address can only name one of the game's own pictures, so a remote
// file can't reach local files or the online service. `onPicture` may be empty, and isn't called after a failure.
Coroutine LoadAdPicture(std::string url, std::string cacheFile, OnAdPicture onPicture);
