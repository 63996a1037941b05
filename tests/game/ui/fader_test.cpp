#include "game/battle/modes/game_controller.h"
#include "game/ui/create_loading.h"
#include "game/ui/fader_scene.h"
#include "harness/world.h"
#include "platform/graphics/text.h"

namespace {

GameController& Battle() { return *GameController::Instance(); }

// Only one transition runs at a time, regardless of time scale.
TEST(Fader, LastRequestWins) {
    World world("SceneInGame", {.level = 3});
    FaderScene& fader = FaderScene::Instance();
    Ref<GameController> first = &Battle();
    fader.GotoScreen(SCREEN_NAME::HOME);
    Time::SetScale(0);
    world.Run(0.3f);
    EXPECT_TRUE(first);
    EXPECT_GT(fader.alpha, 0.3f);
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

TEST(CreateLoading, TimesOut) {
    World world("SceneInGame", {.level = 3});
    CreateLoading::Instance().InitTimeOut(5);
    CreateLoading::Instance().InitTimeOut(1);   // replaces the first timeout
    world.Run(0.8f);
    EXPECT_TRUE(Scene::Find("Loading(Clone)"));
    world.Run(0.5f);
    EXPECT_FALSE(Scene::Find("Loading(Clone)"));
    EXPECT_EQ(Scene::Find("UICanvas/ToastMessage(Clone)/Text")->Get<Text>()->text,
              "Cannot connect to server. Please try again later!");
    world.Run(4);
    EXPECT_FALSE(Scene::Find("ToastMessage(Clone)"));
}

}   // namespace
