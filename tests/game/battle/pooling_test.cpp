/*
 * Checks that the object pool hands out returned objects as if they were new and never one that is
 * still in use. The fixture registers a few small prefabs, and each test spawns from them,
 * disturbs the objects, returns them and looks at what the next spawn gives. A test component
 * keeps per-spawn state next to running totals, which shows what a reuse resets and what it keeps.
 * The scene is cleared after each test.
 */
#include "game/battle/pooling.h"

#include <gtest/gtest.h>

#include <random>

#include "game/battle/projectiles/bullet.h"

namespace {

// Counts its spawns and holds per-spawn state.
class Machine : public Component {
public:
    struct State {
        int hits = 0;
    } state;
    // Kept outside State, so the reset in OnSpawn leaves them alone and they add up over the
    // object's uses.
    int spawns = 0, rings = 0;

    // Creation has to come before the first spawn.
    void OnCreate() override { EXPECT_EQ(spawns, 0); }
    void OnSpawn() override {
        state = {};
        ++spawns;
    }
    // OnSpawn has to come before OnEnable: hits left over from the last use must be 0 by the time
    // the object is enabled.
    void OnEnable() override { EXPECT_EQ(state.hits, 0); }
    Coroutine Ring() {
        // The wait leaves room for a return to the pool in between, after which the ring must not
        // be counted.
        co_await Seconds(0.1f);
        ++rings;
    }
    METHODS(Ring)
    PROPERTIES(Component)
};
COMPONENT(Machine)

struct PoolingTest : testing::Test {
    void SetUp() override {
        // The claw sits two levels deep with a position and a turn of its own, so a reset has to
        // restore more than the root.
        Prefab::Add("Prefabs/Enemies/Machine", Json::Parse(R"({
            "Machine": {}, "scale": [2, 2],
            "children": [{ "name": "Arm", "at": [1, 0], "children": [{ "name": "Claw", "at": [0, 1], "turn": 30 }] },
                         { "name": "Head" }] })"));
        Prefab::Add("Prefabs/Effects/Spark", Json::Parse("{}"));
        Prefab::Add("Prefabs/Bullets/Bolt", Json::Parse(R"({ "Bullet": {} })"));
        // Same name as the bolt above but another folder; the damage of 5 tells the two apart.
        Prefab::Add("Prefabs/Bullets/BossBullet/Bolt", Json::Parse(R"({ "Bullet": { "damage": 5 } })"));
    }
    void TearDown() override { Scene::Clear(); }

