/*
 * Checks the components that adapt screens to a device's shape, and one that switches off particle
 * effects. The layout tests create a world with the wanted screen size first, then instantiate a
 * prefab and compare positions, sizes and scales with a table. The particle test calls its fix
 * directly.
 */
#include <gtest/gtest.h>

#include "game/battle/effects/fix_particle.h"
#include "game/core/screen_fitting.h"
#include "harness/world.h"
#include "platform/graphics/particles.h"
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
        // strip is the expected top offset of the header, and backdrop the expected backdrop
        // width. From 9:16 to 3:4 the screen is a third wider for its height, and so the backdrop
        // grows from 720 to 960.
        float strip, backdrop;   // canvas units
    } cases[] = {{1080, 1920, 0, 720}, {1080, 2340, 48.36f, 720}, {1536, 2048, 0, 960}};
    for (const auto& [width, height, strip, backdrop] : cases) {
        World world({}, {.width = width, .height = height});
        Node* screen = MakeScreen();
        // No frame has run yet, so the layouts are computed here before they are read.
        Layout::UpdateAll();
        EXPECT_NEAR(*screen->Child("Header")->Get<Layout>()->top, strip, 0.01f) << height;
        EXPECT_NEAR(screen->Child("Backdrop")->Get<Layout>()->Size().x, backdrop, 0.5f) << height;
    }
}

TEST(ScreenFittingTest, PanelFollowsTheDevice) {
    const struct {
        int height;
        // On the two taller screens the camera size fits 6 minus height over width: 1920 / 1080 is
        // 1.78 and gives 4.22, 2160 / 1080 is 2 and gives 4. The scale 1.125 is 2160 / 1920.
        float match, cameraSize, scale;
    } cases[] = {{1800, 1, 5, 1}, {1920, 0.78f, 4.22f, 1}, {2160, 1, 4, 1.125f}};
    for (const auto& [height, match, cameraSize, scale] : cases) {
        World world({}, {.width = 1080, .height = height});
        Json json = Json::Parse(R"({"CanvasFollowDevice1": {"IsUseCame": true, "MaxCamSize": 6}})");
        Node* panel = Prefab::Read(json, "a panel")->Instantiate();
        EXPECT_NEAR(panel->Get<CanvasFollowDevice1>()->Match(), match, 0.01f) << height;
        EXPECT_NEAR(panel->Get<CanvasFollowDevice1>()->CameraSize(), cameraSize, 0.01f) << height;
        EXPECT_NEAR(panel->LocalScale().x, scale, 0.01f) << height;
    }
}

TEST(FixParticleTest, SwitchesOffOnlyTails) {
    World world;
    Json json = Json::Parse(R"({"FixParticle": {}, "children": [
        {"name": "Body", "Particles": {"pictures": ["Display/dial_fill"]}},
        {"name": "Duoi1", "Particles": {"pictures": ["Display/dial_fill"]}, "children": [
            {"name": "Sparks", "Particles": {"pictures": ["Display/dial_fill"]}}]}]})");
    Node* effect = Prefab::Read(json, "an effect")->Instantiate();
    effect->Get<FixParticle>()->Fix();
    // Sparks has an ordinary name but sits below Duoi1, so it must go off with its parent.
    for (auto [path, isOn] : {std::pair{"Body", true}, {"Duoi1", false}, {"Duoi1/Sparks", false}})
        EXPECT_EQ(effect->Child(path)->Get<Particles>()->IsActiveAndEnabled(), isOn) << path;
}

}   // namespace
