/*
 * Checks meteors, obstacles, mines and lasers: where they start, when they become targets, how
 * they harm the ship and how they end. Most tests use the light WaveScene of the fixture, either
 * with whole waves or with objects taken straight from the pool; HurtTheShip loads the full battle
 * scene instead. Repeated themes are that a time scale of 0 freezes everything and that pooled
 * objects forget their former life.
 */
#include <set>

#include "game/battle/enemies/hazards/barrier.h"
#include "game/battle/enemies/hazards/obstacle.h"
#include "game/battle/enemies/hazards/obstacle_line.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/bullet.h"
#include "game/data/static.h"
#include "harness/wave_scene.h"
#include "platform/graphics/camera.h"
#include "platform/scene/prefab.h"

namespace {

struct HazardTest : testing::Test {
    bool RunToWaveEnd(float seconds) {
        // The count is captured when the call starts. If the wave has already ended by then, this
        // waits for the next one and times out.
        return world.RunUntil([this, before = scene.battle->wavesEnded] { return scene.battle->wavesEnded > before; },
                              seconds);
    }
    // The nodes of the record become enemies of the battle, which is where the tests pick them up.
    Obstacle* Build(const ObstacleObject& record) {
        auto* obstacle = Pooling::Instance().SpawnObject("Obstacle", "Obstacles/")->Get<Obstacle>();
        obstacle->Init(record, {});
        obstacle->FallingDown(false);
        return obstacle;
    }
    // Where each rock of a whole fast shower starts.
    std::vector<std::pair<float, float>> FastShower(int seed) {
        scene.Start(scene.CreateWave("line-storm-eye", "FastAsteroidShower"));
        // Set after the start of the wave, which is early enough because the rocks appear later.
        Static::flags.seedRandomWaveMeteorNew = seed;
        std::vector<std::pair<float, float>> starts;
        // Starts with the wave's invisible spawner, so it is not taken for a rock. A Ref becomes
        // empty when its rock returns to the pool, so a rock that is reused in a later volley
        // counts as new.
        std::vector<Ref<BaseEnemy>> seen{scene.battle->Enemies().at(0)};
        auto record = [&] {
            for (BaseEnemy* rock : scene.battle->Enemies()) {
                if (std::ranges::count(seen, rock, &Ref<BaseEnemy>::Get) > 0) continue;
                seen.emplace_back(rock);
                starts.emplace_back(rock->GetNode()->WorldPosition().x, rock->GetNode()->WorldPosition().y);
            }
            // Turns true when the wave is over, so each frame until then adds the rocks that are
            // new in it.
            return !scene.waves->IsRunning();
        };
        EXPECT_TRUE(world.RunUntil(record, 30));
        return starts;
    }

    WaveScene scene;
    World& world = scene.world;
};

}   // namespace

TEST_F(HazardTest, FastShowerFollowsItsSeed) {
    const auto first = FastShower(1003);
    // The shower comes in volleys of 3, 3, 5, 8 and 13, together 32 rocks.
    EXPECT_EQ(first.size(), 3u + 3 + 5 + 8 + 13);
    EXPECT_NE(FastShower(1004), first);
    // The sign of the seed makes no difference, and neither do the rocks left in the pool by the
    // runs before.
    EXPECT_EQ(FastShower(-1003), first);
}

TEST_F(HazardTest, FastRockIsNoTargetBeforeItIsOnScreen) {
    scene.Start(scene.CreateWave("line-storm-eye", "FastAsteroidShower"));
    std::set<const Node*> arrived;
    auto checkTargets = [&] {
        for (BaseEnemy* rock : scene.battle->Enemies()) {
            // A rock stays in the set after it leaves the area, so a target only needs to have
            // been on screen once.
            if (Camera::PlayArea().Contains(rock->GetNode()->WorldPosition())) arrived.insert(rock->GetNode());
        }
        for (const Node* target : scene.battle->EnemysNearestToObject(scene.battle->GetNode()))
            EXPECT_TRUE(arrived.contains(target));
        // The spawner and two volleys of 3 make 7 nodes.
        return arrived.size() > 6;   // with the invisible spawner, two volleys
    };
    EXPECT_TRUE(world.RunUntil(checkTargets, 30));
}

