#include <gtest/gtest.h>

#include "harness/world.h"
#include "platform/graphics/window.h"
#include "platform/io/resources.h"
#include "platform/scene/prefab.h"

namespace {

// The brightest 8 x 8 block of a 720 x 1280 screenshot, as luma from 0 to 1. Stars and dust average out.
float BrightestPatch(const std::vector<uint8_t>& pixels) {
    constexpr size_t width = 720, height = 1280, side = 8;
    std::vector<float> blocks(width / side * height / side);
    for (size_t index = 0; index < width * height; ++index) {
        const uint8_t* pixel = &pixels.at(index * 4);
        blocks[index / width / side * (width / side) + index % width / side] +=
            0.299f * pixel[0] + 0.587f * pixel[1] + 0.114f * pixel[2];
    }
    return std::ranges::max(blocks) / (side * side * 255);
}

}   // namespace

// Enemy shots must stand out against every part of every map.
TEST(LongBackgrounds, StayDarkAlongTheirWholeLength) {
    for (const std::string& file : ListResources("Prefabs/Maps")) {
        const std::string name = std::filesystem::path(file).stem();
        if (name == "Base") continue;
        World world;
        World::OpenWindow();
        Node* map = Instantiate("Prefabs/Maps/" + name);
        map->Child("Dust")->SetActive(false);
        for (int screen = 0; screen < 3; ++screen) {
            world.Run(41);   // the landmarks move on by one screen
            const float brightest = BrightestPatch(Window::CaptureScreenshot());
            EXPECT_LE(brightest, 0.39f) << name;
            EXPECT_GT(brightest, 0.2f) << name << " shows nothing";
        }
    }
}
