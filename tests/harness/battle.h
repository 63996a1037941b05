#pragma once

#include "game/battle/hud/ui_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/player/pickups/item_ui.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/session/ui_player_infor.h"
#include "harness/empty_battle.h"
#include "harness/player.h"
#include "platform/input/touch.h"

// The real ship in an empty battle, with a new player's save.
struct BattleTest : PlayerTest {
    void SetUp() override {
        PlayerTest::SetUp();
        Node::Create("Player")->Add<UIPlayerInfor>();
        Instantiate("UI/Battle/Display");
        ship = Instantiate("Prefabs/Others/PlayerShip")->Get<ShipController>();
        battle = Node::Create("Battle")->Add<QuietBattle>();
    }
    void TearDown() override {
        Touch::CancelAll();
        Run(0.05f);
        PlayerTest::TearDown();
    }
    // Plays the fly-in, after which the ship fires.
    void FlyIn(int evolve = 0, int level = 1) {
        Run(0.1f);
        ship->SetupShip(0, level, evolve);
        ship->currentShip->PlayFlyinAnimation();
        Run(1.7f);
        ASSERT_EQ(battle->levelsStarted, 1);
    }
    static void Run(float seconds) {
        for (long frames = std::lround(seconds * 60); frames > 0; --frames) Scene::AdvanceFrame();
    }
    // Runs while the condition holds, for a minute at most. Returns the elapsed seconds.
    template <class Condition>
    static float TimeWhile(Condition condition) {
        int frames = 0;
        for (; condition() && frames < 3600; ++frames) Scene::AdvanceFrame();
        return static_cast<float>(frames) / 60;
    }

    QuietBattle* battle = nullptr;
    ShipController* ship = nullptr;
};