TEST_F(HazardTest, CrashingMeteorsOfAllEdgesGetTheirHealth) {
    GameWave wave = scene.CreateWave("line-storm-eye", "CrashingAsteroidShower");
    wave.meAndTheBoys["CrashingAsteroidShower"] = {"MeteorL", "MeteorTurretS"};
    // Multiplies the base health of each enemy type, as the check below expects.
    wave.waveDifficult.mobHP = 3;
    scene.Start(wave);
    ASSERT_TRUE(world.RunUntil([&] { return scene.battle->Enemies().size() > 1; }, 5));
    // The first enemy is the spawner and is left out. The copy stays valid while the battle's own
    // list changes.
    const std::vector<BaseEnemy*> meteors(scene.battle->Enemies().begin() + 1, scene.battle->Enemies().end());
    EXPECT_GE(meteors.size(), 18u);   // the first may have started outside the frame
    for (const BaseEnemy* meteor : meteors)
        EXPECT_EQ(meteor->health.health, GameData::Instance()->enemies.Find(meteor->enemyName)->baseHP * 3);
    // Only one meteor is killed; the wave must end by itself when the others have passed.
    scene.Kill(meteors.back());
    ASSERT_TRUE(RunToWaveEnd(40));

    // A meteor that was in a shower doesn't drift in its next life.
    Node* reused = Pooling::Instance().SpawnObject("MeteorL", Vec2{}, true, "Enemies/");
    // Any speed left from the shower would move the meteor off the origin in this half second.
    world.Run(0.5f);
    EXPECT_EQ(reused->WorldPosition(), Vec2{});
}

TEST_F(HazardTest, FallingWavesEndWithoutAShot) {
    for (const auto& [name, formation] : GameData::Instance()->formations) {
        // Only formations that have obstacles and float are played.
        if (formation.obstacleObjects.empty() || formation.waveType != WaveType::Floating) continue;
        scene.Start(scene.CreateWave(name, "MineSpiked"));
        EXPECT_TRUE(RunToWaveEnd(60)) << name;
        EXPECT_FALSE(Scene::Find<Obstacle>() || Scene::Find<BarrierLaser>()) << name;
    }
    // Without this the test would pass even if the filter above matched no formation.
    EXPECT_GT(scene.battle->wavesEnded, 0);
}

TEST_F(HazardTest, PauseFreezesEveryHazard) {
    // Takes the position and rotation of every collider, so two results are equal only if nothing
    // moved, appeared or vanished.
    auto poses = [] {
        std::vector<std::pair<Vec2, float>> result;
        for (const Collider* collider : Scene::FindAll<Collider>())
            result.emplace_back(collider->GetNode()->WorldPosition(), collider->GetNode()->WorldRotation());
        return result;
    };
    std::vector<GameWave> waves{scene.CreateWave("line-storm-eye", "FastAsteroidShower"),
                                scene.CreateWave("line-storm-eye", "CrashingAsteroidShower")};
    waves.back().meAndTheBoys["CrashingAsteroidShower"] = {"MeteorL", "MeteorTurretS"};
    for (const auto& [name, formation] : GameData::Instance()->formations) {
        if (!formation.obstacleObjects.empty() && formation.waveType == WaveType::Floating)
            waves.push_back(scene.CreateWave(name, "MineSpiked"));
    }
    for (size_t index = 0; index < waves.size(); ++index) {
        scene.Start(waves[index]);
        const auto start = poses();
        for (int pause = 0; pause < 4; ++pause) {
            // Four pauses, 1.1 seconds of play apart, catch the hazards at different stages.
            world.Run(1.1f);
            Time::SetScale(0);
            // One frame passes at scale 0 before the snapshot, so the last moving frame is not
            // held against the pause.
            world.Run(Time::frame);
            const auto paused = poses();
            world.Run(1);
            EXPECT_TRUE(poses() == paused) << "wave " << index << ", pause " << pause;
            Time::SetScale(1);
        }
        // Shows that the wave did move between the pauses; otherwise a wave that stands still
        // would pass.
        EXPECT_FALSE(poses() == start) << "wave " << index;
        ASSERT_TRUE(RunToWaveEnd(60)) << "wave " << index;
    }
}

