#pragma once

#include "platform/graphics/atlas.h"

namespace engine {

// The atlas pages as GPU textures. A page starts loading when one of its regions is looked up and streams in a little
// each frame; if it is drawn before that finishes, the rest loads at once. Pages that have not been drawn for a long
// time are evicted when over the memory budget.
class PageCache {
public:
    static const Atlas& GetAtlas();

    static void Request(int page);
    // Returns 0 if the page cannot be loaded.
    static uint32_t TextureOf(int page);

    // Call once per rendered frame.
    static void Update();
};

}   // namespace engine
