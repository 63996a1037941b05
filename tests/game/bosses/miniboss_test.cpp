#include "game/battle/player/ship_controller.h"
#include "game/bosses/framework/hit_box.h"
#include "game/bosses/minibosses/coral_bullets.h"
#include "game/bosses/minibosses/water_ball_spawner.h"
#include "game/data/static.h"
#include "harness/arena.h"
#include "harness/bot.h"

namespace {

std::vector<HitBox*> OpenHitBoxes(const BaseEnemy& boss) {
    std::vector<HitBox*> boxes = boss.GetNode()->GetAllInChildren<HitBox>();
    std::erase_if(boxes, [](const HitBox* box) { return !box->CanBeHurt(); });
    return boxes;
}

struct MinibossTest : testing::Test, Arena {
    BaseEnemy* SpawnAndWait(const std::string& name) {
        BaseEnemy* boss = Spawn(name);
        EXPECT_TRUE(world.RunUntil([&] { return !OpenHitBoxes(*boss).empty(); }, 5));
        return boss;
    }
    static void Enrage(BaseEnemy& boss) { boss.TakeDamage(boss.health.maxHealth * 0.55f); }
    long CountShots(const std::string& name) const {
        return std::ranges::count_if(battle->EnemyBullets(),
                                     [&](const Bullet* shot) { return shot->GetNode()->name.starts_with(name); });
    }
};

}   // namespace

TEST_F(MinibossTest, SecondStageAddsAnAttack) {
    auto fires = [this](const char* shot) { return [this, shot](const Node&) { return CountShots(shot) > 0; }; };
    const std::pair<const char*, std::function<bool(const Node&)>> cases[] = {
        {"SuperDiver", [](const Node& boss) { return boss.WorldPosition().y < -5; }},
        {"SuperTank", [](const Node& boss) { return boss.FindDescendant("LaserGlow")->IsActive(); }},
        {"RazorBall", [](const Node& boss) { return boss.FindDescendant("Spin")->LocalScale().x > 1.4f; }},
        {"Magbolt", [this](const Node&) { return CountShots("MagboltBullet") >= 14; }},
        {"Rocketeer", fires("RocketeerHomingMissle")},
        {"Yellow", fires("MiniBossYellowBullet")},
        {"Coral", fires("EggBullet")},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.first);
        BaseEnemy* boss = SpawnAndWait(row.first);
        auto isSeen = [&] { return row.second(*boss->GetNode()); };
        EXPECT_FALSE(world.RunUntil(isSeen, 20));
        Enrage(*boss);
        EXPECT_TRUE(world.RunUntil(isSeen, 15));
        battle->ClearAllEnemy();
        Clear();
    }
}

TEST_F(MinibossTest, WaterBallSplitsTwiceAndHoldsItsWholeHealth) {
    BaseEnemy* boss = SpawnAndWait("WaterBall");
    float dealt = 0;
    for (size_t balls : {1, 2, 4}) {
        world.Run(3);
        ASSERT_EQ(OpenHitBoxes(*boss).size(), balls);
        for (HitBox* ball : OpenHitBoxes(*boss)) {
            EXPECT_LT(std::abs(ball->GetNode()->WorldPosition().x), Static::MaxX());
            EXPECT_FALSE(boss->IsBeaten());
            dealt += ball->health.health;
            ball->TakeDamage(ball->health.health);
            ball->TakeDamage(1);   // a second shot in the same step
        }
    }
    EXPECT_TRUE(boss->IsBeaten());
    EXPECT_NEAR(dealt, boss->health.maxHealth, 0.1f);
}

TEST_F(MinibossTest, YellowFightsOnWhenItsShardsAreCleared) {
    BaseEnemy* boss = SpawnAndWait("Yellow");
    Enrage(*boss);
    ASSERT_TRUE(world.RunUntil([&] { return CountShots("MiniBossYellowBullet") == 12; }, 3));
    Clear();
    EXPECT_TRUE(world.RunUntil([&] { return CountShots("BossBullet") > 0; }, 3));

    ASSERT_TRUE(world.RunUntil([&] { return CountShots("MiniBossYellowBullet") == 12; }, 30));
    world.Run(6);
    EXPECT_EQ(CountShots("MiniBossYellowBullet"), 12);   // pinned
    Enrage(*boss);
    EXPECT_EQ(CountShots("MiniBossYellowBullet"), 0);
}

TEST_F(MinibossTest, EggBurstsOnlyOnScreen) {
    for (auto [speed, bullets] : {std::pair{1.0f, 8}, {9.0f, 0}}) {
        static_cast<EggBullet*>(CoralBullet::Fire("BossBullet/EggBullet", {0, 2}, {0, -1}, speed))
            ->SetUpBulletEgg(2, 5);
        world.Run(2.1f);
        EXPECT_EQ(CountShots("CoralBullet"), bullets);
        EXPECT_EQ(CountShots("EggBullet"), 0);
        Clear();
    }
}

