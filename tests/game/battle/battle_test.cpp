/*
 * Plays real battles in the game scene and checks their rules: tutorial, rewards, revival,
 * restart, backgrounds and resource use. A test creates a World, lets the wave timer start, then
 * steers the ship or calls the controller directly to force a win or a death. Game state such as
 * gold and the current level outlives a scene load within one World, and several tests depend on
 * that. The last test repeats battles and compares resource counts with those of an earlier one.
 */
#include <malloc.h>

#include "game/battle/effects/bg_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/core/player_prefs_c.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/screens/results/popup_die_count_down.h"
#include "game/session/ui_player_infor.h"
#include "harness/world.h"
#include "platform/audio/audio_source.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/window.h"
#include "platform/io/resources.h"

namespace {

// Dereferences the instance unchecked, so a battle scene must be loaded before the first call.
GameController& Battle() { return *GameController::Instance(); }

// Sweeps from side to side below the enemies until the condition holds.
bool FlyUntil(World& world, const std::function<bool()>& condition, float seconds) {
    // The budget shrinks by the length of each drag instead of being read from a clock: 400 s
    // allow at most 267 drags. The condition is tested between drags, and once more on return, for
    // the case that the last drag fulfilled it. The ship isn't protected here.
    for (float side = 1.8f; seconds > 0 && !condition(); side = -side, seconds -= 1.5f) world.DragTo({side, -3}, 1.5f);
    return condition();
}

TEST(Battle, FirstLevelTutorialAndWin) {
    World world("SceneInGame");
    ShipController& ship = *Battle().playerShip;
    world.Run(0.1f);
    EXPECT_TRUE(Battle().showTutorial);
    ASSERT_TRUE(world.RunUntil([&] { return ship.moveAble; }, 8));
    world.Run(2);
    EXPECT_TRUE(Battle().Enemies().empty());   // no enemies before the first touch
    EXPECT_TRUE(ship.invulnerable);

    world.Press({0, -3});
    world.Run(1);
    EXPECT_FALSE(Battle().Enemies().empty());
    EXPECT_FALSE(ship.invulnerable);
    EXPECT_TRUE(Battle().waveTiming);
    EXPECT_GT(Battle().waveTimer, 0);
    EXPECT_EQ(PlayerPrefsC::GetInt("ShowTutorial", 1), 0);

    ASSERT_TRUE(FlyUntil(
        world, [] { return Battle().isWinLevel(); }, 400));
    EXPECT_TRUE(Battle().gameOver() && Battle().isWon());
    EXPECT_GT(Battle().collectedGold, 0);
    EXPECT_EQ(Battle().currentWaveIndex, static_cast<int>(Battle().Waves().size()));
}

TEST(Battle, LevelRewardIsPaidOnFirstWinOnly) {
    World world("SceneInGame", {.level = 3});
    const int reward = Formula::LevelReward(3, false);   // as the map promises
    // Both passes share one World, so the second win meets the save that the first one left.
    for (bool isFirstWin : {true, false}) {
        ASSERT_TRUE(world.RunUntil([] { return Battle().waveTiming; }, 8));
        // Read right before the win, so that gold from earlier in the loop doesn't count towards
        // the reward.
        int before = Save().Gold();
        Battle().LevelWin();
        world.Run(1);
        EXPECT_EQ(Save().Gold() - before, isFirstWin ? reward : 0);
        world.LoadScene("SceneInGame");
    }
}

TEST(Battle, DeathOffersRevive) {
    World world("SceneInGame", {.level = 3});
    ASSERT_TRUE(world.RunUntil([] { return Battle().waveTiming; }, 8));
    Battle().playerShip->ShipGetHit();
    world.Run(3);
    EXPECT_FALSE(Battle().isWon());
    Scene::Find<PopupDieCountDown>()->CrystalRevive();   // free in this level
    world.Run(1.5f);
    EXPECT_FALSE(Battle().playerShip->isDead);
    EXPECT_TRUE(Battle().waveTiming);   // the same wave continues
}

TEST(Battle, Restart) {
    World world("SceneInGame", {.level = 3});
    world.Press({0, -3});
    FlyUntil(
        world, [] { return Battle().currentWaveIndex == 1; }, 60);
    Battle().RestartGame();
    EXPECT_TRUE(Battle().Enemies().empty() && Battle().Items().empty());
    ASSERT_TRUE(world.RunUntil([] { return Battle().waveTiming; }, 8));
    EXPECT_EQ(Battle().currentWaveIndex, 0);
    // Equality shows that the restart neither kept old enemies nor spawned the first wave twice.
    EXPECT_EQ(Battle().Enemies().size(), Battle().Waves()[0].enemies.size());
    Battle().playerShip->invulnerable = true;   // FlyUntil doesn't dodge
    EXPECT_TRUE(FlyUntil(
        world, [] { return Battle().currentWaveIndex == 1; }, 60));
}

// The background changes every eight levels; early levels have fixed ones.
TEST(Battle, BackgroundFollowsLevel) {
    World world;
    // The order matters. Level 9 expects map 3 after map 2, but map 2 after map 1: a new block of
    // eight levels moves on from the map shown before. Level 16 shares its block with 9 and keeps
    // map 3.
    for (auto [level, map] : {std::pair(4, 1), {8, 2}, {9, 3}, {16, 3}, {17, 4}, {3, 1}, {9, 2}}) {
        UIPlayerInfor::Instance()->SetCurrentLevel(level);
        world.LoadScene("SceneInGame");
        world.Run(0.1f);
        EXPECT_EQ(BGInGame::Instance()->CurrentMapId(), map) << "level " << level;
    }
}

TEST(Battle, BackgroundCoversAResizedWindow) {
    World world("SceneInGame");
    world.Run(0.1f);
    for (auto [width, height] : {std::pair(1280, 720), {720, 1680}}) {
        Window::Resize(width, height);
        world.Run(0.1f);
        auto sprites = BGInGame::Instance()->GetNode()->GetAllInChildren<Sprite>(Node::Filter::Active);
        auto nebula = std::ranges::find_if(sprites, &Sprite::tiled);
        ASSERT_NE(nebula, sprites.end());
        // The sprite's upper right corner in world space must reach half the camera's size, which
        // takes the view to be centred on the origin.
        const Vec2 corner = (*nebula)->GetNode()->ToWorld((*nebula)->Bounds().max);
        EXPECT_GE(corner.x, Camera::Size().x / 2) << width;
        EXPECT_GE(corner.y, Camera::Size().y / 2) << width;
    }
}

// Resource counts just after a battle starts.
struct Snapshot {
    // `memory` is the number of bytes that malloc has handed out and not got back.
    size_t components, coroutines, tweens, sounds, memory;

