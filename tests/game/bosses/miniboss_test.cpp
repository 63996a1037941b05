/*
 * Spawns minibosses and checks how their attacks change at half health, what stops when they die,
 * and how those made of several balls share their health. Most tests wait through SpawnAndWait
 * until the boss can be hurt, push it into its second stage with Enrage, and then watch for shots,
 * nodes or clips within a time limit. Others load real levels in a World of their own, to see
 * whether a wave can be won and whether the display hides health bars. The table at the end runs
 * whole fights.
 */
#include "game/battle/player/ship_controller.h"
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/bosses/framework/hit_box.h"
#include "game/bosses/minibosses/coral_bullets.h"
#include "game/bosses/minibosses/water_ball_spawner.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "harness/arena.h"
#include "harness/encounter.h"
#include "platform/collision/collider.h"

namespace {

// Returns a list of its own, so a caller may kill the boxes while looping over it. An empty list
// means that nothing can be hurt yet, or any more.
std::vector<HitBox*> OpenHitBoxes(const BaseEnemy& boss) {
    std::vector<HitBox*> boxes = boss.GetNode()->GetAllInChildren<HitBox>();
    std::erase_if(boxes, [](const HitBox* box) { return !box->CanBeHurt(); });
    return boxes;
}

struct MinibossTest : testing::Test, Arena {
    BaseEnemy* SpawnAndWait(const std::string& name) {
        BaseEnemy* boss = Spawn(name);
        // Damage dealt earlier might not count. This is EXPECT and not ASSERT because a function
        // that returns a value cannot use ASSERT.
        EXPECT_TRUE(world.RunUntil([&] { return !OpenHitBoxes(*boss).empty(); }, 5));
        return boss;
    }
    // One call takes 55% of the full health and so crosses the half; a second makes it 110% and
    // kills.
    static void Enrage(BaseEnemy& boss) { boss.TakeDamage(boss.health.maxHealth * 0.55f); }
};

}   // namespace

TEST_F(MinibossTest, SuperShooterBombsAgainIfItsHealthCheckFindsAnAttackUnderWay) {
    Enrage(*SpawnAndWait("SuperShooter"));
    auto hasBombs = [] { return !Scene::FindAll<ToxicZone>().empty(); };
    ASSERT_TRUE(world.RunUntil(hasBombs, 5));
    world.Run(4.4f);   // the first attack's bombs are gone, and it is still cooling down
    // The check cannot tell one bomb from another: only the length of the run before it makes sure
    // that these belong to a new attack.
    EXPECT_TRUE(hasBombs());
}

TEST_F(MinibossTest, RazorBallStopsGrowingWhenItDies) {
    BaseEnemy* boss = SpawnAndWait("RazorBall");
    const auto* rim = boss->GetNode()->GetInChildren<CircleCollider>();
    const float firstRadius = rim->radius;
    Enrage(*boss);
    // Waits for the first sign of growth only, so that the boss dies while its rim is still
    // growing.
    ASSERT_TRUE(world.RunUntil([&] { return rim->radius > firstRadius; }, 3));
    Enrage(*boss);
    ASSERT_TRUE(boss->IsBeaten());
    const float lastRadius = rim->radius;
    world.Run(1);
    EXPECT_EQ(rim->radius, lastRadius);
}

TEST_F(MinibossTest, SecondStageAddsAnAttack) {
    // The inner lambda outlives this call, so it copies the pointer to the name instead of
    // referring to the parameter.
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
        // The first stage gets 20 seconds to prove that it lacks the attack. Without this, an
        // attack present from the start would pass as an added one.
        EXPECT_FALSE(world.RunUntil(isSeen, 20));
        Enrage(*boss);
        EXPECT_TRUE(world.RunUntil(isSeen, 15));
        battle->ClearAllEnemy();
        Clear();
    }
}

// These end a turn on a clip's event, so a lost trigger would silence them for good.
TEST_F(MinibossTest, SecondStageMayBeginDuringAnyAttack) {
    for (auto [name, shot] : {std::pair{"Yellow", "MiniBossYellowBullet"}, {"Rocketeer", "RocketeerHomingMissle"}}) {
        // Thirty delays from 0 to 10.73 s spread the change of stage over the whole cycle of
        // attacks.
        for (float delay = 0; delay < 11; delay += 0.37f) {
            BaseEnemy* boss = SpawnAndWait(name);
            world.Run(delay);
            Enrage(*boss);
            EXPECT_TRUE(world.RunUntil([this, shot = shot] { return CountShots(shot) > 0; }, 8))
                << name << " at " << delay;
            battle->ClearAllEnemy();
            Clear();
        }
    }
}

