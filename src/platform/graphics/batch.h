#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

#include "platform/graphics/painter.h"

namespace engine {

// The GPU vertex format.
struct Vertex {
    Vec2 position;         // world space
    Vec2 uv;               // 0 to 1
    uint32_t color;        // premultiplied RGBA; multiplies the texel
    uint32_t addColor;     // RGB; scaled by the texel's alpha and added
    uint32_t sampleMode;   // a packed SampleMode
};

// How the shader samples a texture: as plain colour, or as an SDF that is solid where alpha exceeds the threshold.
struct SampleMode {
    uint8_t threshold = 0;   // in 1/255
    uint8_t sharpness = 0;   // in 1/4; slope of the SDF edge. 0: plain colour
    uint16_t unused = 0;
};
constexpr float maxSdfSharpness = 255 / 4.0f;

// Collects a frame's quads and uploads them at once. Each change of texture or shader program begins a new draw call:
// that costs far less than a shader that can do everything, and does it at every pixel.
class Batch {
public:
    // The view is centred on the world origin.
    static void Begin(Vec2 viewSize);
    static void End();

    static constexpr uint32_t noTexture = ~0u;   // quads in plain colour
    // Selects the texture of the following quads. `size` is in texels, or empty if the texture has no mipmaps.
    static void UseTexture(uint32_t texture, Vec2 size = {}) {
        if (runs.empty() || runs.back().texture != texture) runs.push_back({texture, size, count});
    }
    // Returns four vertices to fill in, in order around the quad.
    static Vertex* AddQuad() {
        if (count + 4 > vertices.size()) Flush();
        count += 4;
        return &vertices[count - 4];
    }

    // Replaces each quad that is still waiting by those that `add` adds for it. Keeps the selected texture.
    static void Replace(const std::function<void(const Vertex* quad)>& add);

    // For benchmarks and tests. Skip builds the vertices but doesn't hand them to the driver.
    enum class Mode { Draw, Skip };
    static void SetMode(Mode mode);
    // The area drawn since Begin, in screens: all of it, and what took the slowest shader program.
    static float Overdraw();
    static float SlowOverdraw();

    // Draw calls since Begin.
    static int DrawCallCount();

private:
    // Consecutive quads with the same texture, up to the first vertex of the next run.
    struct Run {
        uint32_t texture;
        Vec2 textureSize;
        size_t first;
    };
    static void Flush();   // keeps the selected texture

    static std::array<Vertex, 4 * 16384> vertices;   // the limit of 16-bit indices
    static size_t count;
    static std::vector<Run> runs;
};

}   // namespace engine