TEST_F(HazardTest, PauseStopsAFuse) {
    Node* ship = scene.battle->ShipTransform();
    ship->tag = "Ship";
    ship->layer = Layer("Ship");
    ship->Add<CircleCollider>()->radius = 0.1f;
    // 1.2 above the ship is near enough to light the fuse.
    Ref<Node> mine =
        Pooling::Instance().SpawnObject("MineSpiked", ship->WorldPosition() + Vec2{0, 1.2f}, true, "Enemies/");
    world.Run(0.5f);
    Time::SetScale(0);
    // If these 2 seconds counted, the mine would be gone at the next check. Only play time does:
    // it is still there after 0.5 + 0.3 seconds and gone after 1.2.
    world.Run(2);
    Time::SetScale(1);
    world.Run(0.3f);
    EXPECT_TRUE(mine);
    world.Run(0.4f);
    EXPECT_FALSE(mine);
}

TEST_F(HazardTest, PairLasersFollowTheirNodesAndDieWithThem) {
    ObstacleObject record{.obstacleNodes = {{.nodeId = 1, .obstacleName = "Barrier", .localPosition = {-2, 0}},
                                            {.nodeId = 3, .obstacleName = "Barrier", .isMoving = true, .offset = 1}},
                          .pairNodes = {"1.3"}};
    Build(record);
    const std::vector<BaseEnemy*> nodes = scene.battle->Enemies();
    Ref<Node> laser = Scene::Find("BarrierLazer");
    // The moving node is then at x = 0.5 and the fixed one at -2, so the middle of the laser is at
    // -0.75.
    world.Run(1.5f);   // out by 1, back by a half
    EXPECT_NEAR(laser->WorldPosition().x, -0.75f, 0.03f);
    scene.battle->RemoveEnemy(nodes[0], false, false);
    EXPECT_FALSE(laser);

    Build(record);   // reuses the laser
    // This is the partner left from the first obstacle, as the list was copied before the second
    // was built. Its removal must not take the laser, which now belongs to the new nodes.
    scene.battle->RemoveEnemy(nodes[1], false, false);
    EXPECT_TRUE(Scene::Find("BarrierLazer"));
}

TEST_F(HazardTest, SpikedMineArmsNearTheShipAndAimsItsFirstSpike) {
    Node* ship = scene.battle->ShipTransform();
    ship->tag = "Ship";
    ship->layer = Layer("Ship");
    ship->Add<CircleCollider>()->radius = 0.1f;
    // The second life shows that the fuse and the aim start afresh.
    for (int life = 0; life < 2; ++life) {
        Ref<Node> mine = Pooling::Instance().SpawnObject("MineSpiked", Vec2{0, 1}, true, "Enemies/");
        mine->Get<BaseEnemy>()->SetMiniProp(10);
        mine->Get<BaseEnemy>()->bulletSpeed = 4;
        // Far from the ship the mine must not go off, even after 2 seconds.
        world.Run(2);
        ASSERT_TRUE(mine);
        mine->SetWorldPosition(ship->WorldPosition() + Vec2{0, 1.2f});
        world.Run(0.9f);
        ASSERT_TRUE(mine);
        // The mine lasts 0.9 seconds near the ship and has to burst within the next 0.3.
        ASSERT_TRUE(world.RunUntil([&] { return !mine; }, 0.3f));
        std::set<long> angles;
        for (const Bullet* spike : Scene::FindAll<Bullet>()) angles.insert(std::lround(spike->direction.Angle()));
        // The mine hangs right above the ship, so the first spike points down at -90 and the
        // others follow in steps of 72 degrees.
        EXPECT_EQ(angles, (std::set<long>{-162, -90, -18, 54, 126}));
        // Lets the spikes disappear, or they would mix with those of the next life.
        world.Run(3);
    }
}

