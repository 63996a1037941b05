#include <gtest/gtest.h>

#include "game/core/screen_fitting.h"
#include "harness/world.h"
#include "platform/ui/layout.h"

namespace {

Node* MakeScreen() {
    return Prefab::Read(Json::Parse(R"({"Canvas": {}, "children": [
        {"name": "Backdrop", "tag": "BGImage", "Layout": {}, "Sprite": {"picture": "Menu/Backdrops/space"}},
        {"name": "Header", "Layout": {"top": 0, "left": 0, "right": 0, "height": 136}, "NotchFix": {}},
        {"name": "Fitting", "FixCamera": {}}]})"),
                        "a screen")
        ->Instantiate();
}

TEST(ScreenFittingTest, AdaptsToAspectRatio) {
    const struct {
        int width, height;
        float strip, backdrop;   // canvas units
    } cases[] = {{1080, 1920, 0, 720}, {1080, 2340, 48.36f, 720}, {1536, 2048, 0, 960}};
    for (const auto& [width, height, strip, backdrop] : cases) {
        World world({}, {.width = width, .height = height});
        Node* screen = MakeScreen();
        Layout::UpdateAll();
        EXPECT_NEAR(*screen->Child("Header")->Get<Layout>()->top, strip, 0.01f) << height;
        EXPECT_NEAR(screen->Child("Backdrop")->Get<Layout>()->Size().x, backdrop, 0.5f) << height;
    }
}

}   // namespace
