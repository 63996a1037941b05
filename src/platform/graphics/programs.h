#pragma once

#include <cstdint>

#include "platform/base/math.h"

namespace engine {

// The shader programs. General can draw any quad. The others do less for each pixel, which makes a renderer without a
// graphics card several times faster.
enum class Program : uint8_t {
    General,
    Fill,            // plain colour
    Picture,         // an unchanged picture
    TintedPicture,   // a picture times one colour
};

// Selects a program for the following draw calls. `tint` is premultiplied RGBA and only matters to TintedPicture.
void UseProgram(Program program, Vec2 viewSize, uint32_t tint);

}   // namespace engine
