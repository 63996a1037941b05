#include "game/battle/modes/game_controller.h"
#include "game/screens/home/ui_home_controller.h"
#include "game/screens/map/popup_level_confirm.h"
#include "game/screens/map/tab_play_mode.h"
#include "game/screens/results/popup_menu_in_game.h"
#include "game/screens/results/popup_victory.h"
#include "harness/world.h"
#include "platform/ui/button.h"

namespace {

template <class Popup>
bool IsOpen() {
    return Stage::Find<Popup>() != nullptr;
}

// Sweeps from side to side until `isOver` or the timeout.
void Fight(World& world, const std::function<bool()>& isOver, float seconds) {
    world.Press({0, -3});
    for (float start = Time::RealNow(), side = 1.8f; !isOver() && Time::RealNow() - start < seconds; side = -side) {
        world.MoveTo({side, -3}, 1.2f);
    }
    world.Lift();
}

}   // namespace

// A new player's path: level 1, the map, level 2, then back home.
TEST(Journey, FirstTwoLevels) {
    World world;
    world.LoadScene("StartingScene");
    ASSERT_TRUE(world.RunUntil([] { return Stage::SceneName() == "SceneInGame"; }, 4));
    Fight(world, IsOpen<PopupVictory>, 180);
    ASSERT_TRUE(IsOpen<PopupVictory>());
    world.Run(6);
    world.SavePicture("journey-1-victory");

    Stage::Find<PopupVictory>()->BackMenu_OnClick();
    ASSERT_TRUE(world.RunUntil([] { return Stage::SceneName() == "HomeScene"; }, 4));
    world.Run(1.5f);
    EXPECT_TRUE(TabPlayMode::IsOpen());   // a battle returns to the map
    world.SavePicture("journey-2-map");

    for (Button* level : Stage::Find("UICanvas")->AllBelow<Button>(Node::Which::Active)) {
        if (level->calls == "Level_OnClick" && level->with.AsWhole() == 2) world.Tap(level->GetNode());
    }
    world.Run(0.5f);
    ASSERT_TRUE(PopupLevelConfirm::IsOpen());
    world.SavePicture("journey-3-level");
    world.Tap("UICanvas/Layers/LevelConfirm(Clone)/Frame/Play");
    ASSERT_TRUE(world.RunUntil([] { return Stage::SceneName() == "SceneInGame"; }, 4));
    Fight(
        world, [] { return false; }, 12);
    EXPECT_EQ(GameController::Instance()->currentLevelNumber, 2);
    world.SavePicture("journey-4-battle");

    world.Tap(Stage::Find("UICanvas")->FindBelow("PauseButton"));
    world.Run(0.5f);
    ASSERT_TRUE(IsOpen<PopupMenuInGame>());
    world.SavePicture("journey-5-pause");
    Stage::Find<PopupMenuInGame>()->Back_MainMenu();
    EXPECT_TRUE(world.RunUntil([] { return Stage::SceneName() == "HomeScene"; }, 4));
    world.Run(1);
}
