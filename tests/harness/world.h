#pragma once

#include "harness/fresh_profile.h"
#include "platform/engine.h"

// What a test's game starts with. Rooms add what their tests want to set.
struct WorldSetup {
    uint64_t seed = 1;                // of all chance
    int width = 720, height = 1280;   // pixels of the screen
    int level = 1;                    // that the menus have chosen
};

// A running game without a screen: a scene from Resources/Scenes on a fresh profile, with the tables that start-up
// reads, at a known time, or an empty one for a test's own nodes. The web stays silent. It takes everything down at its
// end, and fails the test when something is left.
//
//     World world("SceneInGame", {.seed = 4});
//     world.Press({0, -3});
//     world.Run(12.5f);
//     EXPECT_TRUE(Stage::Find("Boss"));
//     world.SavePicture("boss-enters");
class World {
public:
    explicit World(const std::string& scene = {}, WorldSetup setup = {});
    ~World();
    World(const World&) = delete;

    // In seconds of real time, which passes frame by frame here too.
    void Run(float seconds);
    // At most so long. False if the condition never held.
    bool RunUntil(const std::function<bool()>& condition, float seconds);
    void LoadScene(const std::string& name);

    // One finger, in places of the world. It stays down until it is lifted.
    void Press(Vec2 place);
    void Lift();
    // Moves the finger while the game runs on.
    void MoveTo(Vec2 place, float seconds);
    // Puts it on a node, by name or path, and lifts it again.
    void Tap(const std::string& node);
    void Tap(const Node* node);

    // For tests that look at pictures themselves.
    static void OpenWindow();
    // Draws what stands and writes build/pictures/NAME.png. Nothing is drawn without it.
    void SavePicture(const std::string& name);

private:
    FreshProfile profile;
    Vec2 finger;
};
