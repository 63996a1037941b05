#include "harness/world.h"

#include <gtest/gtest.h>

#include "game/app/managers.h"
#include "game/session/ui_player_infor.h"
#include "platform/base/random.h"
#include "platform/graphics/window.h"
#include "platform/input/touch.h"
#include "platform/io/resources.h"
#include "platform/net/web.h"

World::World(const std::string& scene, WorldSetup setup) {
    Random::rules = Random(setup.seed);
    Random::looks = Random(setup.seed + 1);
    Window::Resize(setup.width, setup.height);
    Web::Use(Web::StandIn{});
    MakeManagers();
    UIPlayerInfor::Instance()->SetCurrentLevel(setup.level);
    UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::CAMPAIGN);
    if (!scene.empty()) LoadScene(scene);
}

World::~World() {
    Touch::LoseAll();
    Stage::Clear();
    EXPECT_EQ(Stage::NodeCount(), 0u);
    EXPECT_EQ(Routines::Count(), 0u);
    EXPECT_EQ(Tweens::Count(), 0u);
    Window::Resize(720, 1280);
    Web::Use({});
}

void World::Run(float seconds) {
    for (int64_t frame = std::lround(seconds / Time::frame); frame > 0; --frame) {
        Stage::AdvanceFrame();
        Stage::EndFrame();
    }
}

bool World::RunUntil(const std::function<bool()>& condition, float seconds) {
    for (int64_t frame = std::lround(seconds / Time::frame); frame > 0 && !condition(); --frame) Run(Time::frame);
    return condition();
}

void World::LoadScene(const std::string& name) {
    ASSERT_TRUE(Stage::LoadScene(name)) << "scene not found: " << name;
    Run(Time::frame);
    EXPECT_EQ(Stage::SceneName(), name);
}

void World::Press(Vec2 position) {
    finger = position;
    Touch::Press(position);
}

void World::Lift() { Touch::Lift(); }

void World::MoveTo(Vec2 position, float seconds) {
    Vec2 start = finger;
    int64_t frames = std::max(std::lround(seconds / Time::frame), 1l);
    for (int64_t frame = 1; frame <= frames; ++frame) {
        finger = Mix(start, position, static_cast<float>(frame) / static_cast<float>(frames));
        Touch::Move(finger);
        Run(Time::frame);
    }
}

void World::Tap(const std::string& node) {
    const Node* found = Stage::Find(node);
    ASSERT_TRUE(found) << "no active node to tap: " << node;
    Tap(found);
}

void World::Tap(const Node* node) {
    Press(node->Position());
    Run(0.05f);
    Lift();
    Run(0.05f);
}

void World::OpenWindow() {
    if (Window::IsOpen()) return;
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Vec2 size = Window::Size();
    ASSERT_TRUE(Window::Open("Tests", static_cast<int>(size.x), static_cast<int>(size.y)));
}

void World::SavePicture(const std::string& name) {
    OpenWindow();
    std::filesystem::path folder = FindResource("Data/levels.txt").parent_path() / "../../build/pictures";
    std::filesystem::create_directories(folder);
    EXPECT_TRUE(Window::SavePicture(folder / (name + ".png")));
}