    static Snapshot Take() {
        size_t sounds = 0;
        for (AudioSource* source : Scene::FindAll<AudioSource>()) sounds += source->IsPlaying();
        return {Scene::SceneRoot()->GetAllInChildren<Component>().size(), Coroutines::Count(), Tweens::Count(), sounds,
                mallinfo2().uordblks};
    }
};

TEST(Battle, FiftyBattlesDoNotLeak) {
    World world;
    UIPlayerInfor::Instance()->SetCurrentLevel(3);
    // Separate from the gameplay generator, which is reseeded for every battle, so the flight
    // times below still vary from battle to battle.
    Random random(7);
    // A prefab stays cached from its first use, which for a random drop or its effect may come in any battle.
    for (const char* folder : {"Prefabs/Items", "Prefabs/Effects", "Prefabs/Bullets"}) {
        for (const std::string& path : ListResources(folder)) Prefab::Load(path.substr(0, path.rfind('.')));
    }
    std::optional<Snapshot> tenth;
    for (int count = 1; count <= 50; ++count) {
        // The same seed gives each battle the same start, without which the counts couldn't be
        // compared.
        Random::gameplay = Random(1);
        world.LoadScene("SceneInGame");
        world.Run(0.5f);
        Snapshot now = Snapshot::Take();
        // The first nine battles may fill caches; from the tenth on, counts must hold still.
        if (count == 10) tenth = now;
        if (tenth) {
            // A hoarder replaces a random creep, so the pool may hold one creep more or less.
            EXPECT_NEAR(static_cast<double>(now.components), static_cast<double>(tenth->components), 20) << count;
            EXPECT_EQ(now.coroutines, tenth->coroutines);
            EXPECT_EQ(now.tweens, tenth->tweens);
            EXPECT_EQ(now.sounds, tenth->sounds);
            // Sound variations load on first use, and analytics keep their last 200 events.
            EXPECT_NEAR(static_cast<double>(now.memory), static_cast<double>(tenth->memory), 400'000);
        }
        // Leave the battle while it is running, lost, paused or won.
        world.Press({0, -3});
        // The time is rounded up to whole drags: 4 s become three drags, or 4.5 s.
        FlyUntil(
            world, [] { return false; }, random.Float(1, 9));
        // Battles 1, 2 and 3 are lost, paused and won, the fourth is left running, and so on in
        // turn. The next scene load has to clean up after each of these states.
        if (count % 4 == 1) Battle().playerShip->ShipGetHit();
        if (count % 4 == 2) Time::SetScale(0);
        if (count % 4 == 3) Battle().GameWin();
        world.Run(random.Float(0, 4));
        world.Release();
    }
}

}   // namespace
