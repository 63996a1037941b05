#pragma once

#include "platform/graphics/atlas.h"

namespace engine {

// The atlas pages as GPU textures, within a memory budget. A page starts loading when one of its regions is looked up,
// if there is room, and streams in a little each frame; a page that is drawn loads at once. To make room, the pages that
// were used longest ago are released. Only a frame that shows more than the budget can exceed it.
class PageCache {
public:
    static constexpr size_t defaultBudget = 100'000'000;   // bytes, with mipmaps

    static const Atlas& GetAtlas();

    static void Request(int page);
    // Returns 0 if the page cannot be loaded.
    static uint32_t TextureOf(int page);
    static Vec2 SizeOf(int page);   // in texels

    // Restores the default budget. Pages that the new scene doesn't use in its first frame are released.
    static void BeginScene();
    static void SetBudget(size_t bytes);   // until the scene ends
    // Until the scene ends, idle frames load these atlases while there is room. Their pages are the first to give way.
    static void Prefetch(std::initializer_list<std::string_view> atlases);
    static size_t LoadedBytes();
    static size_t LoadCount();   // of pages, since start-up

    // Call after drawing each frame. Streams requested pages, unless drawing has loaded enough for one frame.
    static void Update();
};

}   // namespace engine