TEST_F(MinibossTest, SpawnerWaitsForItsLastBall) {
    Node* node = Spawn("BWaterBall")->GetNode();
    auto* spawner = node->Get<BWaterBallManager>();
    BaseEnemy *large = spawner->SpawnEnemyPhase1({}, 2), *small = spawner->SpawnEnemyPhase1({}, 0);
    EXPECT_EQ(large->health.maxHealth, 4 * small->health.maxHealth);
    spawner->isSpawnDone = true;
    for (BaseEnemy* ball : {large, small}) {
        EXPECT_FALSE(node->Get<BWaterBallBaseEnemy>()->dead);
        ball->TakeDamage(ball->health.health);
        world.Run(0.1f);
    }
    EXPECT_TRUE(node->Get<BWaterBallBaseEnemy>()->dead);
}

namespace {

struct Encounter {
    const char* name;
    int level;
    int gunUpgrades = 4;   // collected earlier in the level
};

// Fights the level's miniboss with the ship that the balance assumes there. Returns the fight's length if it is won.
std::optional<float> PlayFight(Encounter miniboss, uint64_t seed, bool moves) {
    World world({}, {.seed = seed, .level = miniboss.level});
    const auto& waves = GameData::Instance()->levels.Find(miniboss.level)->levelWaves;
    const auto wave = std::ranges::find_if(waves, [&](const auto& candidate) {
        return std::ranges::any_of(candidate.enemyBinds,
                                   [&](const auto& bind) { return bind.second == miniboss.name; });
    });
    Static::flags.firstWave = static_cast<int>(wave - waves.begin());
    world.LoadScene("SceneInGame");
    const GameController& battle = *GameController::Instance();
    EXPECT_TRUE(world.RunUntil([&] { return !battle.Enemies().empty(); }, 30));
    if (battle.Enemies().empty()) return {};
    battle.playerShip->ChangeShipEvolve((miniboss.level >= 17) + (miniboss.level >= 49) + (miniboss.level >= 82));
    battle.playerShip->ChangeShipLevel(1 + miniboss.level * 55 / 100);
    battle.playerShip->ChangeShipPower(miniboss.gunUpgrades);
    battle.playerShip->ShipShoot();

    const Ref<BaseEnemy> boss = battle.Enemies().front();
    world.Run(Random(seed).Float(0, 1));   // or fights without random attacks would all be the same
    Bot player(world);
    for (float seconds = 0; seconds < 120 && !battle.playerShip->isDead; seconds += Bot::scanInterval) {
        if (boss->IsBeaten()) return seconds;
        if (moves) player.Play();
        else world.Run(Bot::scanInterval);
    }
    return {};
}

struct LongMinibossTest : testing::TestWithParam<Encounter> {};

}   // namespace

// For tuning, MINIBOSS_TRIES=20 prints the lengths of 20 attempts at each fight, with 0 for a loss.
TEST_P(LongMinibossTest, BotWinsAndIdlePlayerLoses) {
    const char* const requestedTries = std::getenv("MINIBOSS_TRIES");
    const uint64_t tries = requestedTries ? std::stoull(requestedTries) : 8;
    for (bool moves : {true, false}) {
        std::string lengths;
        bool isAsExpected = false;
        for (uint64_t seed = 1; seed <= tries && (requestedTries || !isAsExpected); ++seed) {
            const std::optional<float> seconds = PlayFight(GetParam(), seed, moves);
            isAsExpected |= moves ? seconds >= 20 && seconds <= 50 : !seconds;
            lengths += " " + std::to_string(std::lround(seconds.value_or(0)));
        }
        EXPECT_TRUE(isAsExpected) << lengths;
        if (requestedTries) std::cout << GetParam().name << (moves ? " moving:" : " still:") << lengths << "\n";
    }
}

INSTANTIATE_TEST_SUITE_P(, LongMinibossTest,
                         testing::ValuesIn<std::vector<Encounter>>({{"SuperDiver", 20},
                                                                    {"Coral", 28, 3},
                                                                    {"SuperTank", 36},
                                                                    {"RazorBall", 44},
                                                                    {"WaterBall", 52},
                                                                    {"Coral1", 60},
                                                                    {"Rocketeer", 68},
                                                                    {"Yellow", 76},
                                                                    {"Magbolt", 84},
                                                                    {"Coral2", 92}}),
                         [](const auto& row) { return row.param.name; });
