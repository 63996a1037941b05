/*
 * Drives the game through its scenes as a player would, from the starting scene to battles,
 * popups, the map and home. Each step works on the screen that the step before left open, so waits
 * and ASSERT checks stand between them: a missing popup ends the test instead of being
 * dereferenced. Battles are flown by a helper that sweeps the ship until a popup opens or time
 * runs out.
 */
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/data/static.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/screens/map/tab_play_mode.h"
#include "game/screens/results/popup_menu_in_game.h"
#include "game/screens/results/popup_victory.h"
#include "game/screens/start/update_version_controller.h"
#include "harness/test_service.h"
#include "harness/world.h"
#include "platform/ui/button.h"

namespace {

template <class Popup>
bool IsOpen() {
    return Scene::Find<Popup>() != nullptr;
}

// Sweeps from side to side, unharmed, until `isOver` or the timeout.
void Fight(World& world, const std::function<bool()>& isOver, float seconds) {
    world.Press({0, -3});
    // `isOver` is checked between drags, so a fight can outlast its end or its timeout by up to
    // one drag of 1.2 s.
    for (float start = Time::RealNow(), side = 1.8f; !isOver() && Time::RealNow() - start < seconds; side = -side) {
        // Set again on each pass, because the game changes this flag itself, for instance when the
        // tutorial's first touch ends.
        GameController::Instance()->playerShip->invulnerable = true;
        world.DragTo({side, -3}, 1.2f);
    }
    world.Release();
}

}   // namespace

// In a minute the first events are due for the server, and in 200 s the first backup.
TEST(StartUp, WaitsForThePlayerWithoutLimit) {
    World world({}, {.isStarted = false});
    world.Service().PoseAsServer();
    world.Service().Publish(R"({"titleData": {"AndroidVersion": "61"}})");
    world.LoadScene("StartingScene");
    ASSERT_TRUE(world.RunUntil([] { return Scene::Find<UpdateVersionController>() != nullptr; }, 4));
    EXPECT_EQ(Static::flags.gameLaunchTime, Static::CurrentTimeInSecond());   // the test's clock stands still
    // 250 s lies beyond both the minute and the 200 s, so both jobs fall due while the popup still
    // waits.
    world.Run(250);
    for (bool isPaused : {true, false}) Scene::NotifyPause(isPaused);
    ASSERT_TRUE(Scene::Find<UpdateVersionController>());
    Scene::Find<UpdateVersionController>()->CloseButton();
    EXPECT_TRUE(world.RunUntil([] { return Scene::SceneName() == "SceneInGame"; }, 4));
}

// A new player's path: level 1, the map, level 2, then back home.
TEST(LongJourney, FirstTwoLevels) {
    World world;
    world.LoadScene("StartingScene");
    ASSERT_TRUE(world.RunUntil([] { return Scene::SceneName() == "SceneInGame"; }, 4));
    Fight(world, IsOpen<PopupVictory>, 180);
    ASSERT_TRUE(IsOpen<PopupVictory>());
    world.Run(6);
    world.SaveScreenshot("journey-1-victory");

    Scene::Find<PopupVictory>()->BackMenu_OnClick();
    ASSERT_TRUE(world.RunUntil([] { return Scene::SceneName() == "HomeScene"; }, 4));
    world.Run(1.5f);
    EXPECT_TRUE(TabPlayMode::IsOpen());   // a battle returns to the map
    world.SaveScreenshot("journey-2-map");

    // The handler's name and argument identify the button for level 2, whatever its place in the
    // map's hierarchy.
    for (Button* level : Scene::Find("UICanvas")->GetAllInChildren<Button>(Node::Filter::Active)) {
        if (level->calls == "Level_OnClick" && level->argument.AsInt() == 2) world.Tap(level->GetNode());
    }
    world.Run(0.5f);
    ASSERT_TRUE(PopupLevelConfirm::IsOpen());
    world.SaveScreenshot("journey-3-level");
    world.Tap("UICanvas/Layers/LevelConfirm(Clone)/Frame/Play");
    ASSERT_TRUE(world.RunUntil([] { return Scene::SceneName() == "SceneInGame"; }, 4));
    // The condition never holds, so this flies the full 12 s and leaves a running battle to pause.
    Fight(
        world, [] { return false; }, 12);
    EXPECT_EQ(GameController::Instance()->currentLevelNumber, 2);
    world.SaveScreenshot("journey-4-battle");

    world.Tap(Scene::Find("UICanvas")->FindDescendant("PauseButton"));
    world.Run(0.5f);
    ASSERT_TRUE(IsOpen<PopupMenuInGame>());
    world.SaveScreenshot("journey-5-pause");
    Scene::Find<PopupMenuInGame>()->Back_MainMenu();
    EXPECT_TRUE(world.RunUntil([] { return Scene::SceneName() == "HomeScene"; }, 4));
    world.Run(1);
}
