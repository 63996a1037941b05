#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace engine {

// A decoded picture.
struct Image {
    static constexpr int maxSide = 2048;   // pixels; every device supports textures of this size

    int width = 0, height = 0;
    std::vector<uint8_t> pixels;   // RGBA, not premultiplied, row by row from the top left

    // Reads the bytes of a PNG or JPEG file, which may be hostile. Returns nullopt if they are damaged or too large.
    static std::optional<Image> Decode(std::string_view file);
};

}   // namespace engine