// Its rockets and guns may have waited for longer.
TEST_F(MinibossTest, RocketeerGoesOnWithItsMissilesAtHalfHealth) {
    for (float delay = 0; delay < 11; delay += 0.1f) {
        BaseEnemy* boss = SpawnAndWait("Rocketeer");
        world.Run(delay);
        Enrage(*boss);
        world.Run(2 * Time::frame);   // for an attack that began in the same frame
        std::string clip = boss->GetCurrentAnimation(), before = clip;
        // An attack that was already playing does not count, as clip and before are equal then;
        // only one that begins later does. If Attack1 is playing, it may finish, but when Attack3
        // follows it the loop ends there and the check for Attack2 fails.
        auto isNextAttack = [&] { return clip != before && (clip == "Attack1" || clip == "Attack3"); };
        for (int frame = 0; frame < 5 * 60 && clip != "Attack2" && !isNextAttack(); ++frame) {
            world.Run(Time::frame);
            // Moves the old clip to before as the new one is read, so that the two are one frame
            // apart.
            before = std::exchange(clip, boss->GetCurrentAnimation());
        }
        EXPECT_EQ(clip, "Attack2") << "at " << delay;
        battle->ClearAllEnemy();
        Clear();
    }
}

TEST_F(MinibossTest, SuperDiverNeverSnapsUprightOnScreen) {
    BaseEnemy* boss = SpawnAndWait("SuperDiver");
    const Node& body = *boss->GetNode()->Child("Body");
    Enrage(*boss);
    bool hasDived = false;
    float last = body.WorldRotation();
    for (int frame = 0; frame < 40 * 60; ++frame) {
        world.Run(Time::frame);
        // Wrapping keeps a turn from 179 to -179 degrees at 2 instead of 358.
        const float turned = std::abs(WrapAngle(body.WorldRotation() - std::exchange(last, body.WorldRotation())));
        // Off screen the body may turn as fast as it likes, so only frames within the screen's
        // height are checked.
        if (std::abs(body.WorldPosition().y) < Static::MaxY()) EXPECT_LT(turned, 15) << "frame " << frame;
        hasDived |= body.WorldPosition().y < Static::MinY();
    }
    EXPECT_TRUE(hasDived);
}

TEST_F(MinibossTest, SuperTankAimsItsSecondBombAtTheShip) {
    Spawn("SuperTank");
    // The first bomb must not lie on the ship and the second must, which the comparison with bombs
    // == 2 states for both rounds. The wait ends in the first frame with the new bomb.
    for (size_t bombs : {1, 2}) {
        ASSERT_TRUE(world.RunUntil([&] { return Scene::FindAll<ToxicZone>().size() == bombs; }, 8));
        EXPECT_EQ(std::ranges::any_of(Scene::FindAll<ToxicZone>(),
                                      [&](const ToxicZone* bomb) {
                                          return Distance(bomb->GetNode()->WorldPosition(), ship->WorldPosition()) <
                                                 0.01f;
                                      }),
                  bombs == 2);
    }
}

TEST_F(MinibossTest, RazorBallStopsChargingWhenItDies) {
    BaseEnemy* boss = SpawnAndWait("RazorBall");
    const Node* glow = boss->GetNode()->FindDescendant("charge-guns");
    ASSERT_TRUE(world.RunUntil([&] { return glow->IsActive(); }, 8));
    boss->TakeDamage(boss->health.maxHealth);
    // Checked without running the world, so the glow must go out within TakeDamage itself.
    EXPECT_FALSE(glow->IsActive());
}

