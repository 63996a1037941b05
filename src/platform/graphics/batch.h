#pragma once

#include <array>
#include <cstdint>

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
    uint8_t textureUnit = 0;
    uint8_t threshold = 0;   // in 1/255
    uint8_t sharpness = 0;   // in 1/4; slope of the SDF edge. 0: plain colour
    uint8_t unused = 0;
};
constexpr float maxSdfSharpness = 255 / 4.0f;

// Collects quads into one draw call for as long as they use at most eight textures.
class Batch {
public:
    // The view is centred on the world origin.
    static void Begin(Vec2 viewSize);
    static void End();

    // Returns the texture unit that the following vertices should use for this texture. May flush.
    static uint8_t TextureUnitOf(uint32_t texture) {
        if (texture == lastTexture) return lastUnit;
        return FindUnit(texture);
    }
    // Returns four vertices to fill in, in order around the quad.
    static Vertex* AddQuad() {
        if (count + 4 > vertices.size()) Flush();
        count += 4;
        return &vertices[count - 4];
    }

    // Drops the quads that are still waiting, because the next one hides them all.
    static void DiscardHidden() { count = 0; }

    // For benchmarks and tests. Skip builds the vertices but doesn't hand them to the driver; MeasureArea also adds up
    // the area that they cover.
    enum class Mode { Draw, Skip, MeasureArea };
    static void SetMode(Mode mode);
    // The area drawn since Begin, in screens.
    static float Overdraw();

    // Draw calls since Begin.
    static int DrawCallCount();

private:
    static uint8_t FindUnit(uint32_t texture);
    static void Flush();   // keeps the texture unit assignments

    static std::array<Vertex, 4 * 16384> vertices;   // the limit of 16-bit indices
    static size_t count;
    static uint32_t lastTexture;
    static uint8_t lastUnit;
};

}   // namespace engine
