#pragma once

#include <vector>

#include "platform/graphics/alpha_atlas.h"
#include "platform/graphics/text_layout.h"

namespace engine {

// Glyph metrics in ems, y up from the baseline.
struct Glyph {
    float advance = 0;
    float dilation = 0;   // added to each side to make it bolder
    Rect bounds;          // of the SDF, which extends beyond the outline

    char32_t codePoint = 0;
    uint32_t face = 0, index = 0;
    mutable AlphaRegion sdf;   // has no texture until first drawn
};

class Glyphs {
public:
    // Glyphs are cached, so the reference stays valid.
    static const Glyph& Find(Typeface typeface, char32_t codePoint);
    // What the font adds to the advance of `left` when `right` follows it, in ems; usually 0 or negative.
    static float Kerning(const Glyph& left, const Glyph& right);

    // In ems. Text is centred vertically by its cap height.
    static float CapHeight(Typeface typeface);

    // Generates any SDFs that these glyphs still lack.
    static void Prepare(const std::vector<TextLayout::PlacedGlyph>& glyphs);
    // After each frame: players' texts may have any character, so their SDFs aren't kept for ever.
    static void LimitMemory();

    // The size at which SDFs are generated, and how far they extend on each side of the outline.
    static constexpr int sdfFontSize = 64;   // texels
    static constexpr int sdfSpread = 10;     // texels
};

}   // namespace engine
