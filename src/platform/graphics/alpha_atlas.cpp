#include "platform/graphics/alpha_atlas.h"

#include <GLES2/gl2.h>

#include <array>
#include <functional>

namespace engine {

namespace {

constexpr int textureSize = 2048;
constexpr int padding = 1;   // texels between regions

// Shelf packing: filled in rows from the top, each as tall as its tallest region.
struct Sheet {
    GLuint texture = 0;
    int x = padding, y = padding, rowHeight = 0;
};
Sheet sheet;

void StartSheet() {
    sheet = {};
    glGenTextures(1, &sheet.texture);
    glBindTexture(GL_TEXTURE_2D, sheet.texture);
    static std::array<uint8_t, size_t{textureSize} * textureSize> empty;   // never written, so it takes no memory
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_ALPHA, textureSize, textureSize, 0, GL_ALPHA, GL_UNSIGNED_BYTE, empty.data());
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    }
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
        glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    }
}

uint8_t ToByte(float value) { return static_cast<uint8_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); }

// Generates a square shape. `alphaAt` takes coordinates from -1 to 1, measured between the centres of the outermost
// texels.
AlphaRegion MakeShape(int size, const std::function<float(Vec2)>& alphaAt) {
    std::vector<uint8_t> values;
    float half = static_cast<float>(size - 1) / 2;
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) values.push_back(ToByte(alphaAt(Vec2(x, y) / half - Vec2{1, 1})));
    }
    AlphaRegion region = AlphaAtlas::Add(values, size, size);
    region.uv = region.uv.Expanded(-0.5f / textureSize);
    return region;
}

}   // namespace

AlphaRegion AlphaAtlas::Add(const std::vector<uint8_t>& values, int width, int height) {
    if (!sheet.texture) StartSheet();
    if (sheet.x + width + padding > textureSize) {
        sheet.x = padding;
        sheet.y += sheet.rowHeight + padding;
        sheet.rowHeight = 0;
    }
    // The full sheet is kept: existing regions still refer to it.
    if (sheet.y + height + padding > textureSize) StartSheet();
    glBindTexture(GL_TEXTURE_2D, sheet.texture);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, sheet.x, sheet.y, width, height, GL_ALPHA, GL_UNSIGNED_BYTE, values.data());
    AlphaRegion region{sheet.texture, {Vec2(sheet.x, sheet.y), Vec2(sheet.x + width, sheet.y + height)}};
    for (Vec2* corner : {&region.uv.min, &region.uv.max}) *corner = *corner / textureSize;
    sheet.x += width + padding;
    sheet.rowHeight = std::max(sheet.rowHeight, height);
    return region;
}

const AlphaRegion& AlphaAtlas::Solid() {
    static const AlphaRegion region = MakeShape(4, [](Vec2) { return 1.0f; });
    return region;
}

const AlphaRegion& AlphaAtlas::Ribbon() {
    static const AlphaRegion region = MakeShape(64, [](Vec2 point) { return 1 - std::abs(point.y); });
    return region;
}

const AlphaRegion& AlphaAtlas::Light() {
    static const AlphaRegion region = MakeShape(128, [](Vec2 point) {
        float falloff = std::max(1 - point.Length(), 0.0f);
        return falloff * falloff * (1 + 0.6f * falloff) / 1.6f;
    });
    return region;
}

}   // namespace engine
