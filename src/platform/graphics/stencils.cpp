/*
 * Packs small one-channel images into large shared alpha textures and makes a few plain shapes.
 * Stencils::Add places each piece to the right of the last, starts a new row when the width runs
 * out and a new texture when the height does. The shapes are computed and added when first asked
 * for, then kept.
 */
#include "platform/graphics/stencils.h"

#include <GLES2/gl2.h>

#include <functional>

namespace engine {

namespace {

constexpr int textureSize = 2048;
// Linear filtering reads neighbouring texels, so without a gap pieces would bleed into each other.
constexpr int gap = 1;   // texels between pieces

// Filled in rows from the top; a row is as high as its highest piece.
struct Sheet {
    GLuint texture = 0;
    int x = gap, y = gap, rowHeight = 0;
};
Sheet sheet;

void StartSheet() {
    sheet = {};
    glGenTextures(1, &sheet.texture);
    glBindTexture(GL_TEXTURE_2D, sheet.texture);
    std::vector<uint8_t> empty(size_t(textureSize) * textureSize);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_ALPHA, textureSize, textureSize, 0, GL_ALPHA, GL_UNSIGNED_BYTE, empty.data());
    // The sheet has no mipmaps, and GL's default minifying filter would need them.
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    }
    for (GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
        glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
    }
}

uint8_t Strength(float share) { return static_cast<uint8_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); }

// A square shape; `strength` takes places from -1 to 1. Its outermost texels' middles lie on the edge.
Stencil MakeShape(int size, const std::function<float(Vec2)>& strength) {
    std::vector<uint8_t> values;
    float half = static_cast<float>(size - 1) / 2;
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) values.push_back(Strength(strength(Vec2(x, y) / half - Vec2{1, 1})));
    }
    Stencil piece = Stencils::Add(values, size, size);
    // Moves the box in by half a texel, from the outer texels' borders to their middles. Otherwise
    // filtering would blend the empty gap into the edge, and even Solid would fade there.
    piece.place = piece.place.Grown(-0.5f / textureSize);
    return piece;
}

}   // namespace

// `values` must hold width * height bytes, and neither side may exceed 2046, the sheet less a gap
// on both sides.
Stencil Stencils::Add(const std::vector<uint8_t>& values, int width, int height) {
    if (!sheet.texture) StartSheet();
    if (sheet.x + width + gap > textureSize) {
        sheet.x = gap;
        sheet.y += sheet.rowHeight + gap;
        sheet.rowHeight = 0;
    }
    // A full sheet stays in use for what it holds.
    if (sheet.y + height + gap > textureSize) StartSheet();
    glBindTexture(GL_TEXTURE_2D, sheet.texture);
    // Rows are packed without padding. With GL's default of 4, a row of 5 bytes would be read as 8
    // and the picture would be skewed.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, sheet.x, sheet.y, width, height, GL_ALPHA, GL_UNSIGNED_BYTE, values.data());
    Stencil piece{sheet.texture, {Vec2(sheet.x, sheet.y), Vec2(sheet.x + width, sheet.y + height)}};
    for (Vec2* corner : {&piece.place.min, &piece.place.max}) *corner = *corner / textureSize;
    sheet.x += width + gap;
    sheet.rowHeight = std::max(sheet.rowHeight, height);
    return piece;
}

const Stencil& Stencils::Solid() {
    static const Stencil stencil = MakeShape(4, [](Vec2) { return 1.0f; });
    return stencil;
}

const Stencil& Stencils::Disc() {
    // The corners lie further than 1 from the middle; Strength clamps their negative values to 0.
    static const Stencil stencil = MakeShape(128, [](Vec2 place) { return 1 - place.Length(); });
    return stencil;
}

const Stencil& Stencils::Band() {
    static const Stencil stencil = MakeShape(64, [](Vec2 place) { return 1 - std::abs(place.y); });
    return stencil;
}

const Stencil& Stencils::Light() {
    static const Stencil stencil = MakeShape(128, [](Vec2 place) {
        float left = std::max(1 - place.Length(), 0.0f);
        // Squaring makes the slope level out at the rim, so no edge shows. Dividing by 1.6 brings
        // the middle to 1; halfway out it is about 0.2.
        return left * left * (1 + 0.6f * left) / 1.6f;
    });
    return stencil;
}

}   // namespace engine