TEST_F(MinibossTest, WaterBallSplitsTwiceAndHoldsItsWholeHealth) {
    BaseEnemy* boss = SpawnAndWait("WaterBall");
    float dealt = 0;
    Vec2 lastBall;
    // One ball splits into two and these into four, seven in all. Their healths must add up to the
    // boss's, so splitting neither adds to the fight nor shortens it.
    for (size_t balls : {1, 2, 4}) {
        world.Run(3);
        ASSERT_EQ(OpenHitBoxes(*boss).size(), balls);
        for (HitBox* ball : OpenHitBoxes(*boss)) {
            EXPECT_LT(std::abs(ball->GetNode()->WorldPosition().x), Static::MaxX());
            // Checked before each ball falls, the last included, so only the death of the seventh
            // may beat the boss.
            EXPECT_FALSE(boss->IsBeaten());
            lastBall = ball->GetNode()->WorldPosition();
            // Read before the hit, which uses it up.
            dealt += ball->health.health;
            ball->TakeDamage(ball->health.health);
            // Must not make a fallen ball split again, or the next round would count too many.
            ball->TakeDamage(1);   // a second shot in the same step
        }
    }
    EXPECT_TRUE(boss->IsBeaten());
    EXPECT_LT(Distance(boss->GetNode()->WorldPosition(), lastBall), 0.01f);   // where it explodes
    EXPECT_NEAR(dealt, boss->health.maxHealth, 0.1f);
}

TEST_F(MinibossTest, YellowFightsOnWhenItsShardsAreCleared) {
    BaseEnemy* boss = SpawnAndWait("Yellow");
    Enrage(*boss);
    ASSERT_TRUE(world.RunUntil([&] { return CountShots("MiniBossYellowBullet") == 12; }, 3));
    // Takes the shards away in mid-attack; the boss must not wait for them for ever.
    Clear();
    EXPECT_TRUE(world.RunUntil([&] { return CountShots("BossBullet") > 0; }, 3));

    ASSERT_TRUE(world.RunUntil([&] { return CountShots("MiniBossYellowBullet") == 12; }, 30));
    world.Run(6);
    EXPECT_EQ(CountShots("MiniBossYellowBullet"), 12);   // pinned
    // The second hit kills the boss, and its pinned shards must vanish in the same call.
    Enrage(*boss);
    EXPECT_EQ(CountShots("MiniBossYellowBullet"), 0);
}

TEST_F(MinibossTest, EggBurstsOnlyOnScreen) {
    // From y = 2 the slow egg falls to about y = 0 in two seconds and bursts into 8 bullets. The
    // fast one would be near -16 by then, far below the screen, and must vanish without any.
    for (auto [speed, bullets] : {std::pair{1.0f, 8}, {9.0f, 0}}) {
        static_cast<EggBullet*>(FireBullet("BossBullet/EggBullet", {0, 2}, {0, -1}, speed))->SetUpBulletEgg(2, 5);
        world.Run(2.1f);
        EXPECT_EQ(CountShots("CoralBullet"), bullets);
        EXPECT_EQ(CountShots("EggBullet"), 0);
        Clear();
    }
}

// The ship stops firing when the last fight is won, so a surviving escort would block the victory.
TEST(Miniboss, EscortFallsWithItsLeader) {
    World world({}, {.level = 36});
    Static::flags.firstWave = 7;
    world.LoadScene("SceneInGame");
    const GameController& battle = *GameController::Instance();
    ASSERT_TRUE(world.RunUntil([&] { return battle.Enemies().size() == 3; }, 30));
    BaseEnemy* boss = battle.Enemies().front();
    // Keeps the ship alive during the wait without touching the enemies.
    battle.playerShip->DisableAllHitBox();
    ASSERT_TRUE(world.RunUntil([&] { return !OpenHitBoxes(*boss).empty(); }, 10));
    // Only the leader is hurt here, so the level can be won only if the other two go with it.
    boss->TakeDamage(boss->health.maxHealth);
    EXPECT_TRUE(world.RunUntil([&] { return battle.isWinLevel(); }, 20));
}

