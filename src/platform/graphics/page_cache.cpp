#include "platform/graphics/page_cache.h"

#include <GLES2/gl2.h>

#include <memory>

#include "platform/base/log.h"
#include "platform/base/settings.h"
#include "platform/graphics/page_reader.h"
#include "platform/graphics/texture.h"
#include "platform/graphics/window.h"
#include "platform/io/json.h"
#include "platform/io/resources.h"

namespace engine {

namespace {

struct PageTexture {
    std::unique_ptr<PageReader> reader;   // null once fully loaded
    GLuint texture = 0;
    bool failed = false;
    bool isRequested = false;   // since the last Update
    int64_t lastUsed = 0;       // frame
};

std::vector<PageTexture> textures;   // one for each page
int64_t frameCount = 0;
size_t loadCount = 0;
int uploadedTexels = 0;   // in this frame

constexpr int texelsPerFrame = 750'000;   // streaming stops once a frame has uploaded this many
constexpr int64_t idleFrames = 300;       // a page unused for this long gives way to one that may be needed
constexpr int64_t previousScene = -2'000'000, prefetched = -1'000'000;   // as lastUsed

size_t budget = PageCache::defaultBudget;
int64_t sceneStart = 0;   // frame
std::vector<int> prefetchedPages;

const AtlasPage& PageOf(const PageTexture& texture) {
    return PageCache::GetAtlas().Pages()[static_cast<size_t>(&texture - textures.data())];
}

size_t BytesOf(const PageTexture& texture) { return size_t(PageOf(texture).width) * PageOf(texture).height * 16 / 3; }

void BeginUpload(PageTexture& texture) {
    const AtlasPage& page = PageOf(texture);
    texture.reader = std::make_unique<PageReader>(page);
    ++loadCount;
    texture.texture = CreateGlTexture(page.width, page.height);
}

enum class Pace { Streamed, AtOnce };

// A streamed page stops for this frame when the frame has had its share of uploads.
void Upload(PageTexture& texture, Pace pace) {
    const int width = PageOf(texture).width;
    try {
        if (!texture.reader) BeginUpload(texture);
        glBindTexture(GL_TEXTURE_2D, texture.texture);
        while (pace == Pace::AtOnce || uploadedTexels < texelsPerFrame) {
            PageReader& reader = *texture.reader;
            if (!reader.Next()) {
                GenerateMipmaps();
                texture.reader.reset();
                break;
            }
            UploadRows(width, reader.Row(), reader.RowCount(), reader.Texels());
            uploadedTexels += width * reader.RowCount();
        }
    } catch (const DataError& error) {
        LogError(error.what());
        if (texture.texture) glDeleteTextures(1, &texture.texture);
        texture = {.failed = true};
    }
}

void Release(PageTexture& texture) {
    glDeleteTextures(1, &texture.texture);
    texture = {};
}

// Releases pages last used before frame `usedBefore`, oldest first, until `bytes` more fit. Returns false if they don't.
bool MakeRoom(size_t bytes, int64_t usedBefore) {
    while (PageCache::LoadedBytes() + bytes > budget) {
        PageTexture* oldest = nullptr;
        for (PageTexture& texture : textures) {
            if (texture.texture && texture.lastUsed < (oldest ? oldest->lastUsed : usedBefore)) oldest = &texture;
        }
        if (!oldest) return false;
        Release(*oldest);
    }
    return true;
}

PageTexture& TextureAt(int page) {
    if (textures.empty()) textures.resize(PageCache::GetAtlas().Pages().size());
    return textures[static_cast<size_t>(page)];
}

void PrefetchOnePage() {
    for (int page : prefetchedPages) {
        PageTexture& texture = TextureAt(page);
        if (texture.texture || texture.failed || PageCache::LoadedBytes() + BytesOf(texture) > budget) continue;
        texture.lastUsed = prefetched;
        return Upload(texture, Pace::Streamed);
    }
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

// A requested page counts as older than those on screen, so that it gives way to any page that is drawn.
void PageCache::Request(int page) {
    if (!Window::IsOpen()) return;
    PageTexture& texture = TextureAt(page);
    texture.isRequested = true;
    texture.lastUsed = std::max(texture.lastUsed, frameCount - 2);
}

uint32_t PageCache::TextureOf(int page) {
    PageTexture& texture = TextureAt(page);
    if (texture.reader || (!texture.texture && !texture.failed)) {
        // Pages of the last frame stay, since most of them are about to be drawn again.
        if (!texture.texture) MakeRoom(BytesOf(texture), frameCount - 1);
        Upload(texture, Pace::AtOnce);
    }
    texture.lastUsed = frameCount;
    return texture.texture;
}

Vec2 PageCache::SizeOf(int page) {
    const AtlasPage& found = GetAtlas().Pages()[static_cast<size_t>(page)];
    return Vec2(found.width, found.height);
}

void PageCache::BeginScene() {
    budget = defaultBudget;
    sceneStart = frameCount;
    prefetchedPages.clear();
    for (PageTexture& texture : textures) {
        texture.lastUsed = previousScene;
        texture.isRequested = false;
    }
}

void PageCache::SetBudget(size_t bytes) { budget = bytes; }

void PageCache::Prefetch(std::initializer_list<std::string_view> atlases) {
    const std::vector<AtlasPage>& pages = GetAtlas().Pages();
    for (std::string_view atlas : atlases) {
        if (std::ranges::count(pages, atlas, &AtlasPage::atlas) == 0) LogError("unknown atlas " + std::string(atlas));
        for (int page = 0; page < std::ssize(pages); ++page) {
            if (pages[page].atlas == atlas) prefetchedPages.push_back(page);
        }
    }
}

size_t PageCache::LoadCount() { return loadCount; }

size_t PageCache::LoadedBytes() {
    size_t bytes = 0;
    for (const PageTexture& texture : textures) bytes += texture.texture ? BytesOf(texture) : 0;
    return bytes;
}

void PageCache::Update() {
    for (PageTexture& texture : textures) {
        if (texture.texture && texture.lastUsed == previousScene && frameCount > sceneStart) Release(texture);
        const bool isMissing = std::exchange(texture.isRequested, false) && !texture.texture && !texture.failed;
        if (texture.reader || (isMissing && MakeRoom(BytesOf(texture), frameCount - idleFrames)))
            Upload(texture, Pace::Streamed);
    }
    if (uploadedTexels == 0 && frameCount > sceneStart + 1) PrefetchOnePage();
    MakeRoom(0, frameCount);
    uploadedTexels = 0;
    ++frameCount;
}

}   // namespace engine
