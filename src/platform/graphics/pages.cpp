#include "platform/graphics/pages.h"

#include <GLES2/gl2.h>

#include <future>

#include "platform/graphics/window.h"
#include "platform/log.h"
#include "platform/storage/json.h"
#include "platform/storage/resources.h"

namespace {

// A page, and after it the same page at half the size again and again, for pictures that are drawn small.
using Levels = std::vector<std::vector<uint8_t>>;

struct PageTexture {
    std::future<Levels> read;
    GLuint texture = 0;
    bool isBroken = false;
    int64_t lastDrawn = 0;
};

std::vector<PageTexture> textures;
int64_t drawings = 0;

constexpr size_t mostBytes = 400'000'000;   // on the graphics processor, before old pages go
constexpr int64_t oldAge = 600;             // drawings

std::vector<uint8_t> Halve(const std::vector<uint8_t>& from, int width, int height) {
    int newWidth = std::max(width / 2, 1), newHeight = std::max(height / 2, 1);
    std::vector<uint8_t> half(size_t(4) * newWidth * newHeight);
    size_t right = width > 1 ? 4 : 0, below = height > 1 ? size_t(4) * width : 0;
    for (int y = 0; y < newHeight; ++y) {
        const uint8_t* source = &from[size_t(4) * width * std::min(2 * y, height - 1)];
        uint8_t* target = &half[size_t(4) * newWidth * y];
        for (int x = 0; x < newWidth; ++x, source += 2 * right, target += 4) {
            for (int part = 0; part < 4; ++part) {
                const uint8_t* texel = source + part;
                target[part] =
                    static_cast<uint8_t>((texel[0] + texel[right] + texel[below] + texel[right + below] + 2) / 4);
            }
        }
    }
    return half;
}

Levels ReadLevels(Page page) {
    Levels levels(1);
    levels[0].reserve(size_t(4) * page.width * page.height);
    ReadPage(page, [&](int, int rows, const uint8_t* texels) {
        levels[0].insert(levels[0].end(), texels, texels + size_t(4) * page.width * rows);
    });
    int width = page.width, height = page.height;
    while (width > 1 || height > 1) {
        levels.push_back(Halve(levels.back(), width, height));
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
    }
    return levels;
}

GLuint Upload(const Levels& levels, int width, int height) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    for (size_t level = 0; level < levels.size(); ++level) {
        glTexImage2D(GL_TEXTURE_2D, static_cast<GLint>(level), GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     levels[level].data());
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    for (GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
        glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
    }
    return texture;
}

void TakeUp(PageTexture& texture, const Page& page) {
    try {
        texture.texture = Upload(texture.read.get(), page.width, page.height);
    } catch (const DataFault& fault) {
        LogFault(fault.what());
        texture.isBroken = true;
    }
}

void DropOldest() {
    size_t bytes = 0;
    PageTexture* oldest = nullptr;
    for (size_t index = 0; index < textures.size(); ++index) {
        PageTexture& texture = textures[index];
        if (!texture.texture) continue;
        const Page& page = Pages::All().Pages()[index];
        bytes += size_t(page.width) * page.height * 16 / 3;
        if (!oldest || texture.lastDrawn < oldest->lastDrawn) oldest = &texture;
    }
    if (bytes <= mostBytes || oldest->lastDrawn > drawings - oldAge) return;
    glDeleteTextures(1, &oldest->texture);
    oldest->texture = 0;
}

}   // namespace

const Atlas& Pages::All() {
    static const Atlas atlas = [] {
        std::filesystem::path folder = FindResource("Art/Battle.atlas").parent_path();
        try {
            return Atlas(folder.empty() ? "Art" : folder);
        } catch (const DataFault& fault) {
            LogFault(fault.what());
            return Atlas();
        }
    }();
    return atlas;
}

void Pages::Want(int page) {
    if (!Window::IsOpen()) return;
    textures.resize(All().Pages().size());
    PageTexture& texture = textures[static_cast<size_t>(page)];
    if (texture.texture || texture.isBroken || texture.read.valid()) return;
    texture.lastDrawn = drawings;
    texture.read = std::async(std::launch::async, ReadLevels, All().Pages()[static_cast<size_t>(page)]);
}

uint32_t Pages::TextureOf(int page) {
    if (static_cast<size_t>(page) >= textures.size() || !textures[static_cast<size_t>(page)].texture) {
        Want(page);
        PageTexture& wanted = textures[static_cast<size_t>(page)];
        if (wanted.read.valid()) TakeUp(wanted, All().Pages()[static_cast<size_t>(page)]);
    }
    PageTexture& texture = textures[static_cast<size_t>(page)];
    texture.lastDrawn = drawings;
    return texture.texture;
}

// One page a drawing, so that a scene's many pages don't make one long picture.
void Pages::Advance() {
    ++drawings;
    for (size_t index = 0; index < textures.size(); ++index) {
        PageTexture& texture = textures[index];
        if (!texture.read.valid() || texture.read.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            continue;
        TakeUp(texture, All().Pages()[index]);
        break;
    }
    DropOldest();
}
