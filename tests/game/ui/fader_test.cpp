/*
 * Checks screen fades, steering touches and the loading timeout against real scenes. Each test
 * builds a World and moves it on with Run, so a state is only reached after enough simulated
 * seconds. Refs and scene lookups then show which objects survived.
 */
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/ui/create_loading.h"
#include "game/ui/fader_scene.h"
#include "harness/world.h"
#include "platform/graphics/text.h"
#include "platform/input/touch.h"
#include "platform/io/preferences.h"

namespace {

// Looks the controller up anew on each call, because a scene change replaces it. It dereferences
// the result, so a battle scene must be loaded.
GameController& Battle() { return *GameController::Instance(); }

// Only one transition runs at a time, regardless of time scale.
TEST(Fader, LastRequestWins) {
    World world("SceneInGame", {.level = 3});
    FaderScene& fader = FaderScene::Instance();
    Ref<GameController> first = &Battle();
    fader.GotoScreen(SCREEN_NAME::HOME);
    // With the scale at zero, the fade can only advance on unscaled time.
    Time::SetScale(0);
    world.Run(0.3f);
    EXPECT_TRUE(first);
    EXPECT_GT(fader.alpha, 0.3f);
    // Arrives while the first fade is still closing. Battle() below needs a battle scene, so PLAY
    // has to win over HOME.
    fader.GotoScreen(SCREEN_NAME::PLAY);
    world.Run(0.5f);
    EXPECT_FALSE(first);
    EXPECT_EQ(fader.alpha, 1);
    EXPECT_EQ(Time::Scale(), 1);
    Ref<GameController> second = &Battle();
    fader.RestartScene();   // the new scene hasn't faded in yet
    world.Run(0.3f);
    EXPECT_FALSE(second);
    world.Run(1);
    EXPECT_FALSE(fader.isFade);
}

// A finger that comes down while the cover is up steers as soon as it is gone. One that came down on a button doesn't.
TEST(Fader, AnEarlyFingerSteers) {
    for (float pressedAfter : {0.3f, 0.9f, 1.2f}) {   // fading in, opaque, fading out
        World world("HomeScene");
        Preferences::Set("ShowTutorial", 0);
        world.Run(0.5f);
        // This finger is never lifted. It began on a button, so the DragTo below must leave the
        // ship in place.
        world.Press(Scene::Find("Settings")->WorldPosition());
        world.Run(0.1f);
        FaderScene::Instance().GotoScreen(SCREEN_NAME::PLAY);
        world.Run(pressedAfter);
        Touch::Press({0, -4}, 1);
        world.Run(Time::frame);
        EXPECT_FALSE(Touch::SteeringFinger()) << "the cover is still there";
        ASSERT_TRUE(
            world.RunUntil([] { return Scene::SceneName() == "SceneInGame" && Battle().playerShip->moveAble; }, 5));
        const Node* ship = Battle().playerShip->GetNode();
        Vec2 start = ship->WorldPosition();
        world.DragTo({1, 1}, 0.2f);
        EXPECT_EQ(ship->WorldPosition(), start);
        // Steering is relative: from (0, -4) to (1, -3) the finger travels (1, 1), and so does the
        // ship.
        Touch::Move({1, -3}, 1);
        world.Run(0.3f);
        EXPECT_LT(Distance(ship->WorldPosition(), start + Vec2{1, 1}), 0.01f) << "pressed after " << pressedAfter;
        Touch::Release(1);
    }
}

TEST(Fader, AFingerOnTheSplashScreenMaySteerToo) {
    World world("StartingScene");
    for (int frame = 0; frame < 90; ++frame) {
        world.Run(Time::frame);
        if (Scene::SceneName() != "StartingScene") break;
        for (float y = -6; y <= 6; ++y) EXPECT_FALSE(Touch::IsOverCanvas({0, y})) << y << " after frame " << frame;
    }
}

TEST(CreateLoading, TimesOut) {
    World world("SceneInGame", {.level = 3});
    CreateLoading::Instance().InitTimeOut(5);
    CreateLoading::Instance().InitTimeOut(1);   // replaces the first timeout
    world.Run(0.8f);
    EXPECT_TRUE(Scene::Find("Loading(Clone)"));
    world.Run(0.5f);
    EXPECT_FALSE(Scene::Find("Loading(Clone)"));
    EXPECT_EQ(Scene::Find("UICanvas/ToastMessage(Clone)/Plate/Text")->Get<Text>()->text,
              "Cannot connect to server. Please try again later!");
    // Now 5.3 seconds in, a surviving 5-second timeout would have brought up a new toast.
    world.Run(4);
    EXPECT_FALSE(Scene::Find("ToastMessage(Clone)"));
}

}   // namespace
