#include "battle/game_controller.h"
#include "core/player_prefs_c.h"
#include "player/ship_controller.h"
#include "world.h"

namespace {

GameController& Battle() { return *GameController::Instance(); }

// From side to side below the enemies, until something holds.
bool FlyUntil(World& world, const std::function<bool()>& condition, float seconds) {
    for (float side = 1.8f; seconds > 0 && !condition(); side = -side, seconds -= 1.5f) world.MoveTo({side, -3}, 1.5f);
    return condition();
}

TEST(Battle, FirstLevelTeachesAndIsWon) {
    World world("SceneInGame");
    ShipController& ship = *Battle().playerShip;
    world.Run(0.1f);
    EXPECT_TRUE(Battle().showTutorial);
    ASSERT_TRUE(world.RunUntil([&] { return ship.moveAble; }, 8));
    world.Run(2);
    EXPECT_TRUE(Battle().enemies.empty());   // nobody comes before the first touch
    EXPECT_TRUE(ship.invulnerable);

    world.Press({0, -3});
    world.Run(1);
    EXPECT_FALSE(Battle().enemies.empty());
    EXPECT_FALSE(ship.invulnerable);
    EXPECT_TRUE(Battle().waveTiming);
    EXPECT_GT(Battle().waveTimer, 0);
    EXPECT_EQ(PlayerPrefsC::GetInt("ShowTutorial", 1), 0);

    ASSERT_TRUE(FlyUntil(
        world, [] { return Battle().isWinLevel; }, 400));
    EXPECT_TRUE(Battle().gameOver && Battle().isWon);
    EXPECT_GT(Battle().collectedGold, 0);
    EXPECT_EQ(Battle().currentWaveIndex, static_cast<int>(Battle().waveLists.size()));
}

TEST(Battle, LostShipAsksForARevive) {
    World world("SceneInGame", {.level = 3});
    ASSERT_TRUE(world.RunUntil([] { return Battle().waveTiming; }, 8));
    Battle().playerShip->ShipGetHit();
    world.Run(3);
    EXPECT_FALSE(Battle().isWon);
    Battle().playerShip->Revive();
    world.Run(1.5f);
    EXPECT_FALSE(Battle().playerShip->isDead);
    EXPECT_TRUE(Battle().waveTiming);   // the same wave goes on
}

}   // namespace