TEST_F(HazardTest, LineFollowsItsNodesAndForgetsAPooledOne) {
    Pooling& pool = Pooling::Instance();
    Node *first = pool.SpawnObject("ArmEnd", "Obstacles/"), *second = pool.SpawnObject("ArmEnd", "Obstacles/");
    Node* line = pool.SpawnObject("ObstacleLine", "Obstacles/");
    line->Get<ObstacleLine>()->SetNode(first, second);
    first->SetWorldPosition({1, 2});
    world.Run(0.1f);
    pool.ReturnObject(first);
    // If the pool hands the same node out again, its new position must not reach the line, which
    // keeps the first end at (1, 2) and follows only the second.
    pool.SpawnObject("ArmEnd", "Obstacles/")->SetWorldPosition({-1, -1});
    second->SetWorldPosition({3, 4});
    world.Run(0.1f);
    EXPECT_EQ(line->Get<Beam>()->points, (std::vector<Vec2>{{1, 2}, {3, 4}}));
}

// Against the real ship, which doesn't move.
TEST(HazardsInBattle, HurtTheShip) {
    for (const char* name : {"Tanker", "Umpire", "Mine"}) {
        World world("SceneInGame", {.level = 4});
        GameController& battle = *GameController::Instance();
        ASSERT_TRUE(world.RunUntil([&] { return !battle.Enemies().empty(); }, 20));
        // Removes the enemies that the battle itself sent, so that the ship's death can be put
        // down to the one spawned next.
        battle.ClearAllEnemy();
        const Vec2 position = battle.ShipTransform()->WorldPosition() + Vec2{1, 1};
        auto* enemy = Pooling::Instance().SpawnObject(name, position, true, "Enemies/")->Get<BaseEnemy>();
        enemy->SetMiniProp(1e6f);
        world.Run(0.1f);
        enemy->StartSelfBehavior();
        EXPECT_TRUE(world.RunUntil([&] { return battle.playerShip->isDead; }, 7)) << name;
    }
}

TEST_F(HazardTest, FixEnemyAttachesEachMatchingHeadOnce) {
    // The prefab's own position of (1, 1) has to be overridden, as the head is expected at the
    // origin of its parent.
    Prefab::Add("Prefabs/Enemies/Head", Json::Parse(R"({ "tag": "Head", "at": [1, 1] })"));
    // Two nodes show the first picture and none shows the second, so exactly one head is due. It
    // belongs to Enemy, the parent of the animated Body, and being inactive does not hide A and B
    // from the search.
    const Json models = Json::Parse(R"({
        "FixEnemy": { "heads": [{ "picture": "Display/timer_icon_magnet", "prefab": "Head" },
                                { "picture": "Display/timer_icon_shield", "prefab": "Head" }] },
        "children": [{ "name": "Enemy", "at": [2, 3], "children": [
            { "name": "Body", "Animator": {}, "children": [
                { "name": "A", "active": false, "Sprite": { "picture": "Display/timer_icon_magnet" } },
                { "name": "B", "active": false, "Sprite": { "picture": "Display/timer_icon_magnet" } }] }] }] })");
    Node* root = Prefab::Read(models, "models")->Instantiate();
    root->Components().front()->Call("Fix");
    const std::vector<Node*> heads = Scene::FindTagged("Head");
    ASSERT_EQ(heads.size(), 1u);
    EXPECT_EQ(heads[0]->Parent(), root->Child("Enemy"));
    EXPECT_EQ(heads[0]->LocalPosition(), Vec2{});
}