namespace {

// Converts just two corners, which gives the right box only for a node that is not turned.
Rect WorldBounds(const Node& node) {
    const Rect bounds = node.Get<Visual>()->Bounds();
    return {node.ToWorld(bounds.min), node.ToWorld(bounds.max)};
}

struct MinibossWave {
    int level, index;
    bool isHard;
};

// One wave for each miniboss in each of its formations, by both names.
std::map<std::string, MinibossWave> MinibossWaves() {
    World world;
    std::map<std::string, MinibossWave> found;
    for (bool isHard : {false, true}) {
        for (const auto& [number, level] : isHard ? GameData::Instance()->hardLevels : GameData::Instance()->levels) {
            for (int index = 0; const LevelWave& wave : level.levelWaves) {
                if (wave.waveType == WaveType::MiniBoss)
                    found.try_emplace(wave.enemyBinds.at(0) + " in " + wave.formationName, number, index, isHard);
                // Counts waves of every type, because the index is later used as the number of the
                // wave to start from.
                ++index;
            }
        }
    }
    return found;
}

// The share of a fight against an idle ship in which the display covers a health bar.
float CoveredTime(const MinibossWave& wave) {
    World world({}, {.level = wave.level});
    // Set before the scene is loaded, so that the level begins with this wave.
    Static::flags.firstWave = wave.index;
    world.LoadScene(wave.isHard ? "SceneHardMode" : "SceneInGame");
    const GameController& battle = *GameController::Instance();
    EXPECT_TRUE(world.RunUntil([&] { return !battle.Enemies().empty(); }, 30));
    battle.playerShip->DisableAllHitBox();
    // A ship that neither shoots nor can be hit lets the fight last through all the samples.
    battle.playerShip->ShipStopShooting();
    const BaseEnemy* boss = battle.Enemies().front();
    EXPECT_TRUE(world.RunUntil([&] { return !OpenHitBoxes(*boss).empty(); }, 10));

    int covered = 0;
    constexpr int samples = 200;
    // 200 samples 0.15 s apart cover 30 seconds. A sample counts once, however many bars and
    // plates overlap in it, so the limit of 0.1 allows 20 of them, or 3 seconds.
    for (int sample = 0; sample < samples; ++sample) {
        world.Run(0.15f);
        covered += std::ranges::any_of(OpenHitBoxes(*boss), [](const HitBox* box) {
            const Node* bar = box->GetNode()->FindDescendant("Health");
            // A hit box without a bar of its own is passed over.
            return bar && std::ranges::any_of(std::array{"Gold", "Wave", "PauseButton"}, [&](const char* plate) {
                       const Node* display = Scene::Find("UICanvas")->Child("Top")->Child(plate);
                       return WorldBounds(*bar->Child("Frame")).Overlaps(WorldBounds(*display));
                   });
        });
    }
    return static_cast<float>(covered) / samples;
}

}   // namespace

TEST(LongMinibossBars, AreRarelyCoveredByTheDisplay) {
    for (const auto& [name, wave] : MinibossWaves()) EXPECT_LE(CoveredTime(wave), 0.1f) << name;
}

TEST_F(MinibossTest, SpawnerWaitsForItsLastBall) {
    Node* node = Spawn("BWaterBall")->GetNode();
    world.Run(3);
    auto* spawner = node->Get<BWaterBallManager>();
    // The last argument sets the size: 2 has four times the health of 0, and 3 is refused with
    // null.
    BaseEnemy *large = spawner->SpawnEnemyPhase1({}, 2), *small = spawner->SpawnEnemyPhase1({1, 2}, 0);
    EXPECT_FALSE(spawner->SpawnEnemyPhase1({}, 3));
    EXPECT_EQ(large->health.maxHealth, 4 * small->health.maxHealth);
    spawner->isSpawnDone = true;
    for (BaseEnemy* ball : {large, small}) {
        // Still alive before each ball falls, so the death of the large one alone must not end the
        // fight.
        EXPECT_FALSE(node->Get<BWaterBallBaseEnemy>()->dead);
        ball->TakeDamage(ball->health.health);
        world.Run(0.1f);
    }
    EXPECT_TRUE(node->Get<BWaterBallBaseEnemy>()->dead);
    // The spawner ends up where the small ball, the last to fall, was placed.
    EXPECT_EQ(node->WorldPosition(), (Vec2{1, 2}));
    // A hit after death must not bring it back into the list of enemies.
    node->Get<BaseEnemy>()->TakeDamage(1);
    EXPECT_TRUE(battle->Enemies().empty());
}

namespace {

struct LongMinibossTest : testing::TestWithParam<Encounter> {};

}   // namespace

TEST_P(LongMinibossTest, BotWinsAndIdlePlayerLoses) { GetParam().ExpectFairFight(20, 50); }

// The last argument names each test after its row. Names must be unique and made of letters,
// digits and underscores, or GoogleTest rejects them.
INSTANTIATE_TEST_SUITE_P(, LongMinibossTest,
                         testing::ValuesIn<std::vector<Encounter>>({{"SuperDiver", 20},
                                                                    {"Coral", 28, 3},
                                                                    {"SuperTank", 12},
                                                                    {"RazorBall", 44},
                                                                    {"WaterBall", 52},
                                                                    {"Coral1", 60},
                                                                    {"Rocketeer", 68},
                                                                    {"Yellow", 76},
                                                                    {"Magbolt", 84},
                                                                    {"Coral2", 92}}),
                         [](const auto& row) { return row.param.name; });
