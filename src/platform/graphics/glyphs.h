#pragma once

#include <vector>

#include "platform/graphics/stencils.h"
#include "platform/graphics/text_layout.h"

namespace engine {

// A letter of a typeface, measured in shares of the type's size, y up from the line it stands on.
struct Glyph {
    float advance = 0;
    float thickening = 0;   // how much it is grown on each side
    Box bounds;             // of its field, which reaches beyond the letter

    uint32_t face = 0, index = 0;
    mutable Stencil field;   // without a texture until it is first drawn
};

class Glyphs {
public:
    // Always the same address for the same letter.
    static const Glyph& Find(Typeface typeface, char32_t letter);
    // Of the capitals: texts are centred by them.
    static float CapitalHeight(Typeface typeface);

    // Makes the fields that a text still lacks.
    static void Prepare(const std::vector<TextLayout::Letter>& letters);

    // How far a field reaches on each side of a letter's outline.
    static constexpr int typeSize = 64;   // texels
    static constexpr int reach = 10;      // texels
};

}   // namespace engine
