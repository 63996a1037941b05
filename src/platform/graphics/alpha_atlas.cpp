#include "platform/graphics/alpha_atlas.h"

#include <GLES2/gl2.h>

#include <array>

namespace engine {

namespace {

constexpr int textureSize = 2048;
constexpr int padding = 1;        // texels between regions
constexpr size_t maxSheets = 8;   // of 4 MB; all that the game itself writes in a language takes fewer

// Shelf packing: filled in rows from the top, each as tall as its tallest region.
struct Sheet {
    GLuint texture = 0;
    int x = padding, y = padding, rowHeight = 0;
};
std::vector<Sheet> sheets;
AlphaRegion ribbon;

void StartSheet() {
    Sheet& sheet = sheets.emplace_back();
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

}   // namespace

AlphaRegion AlphaAtlas::Add(const std::vector<uint8_t>& values, int width, int height) {
    if (sheets.empty()) StartSheet();
    if (Sheet& sheet = sheets.back(); sheet.x + width + padding > textureSize) {
        sheet.x = padding;
        sheet.y += sheet.rowHeight + padding;
        sheet.rowHeight = 0;
    }
    // The full sheet is kept: existing regions still refer to it.
    if (sheets.back().y + height + padding > textureSize) StartSheet();
    Sheet& sheet = sheets.back();
    glBindTexture(GL_TEXTURE_2D, sheet.texture);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, sheet.x, sheet.y, width, height, GL_ALPHA, GL_UNSIGNED_BYTE, values.data());
    AlphaRegion region{sheet.texture, {Vec2(sheet.x, sheet.y), Vec2(sheet.x + width, sheet.y + height)}};
    for (Vec2* corner : {&region.uv.min, &region.uv.max}) *corner = *corner / textureSize;
    sheet.x += width + padding;
    sheet.rowHeight = std::max(sheet.rowHeight, height);
    return region;
}

AlphaRegion AlphaAtlas::Ribbon() {
    if (ribbon.texture) return ribbon;
    constexpr int size = 64;
    std::vector<uint8_t> values;
    for (int row = 0; row < size; ++row) {
        const float toEdge = 1 - std::abs(2 * static_cast<float>(row) / (size - 1) - 1);
        values.insert(values.end(), size, static_cast<uint8_t>(toEdge * 255 + 0.5f));
    }
    ribbon = Add(values, size, size);
    ribbon.uv = ribbon.uv.Expanded(-0.5f / textureSize);   // to the centres of the outermost texels
    return ribbon;
}

bool AlphaAtlas::ClearIfFull() {
    if (sheets.size() <= maxSheets) return false;
    for (const Sheet& sheet : sheets) glDeleteTextures(1, &sheet.texture);
    sheets.clear();
    ribbon = {};
    return true;
}

}   // namespace engine
