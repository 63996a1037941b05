#pragma once

#include <string>

#include "platform/engine.h"

// Loads pictures from addresses that we trust: our own settings and the player's own account.
class UtilsFunction {
public:
    // Shows one of our avatars at once. Any other address is downloaded through the cache while the sprite's node is
    // active; until then, and after a failure, the sprite keeps its picture. A later call replaces an earlier one.
    static void LoadSpriteImageFromUrl(const std::string& url, Sprite* sprite);
};
