#pragma once

#include "harness/fresh_profile.h"
#include "platform/engine.h"

class TestService;

// Initial settings of a World.
struct WorldSetup {
    uint64_t seed = 1;                // for the random number generators
    int width = 720, height = 1280;   // screen size in pixels
    int level = 1;                    // as if selected in the menus
    TestService* service = nullptr;   // one that outlives the World; by default it has its own
    bool isStarted = true;            // false: nothing is loaded yet, and StartingScene does it all
};

// A headless game on a fresh profile, with the start-up tables loaded, a fixed clock, an empty online service and a
// fake web that never responds. Loads a scene from Resources/Scenes, or starts empty for a test's own nodes. The destructor tears
// everything down and fails the test if a node, coroutine or tween leaks, or if an error was logged that the test
// didn't expect. Prefabs added with Prefab::Add end with it.
//
//     World world("SceneInGame", {.seed = 4});
//     world.Press({0, -3});
//     world.Run(12.5f);
//     EXPECT_TRUE(Scene::Find("Boss"));
//     world.SaveScreenshot("boss-enters");
class World {
public:
    explicit World(const std::string& scene = {}, WorldSetup setup = {});
    ~World();
    World(const World&) = delete;

    // Advances frame by frame for `seconds` of unscaled time.
    void Run(float seconds);
    // Runs until the condition holds. Returns false on timeout.
    bool RunUntil(const std::function<bool()>& condition, float seconds);
    void LoadScene(const std::string& name);

    // Needs harness/test_service.h.
    TestService& Service() { return *service; }

    // Allows logged errors that contain `text`, before or after this call, and fails the test if there is none.
    void ExpectError(std::string text);

    // Presses one finger at a world position. It stays down until Release().
    void Press(Vec2 position);
    void Release();
    // Drags the finger while the game runs.
    void DragTo(Vec2 position, float seconds);
    // Taps a node, given by name or path.
    void Tap(const std::string& node);
    void Tap(const Node* node);

    // For tests that read pixels themselves.
    static void OpenWindow();
    // Renders the current frame to build/pictures/NAME.png. Run() alone renders nothing.
    void SaveScreenshot(const std::string& name);

private:
    void CheckErrors() const;

    const int errorsBefore = ErrorCount();
    std::vector<std::string> expectedErrors;
    FreshProfile profile;
    std::unique_ptr<TestService> ownService;
    TestService* service;
    Vec2 finger;
};
