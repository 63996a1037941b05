#include <gtest/gtest.h>

#include "harness/world.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/window.h"
#include "platform/io/resources.h"
#include "platform/scene/prefab.h"

namespace {

constexpr size_t width = 720, height = 1280;   // pixels

// Both measures of a pixel run from 0 to 1.
float Luma(const uint8_t* pixel) { return (0.299f * pixel[0] + 0.587f * pixel[1] + 0.114f * pixel[2]) / 255; }

// Linear light, from which WCAG computes contrast.
float Luminance(const uint8_t* pixel) {
    static const std::array<float, 256> linear = [] {
        std::array<float, 256> table{};
        for (size_t index = 0; index < table.size(); ++index) {
            const float value = static_cast<float>(index) / 255;
            table[index] = value <= 0.04045f ? value / 12.92f : std::pow((value + 0.055f) / 1.055f, 2.4f);
        }
        return table;
    }();
    return 0.2126f * linear[pixel[0]] + 0.7152f * linear[pixel[1]] + 0.0722f * linear[pixel[2]];
}

// The mean of the brightest square block in a screenshot. Stars average out.
float BrightestPatch(const std::vector<uint8_t>& pixels, size_t side, float (*measure)(const uint8_t*)) {
    std::vector<float> blocks(width / side * height / side);
    for (size_t index = 0; index < width * height; ++index)
        blocks[index / width / side * (width / side) + index % width / side] += measure(&pixels.at(index * 4));
    return std::ranges::max(blocks) / static_cast<float>(side * side);
}

// The mean of the smallest enemy shot inside its dark outline: the rim and the core.
float ShotLuminance() {
    constexpr float radius = 11.5f;   // pixels
    World world;
    World::OpenWindow();
    Node::Create("Shot")->Add<Sprite>()->SetPicture("Bullets/Enemies/EnemyBullet/body");
    const std::vector<uint8_t> pixels = Window::CaptureScreenshot();
    float sum = 0, count = 0;
    for (size_t index = 0; index < width * height; ++index) {
        const size_t row = index / width;
        const Vec2 position{static_cast<float>(index % width), static_cast<float>(row)};
        if (Distance(position, Vec2{width - 1, height - 1} / 2) > radius) continue;
        sum += Luminance(&pixels.at(index * 4));
        ++count;
    }
    return sum / count;
}

}   // namespace

// Enemy shots must stand out against every part of every map.
TEST(LongBackgrounds, StayDarkAlongTheirWholeLength) {
    const float shot = ShotLuminance();
    for (const std::string& file : ListResources("Prefabs/Maps")) {
        const std::string name = std::filesystem::path(file).stem();
        if (name == "Base") continue;
        World world;
        World::OpenWindow();
        Node* map = Instantiate("Prefabs/Maps/" + name);
        map->Child("Dust")->SetActive(false);
        float luminance = 0;
        for (int screen = 0; screen < 3; ++screen) {
            world.Run(41);   // the landmarks move on by one screen
            const std::vector<uint8_t> pixels = Window::CaptureScreenshot();
            const float brightest = BrightestPatch(pixels, 8, Luma);
            EXPECT_LE(brightest, 0.39f) << name;
            EXPECT_GT(brightest, 0.2f) << name << " shows nothing";
            luminance = std::max(luminance, BrightestPatch(pixels, 16, Luminance));
        }
        const float contrast = (shot + 0.05f) / (luminance + 0.05f);
        RecordProperty(name, std::to_string(contrast));
        EXPECT_GE(contrast, 3.5f) << name;
    }
}
