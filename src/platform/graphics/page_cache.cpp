#include "platform/graphics/page_cache.h"

#include <GLES2/gl2.h>

#include <memory>

#include "platform/base/log.h"
#include "platform/base/settings.h"
#include "platform/graphics/window.h"
#include "platform/io/json.h"
#include "platform/io/resources.h"

namespace engine {

namespace {

struct PageTexture {
    std::unique_ptr<PageReader> reader;   // null once fully loaded
    GLuint texture = 0;
    bool failed = false;
    int64_t lastDrawn = 0;
};

std::vector<PageTexture> textures;   // one for each page
int64_t frameCount = 0;

constexpr int texelsPerFrame = 1'500'000;   // about 3 ms
constexpr size_t maxBytes = 400'000'000;    // GPU memory budget
constexpr int64_t minEvictionAge = 600;     // frames since last drawn

const AtlasPage& PageOf(const PageTexture& texture) {
    return PageCache::GetAtlas().Pages()[static_cast<size_t>(&texture - textures.data())];
}

void BeginUpload(PageTexture& texture) {
    const AtlasPage& page = PageOf(texture);
    texture.reader = std::make_unique<PageReader>(page);
    glGenTextures(1, &texture.texture);
    glBindTexture(GL_TEXTURE_2D, texture.texture);
    // Mipmaps, for sprites that are drawn scaled down.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
        glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    }
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, page.width, page.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
}

// Uploads at least `texels` texels, or the rest of the page. Returns the number uploaded.
int Upload(PageTexture& texture, int texels) {
    int done = 0, width = PageOf(texture).width;
    try {
        if (!texture.reader) BeginUpload(texture);
        glBindTexture(GL_TEXTURE_2D, texture.texture);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
        while (done < texels) {
            PageReader& reader = *texture.reader;
            if (!reader.Next()) {
                glGenerateMipmap(GL_TEXTURE_2D);
                texture.reader.reset();
                break;
            }
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, reader.Row(), width, reader.RowCount(), GL_RGBA, GL_UNSIGNED_BYTE,
                            reader.Texels());
            done += width * reader.RowCount();
        }
    } catch (const DataError& error) {
        LogError(error.what());
        if (texture.texture) glDeleteTextures(1, &texture.texture);
        texture = {.failed = true};
    }
    return done;
}

void EvictOldest() {
    size_t bytes = 0;
    PageTexture* oldest = nullptr;
    for (PageTexture& texture : textures) {
        if (!texture.texture) continue;
        const AtlasPage& page = PageOf(texture);
        bytes += size_t(page.width) * page.height * 16 / 3;
        if (!oldest || texture.lastDrawn < oldest->lastDrawn) oldest = &texture;
    }
    if (bytes <= maxBytes || oldest->lastDrawn > frameCount - minEvictionAge) return;
    glDeleteTextures(1, &oldest->texture);
    *oldest = {};
}

}   // namespace

const Atlas& PageCache::GetAtlas() {
    static const Atlas atlas = [] {
        const std::string& file = GetEngineSettings().atlasFile;
        std::filesystem::path found = FindResource(file);
        try {
            return Atlas((found.empty() ? std::filesystem::path(file) : found).parent_path());
        } catch (const DataError& error) {
            LogError(error.what());
            return Atlas();
        }
    }();
    return atlas;
}

void PageCache::Request(int page) {
    if (!Window::IsOpen()) return;
    textures.resize(GetAtlas().Pages().size());
    PageTexture& texture = textures[static_cast<size_t>(page)];
    if (texture.texture || texture.failed) return;
    texture.lastDrawn = frameCount;
    Upload(texture, 0);
}

uint32_t PageCache::TextureOf(int page) {
    Request(page);
    PageTexture& texture = textures[static_cast<size_t>(page)];
    if (texture.reader) Upload(texture, std::numeric_limits<int>::max());
    texture.lastDrawn = frameCount;
    return texture.texture;
}

void PageCache::Update() {
    ++frameCount;
    int budget = texelsPerFrame;
    for (PageTexture& texture : textures) {
        if (texture.reader && budget > 0) budget -= Upload(texture, budget);
    }
    EvictOldest();
}

}   // namespace engine