    static void Run(float seconds) {
        // Stopping at half a frame rounds to the nearest whole one: 0.08 seconds are 4.8 frames
        // and run as 5, and 0.05 seconds run as 3.
        for (float frames = seconds * 60; frames > 0.5f; --frames) Scene::AdvanceFrame();
    }
    static Pooling& Pool() { return Pooling::Instance(); }
};

TEST_F(PoolingTest, ReusesReturnedObjects) {
    EXPECT_EQ(Pool().ObjectCount("Machine"), 0);
    Node* first = Pool().SpawnEnemy("Machine", false);
    EXPECT_FALSE(first->IsActive());
    EXPECT_EQ(first->name, "Machine");
    Node* second = Pool().SpawnEnemy("Machine", true);
    EXPECT_NE(first, second);

    first->Get<Machine>()->state.hits = 3;
    first->SetLocalScale(0);
    Pool().ReturnObject(first);
    // Returning an object twice is harmless and must not put it in the pool twice, or two spawns
    // could get the same object.
    Pool().ReturnObject(first);
    EXPECT_EQ(Pool().ObjectCount("Machine"), 1);
    // The folder is written in lower case on purpose: it must still lead to the same pool.
    EXPECT_EQ(Pool().SpawnObject("Machine", {1, 2}, 90, true, "enemies/"), first);
    EXPECT_EQ(first->WorldPosition(), (Vec2{1, 2}));
    // The scale comes back from the prefab, although the object was returned with a scale of 0.
    EXPECT_EQ(first->WorldScale(), (Vec2{2, 2}));
    EXPECT_EQ(first->Parent(), nullptr);
    EXPECT_EQ(first->Get<Machine>()->spawns, 2);

    // A name without a prefab gives null.
    EXPECT_EQ(Pool().SpawnObject("Nothing", "Enemies/"), nullptr);
}

TEST_F(PoolingTest, DelayedReturn) {
    Node* spark = Pool().SpawnBulletExplode("Spark", {});
    Pool().ReturnBulletExplode(spark, 0.1f);
    // The delay runs on unscaled time. With the game's time stopped, the spark is still there
    // after 5 frames and gone after 8, and 0.1 seconds are 6.
    Time::SetScale(0);
    Run(0.08f);
    EXPECT_TRUE(spark->IsActive());
    Run(0.05f);
    EXPECT_FALSE(spark->IsActive());
    Time::SetScale(1);

    // Returned early and respawned: the pending delayed return must not affect the new use.
    spark = Pool().SpawnBulletExplode("Spark", {});
    Pool().ReturnBulletExplode(spark, 0.1f);
    Pool().ReturnBulletExplode(spark);
    EXPECT_EQ(Pool().SpawnBulletExplode("Spark", {}), spark);
    Run(0.3f);
    EXPECT_TRUE(spark->IsActive());
    // An object that deactivates itself returns to the pool.
    spark->SetActive(false);
    Run(0.1f);
    EXPECT_EQ(Pool().ObjectCount("Spark"), 1);
}

TEST_F(PoolingTest, ReturnResetsObject) {
    Node* node = Pool().SpawnEnemy("Machine", true);
    auto* machine = node->Get<Machine>();
    Node* claw = node->Child("Arm/Claw");
    Node* spark = Pool().SpawnBulletExplode("Spark", {});
    // From here on the machine is disturbed in the ways a battle can: a foreign pooled child, a
    // lost and moved part, a running coroutine, a delayed call and a tween. The return has to undo
    // them all.
    spark->SetParent(node);
    claw->SetParent(nullptr);
    claw->SetWorldPosition({5, 5});
    Ref<Node> nodeRef = node;
    Ref<Machine> componentRef = machine;
    machine->StartCoroutine(machine->Ring());
    machine->CallLater("Ring", 0.05f);
    TweenWorldPosition(claw, {0, 0}, 1);

    Pool().ReturnObject(node);
    // A return clears the Refs although the object lives on in the pool, so holders see it as
    // gone. The plain pointers still work, and the checks below use them.
    EXPECT_EQ(nodeRef, nullptr);
    EXPECT_EQ(componentRef, nullptr);
    EXPECT_EQ(node->Child("Arm/Claw"), claw);
    EXPECT_EQ(claw->LocalPosition(), (Vec2{0, 1}));
    EXPECT_EQ(claw->LocalRotation(), 30);
    EXPECT_EQ(Pool().ObjectCount("Spark"), 1) << "a pooled child returns to its own pool";
    EXPECT_EQ(Pool().SpawnEnemy("Machine", true), node);
    // Well past Ring's 0.1 seconds, the 0.05 of the delayed call and the first half of the tween,
    // so a leftover of any of them would show.
    Run(0.5f);
    EXPECT_EQ(machine->rings, 0);
    EXPECT_EQ(claw->LocalPosition(), (Vec2{0, 1}));

    // An object that has lost a child is not reused.
    claw->Destroy();
    Run(0.1f);
    Pool().ReturnObject(node);
    EXPECT_EQ(Pool().ObjectCount("Machine"), 0);
}

TEST_F(PoolingTest, OffscreenBulletsReturn) {
    Bullet* bolt = Pool().SpawnBullet("Bolt");
    Bullet* other = Pool().SpawnBullet("Bolt", "bossbullet/");
    EXPECT_EQ(other->damage, 5);
    bolt->GetNode()->SetWorldPosition({0, 4});
    bolt->Setup({0, 1}, 10, 1);
    // Off-screen objects that must stay: a tweened bullet and a stationary enemy.
    other->GetNode()->SetWorldPosition({0, 7});
    // At 1.2 seconds the bullet is at 7 + 5 * 1.2 / 2 = 10, still under way. The second check
    // comes at 3.2 seconds, when the tween is over and the bullet rests at 12, and it must stay
    // out of the pool then too.
    TweenWorldPosition(other->GetNode(), {0, 12}, 2, {.ease = Ease::Linear});
    Node* enemy = Pool().SpawnObject("Machine", {0, 12}, true, "Enemies/");
    Run(1.2f);
    EXPECT_TRUE(bolt->GetNode()->Get<Pooled>()->IsInPool());
    EXPECT_FALSE(other->GetNode()->Get<Pooled>()->IsInPool());
    Run(2);
    EXPECT_FALSE(other->GetNode()->Get<Pooled>()->IsInPool());
    EXPECT_FALSE(enemy->Get<Pooled>()->IsInPool());
}

TEST_F(PoolingTest, Preallocation) {
    int prepared = 0;
    auto prepare = [&](Node& node) {
        // Objects are prepared while they are inactive.
        EXPECT_FALSE(node.IsActiveInHierarchy());
        ++prepared;
    };
    Pool().Prewarm("Machine", "Enemies/", 5, prepare);
    EXPECT_EQ(Pool().ObjectCount("machine"), 5);
    // A smaller number trims the pool from 5 to 3. The objects that stay are not prepared again,
    // so the counter remains at 5.
    Pool().Prewarm("Machine", "Enemies/", 3, prepare);
    EXPECT_EQ(Pool().ObjectCount("Machine"), 3);
    EXPECT_EQ(prepared, 5);
    Pool().ReleseObject("Machine", 3);
    EXPECT_EQ(Pool().ObjectCount("Machine"), 3) << "releasing every object is refused";
    Node* inUse = Pool().SpawnEnemy("Machine", true);
    // The trimmed objects may still be waiting for their destruction, and none of them may be
    // handed out.
    EXPECT_FALSE(inUse->IsPendingDestroy());
}

// Randomly spawns, returns, destroys, toggles and reparents objects.
TEST_F(PoolingTest, Stress) {
    // A fixed seed, so a failure can be repeated.
    std::mt19937 random(5);
    auto roll = [&](size_t count) { return static_cast<size_t>(random() % count); };
    std::vector<Ref<Node>> inUse;
    for (int frame = 0; frame < 1500; ++frame) {
        const char* names[][2] = {{"Machine", "Enemies/"}, {"Spark", "Effects/"}, {"Bolt", "Bullets/"}};
        auto [name, folder] = names[roll(3)];
        Node* spawned = Pool().SpawnObject(name, roll(4) > 0, folder);
        EXPECT_EQ(spawned->name, name);
        // A return clears the Refs in the list, so finding the spawned node there means the pool
        // gave away an object that was never returned.
        EXPECT_TRUE(std::find(inUse.begin(), inUse.end(), spawned) == inUse.end())
            << "spawned an object that is still in use";
        inUse.push_back(spawned);
        Node* node = inUse[roll(inUse.size())];
        Node* other = inUse[roll(inUse.size())];
        if (node) {
            switch (roll(7)) {
                case 0: Pool().ReturnObject(node); break;
                case 1: Pool().ReturnObject(node, 0.1f); break;
                case 2: node->SetActive(!node->IsActive()); break;
                // The other node may be this very node or one of its descendants, so SetParent has
                // to cope with that as well.
                case 3: node->SetParent(other); break;
                case 4:
                    // The second roll makes this rare, one step in 28, so most objects get to be
                    // reused.
                    if (roll(4) == 0) node->Destroy();
                    break;
                case 5:
                    // Takes a part away from its machine, so later returns meet incomplete
                    // objects.
                    if (Node* claw = node->Child("Arm/Claw")) claw->SetParent(other);
                    break;
                default:
                    if (auto* machine = node->Get<Machine>()) machine->StartCoroutine(machine->Ring());
                    break;
            }
        }
        Scene::AdvanceFrame();
        // Drops what was returned or destroyed, so the next frame picks from live nodes.
        std::erase_if(inUse, [](const Ref<Node>& node) { return !node; });
    }
    EXPECT_LT(Scene::NodeCount(), 5000u);
}

}   // namespace
