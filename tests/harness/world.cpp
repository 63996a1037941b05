/*
 * Prepares the game's global state for one test, drives it frame by frame and checks what is left
 * at the end. The constructor resets clocks, random numbers, window size and services before it
 * loads managers or a scene, so that these start from the same state. Gestures share one
 * remembered finger position and advance the game through Run.
 */
#include "harness/world.h"

#include <gtest/gtest.h>

#include <set>

#include "game/app/managers.h"
#include "game/data/static.h"
#include "game/services/online/online_service.h"
#include "game/session/check_live_time.h"
#include "game/session/ui_player_infor.h"
#include "harness/test_service.h"
#include "platform/graphics/window.h"
#include "platform/input/touch.h"
#include "platform/io/resources.h"
#include "platform/net/web.h"

// `ownService` is declared before `service`, which reads it when the setup passes none.
World::World(const std::string& scene, WorldSetup setup)
    : ownService(setup.service ? nullptr : std::make_unique<TestService>()),
      service(setup.service ? setup.service : ownService.get()) {
    Scene::Clear();   // restarts the clocks, so that physics steps fall on the same frames in every test
    SeedRandomGenerators(setup.seed);
    Window::Resize(setup.width, setup.height);
    Web::SetFake(Web::Fake{});
    OnlineService::SetEndpoint(service->GameEndpoint());
    CheckLiveTime::canUnlockOrEvolve = false;
    // Popups that open by themselves would cover what a test taps. Their own tests switch them back on.
    CheckLiveTime::isDailyGiftShowed = true;
    Static::flags.useCustomOffers = false;
    if (setup.isStarted) {
        CreateManagers();
        UIPlayerInfor::Instance()->SetCurrentLevel(setup.level);
        UIPlayerInfor::Instance()->SetCurrentModePlay(MODE_PLAY::CAMPAIGN);
    }
    if (!scene.empty()) LoadScene(scene);
}

World::~World() {
    Touch::CancelAll();
    Scene::Clear();
    // Clear has just removed the scene, so whatever these counts still find has leaked.
    EXPECT_EQ(Scene::NodeCount(), 0u);
    EXPECT_EQ(Coroutines::Count(), 0u);
    EXPECT_EQ(Tweens::Count(), 0u);
    Window::Resize(720, 1280);
    Web::SetFake({});
    // The endpoint refers to the service, which may be `ownService` and would then be destroyed
    // right after this body.
    OnlineService::SetEndpoint(nullptr);
    Prefab::ClearCache();
    // Comes last, so that errors logged during the teardown count too.
    CheckErrors();
}

void World::ExpectError(std::string text) { expectedErrors.push_back(std::move(text)); }

void World::CheckErrors() const {
    std::vector<std::string> logged = ErrorsAfter(errorsBefore);
    // A set, so an error that is logged repeatedly is reported once.
    std::set<std::string> unexpected(logged.begin(), logged.end());
    for (const std::string& expected : expectedErrors) {
        auto matches = [&](const std::string& error) { return error.find(expected) != std::string::npos; };
        // Searches all logged errors, not just the remaining ones, so "fuel" and "out of" can both
        // be met by "out of fuel".
        if (std::ranges::none_of(logged, matches)) ADD_FAILURE() << "expected error was not logged: " << expected;
        std::erase_if(unexpected, matches);
    }
    for (const std::string& error : unexpected) ADD_FAILURE() << "unexpected error: " << error;
}

void World::Run(float seconds) {
    // Rounds to whole frames: 0.05 s at 60 frames per second is 3 frames, and less than half a
    // frame runs nothing.
    for (int64_t frame = std::lround(seconds / Time::frame); frame > 0; --frame) {
        Scene::AdvanceFrame();
        Scene::EndFrame();
    }
}

bool World::RunUntil(const std::function<bool()>& condition, float seconds) {
    // Tests the condition before each frame and once more after the last, so even a timeout of 0
    // tests it.
    for (int64_t frame = std::lround(seconds / Time::frame); frame > 0 && !condition(); --frame) Run(Time::frame);
    return condition();
}

void World::LoadScene(const std::string& name) {
    ASSERT_TRUE(Scene::LoadScene(name)) << "scene not found: " << name;
    Run(Time::frame);
    EXPECT_EQ(Scene::SceneName(), name);
}

void World::Press(Vec2 position) {
    finger = position;
    Touch::Press(position);
}

void World::Release() { Touch::Release(); }

void World::DragTo(Vec2 position, float seconds) {
    Vec2 start = finger;
    // At least one frame, so that a drag of 0 s still arrives. Each step interpolates from the
    // fixed start: a drag from x = 0 to 2 in 30 frames is at 1 after 15 and ends exactly at 2.
    int64_t frames = std::max(std::lround(seconds / Time::frame), 1l);
    for (int64_t frame = 1; frame <= frames; ++frame) {
        finger = Lerp(start, position, static_cast<float>(frame) / static_cast<float>(frames));
        Touch::Move(finger);
        Run(Time::frame);
    }
}

void World::Tap(const std::string& node) {
    const Node* found = Scene::Find(node);
    ASSERT_TRUE(found) << "no active node to tap: " << node;
    Tap(found);
}

void World::Tap(const Node* node) {
    // The position is read once, so the finger doesn't follow a node that moves during the tap.
    Press(node->WorldPosition());
    Run(0.05f);
    Release();
    Run(0.05f);
}

void World::OpenWindow() {
    if (Window::IsOpen()) return;
    // The final 0 keeps a driver that the environment already names.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Vec2 size = Window::Size();
    ASSERT_TRUE(Window::Open("Tests", static_cast<int>(size.x), static_cast<int>(size.y)));
}

void World::SaveScreenshot(const std::string& name) {
    OpenWindow();
    std::filesystem::path folder = FindResource("Data/levels.txt").parent_path() / "../../build/pictures";
    std::filesystem::create_directories(folder);
    EXPECT_TRUE(Window::SaveScreenshot(folder / (name + ".png")));
}
