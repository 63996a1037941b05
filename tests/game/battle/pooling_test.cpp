#include "game/battle/pooling.h"

#include <gtest/gtest.h>

#include <random>

#include "game/battle/pooled.h"
#include "game/battle/projectiles/bullet.h"

namespace {

// Counts what happens to it in one life.
class Machine : public Component {
public:
    struct Fresh {
        int hits = 0;
    } fresh;
    int lives = 0, rings = 0;

    void Created() override { EXPECT_EQ(lives, 0); }
    void Taken() override {
        fresh = {};
        ++lives;
    }
    void Enabled() override { EXPECT_EQ(fresh.hits, 0); }
    Routine Ring() {
        co_await Seconds(0.1f);
        ++rings;
    }
    CALLED(Ring)
    AUTHORED(Component)
};
COMPONENT(Machine)

struct PoolingTest : testing::Test {
    static void SetUpTestSuite() {
        Template::Add("Prefabs/Enemies/Machine", Json::Parse(R"({
            "Machine": {}, "scale": [2, 2],
            "children": [{ "name": "Arm", "at": [1, 0], "children": [{ "name": "Claw", "at": [0, 1], "turn": 30 }] },
                         { "name": "Head" }] })"));
        Template::Add("Prefabs/Effects/Spark", Json::Parse("{}"));
        Template::Add("Prefabs/Bullets/Bolt", Json::Parse(R"({ "Bullet": {} })"));
        Template::Add("Prefabs/Bullets/BossBullet/Bolt", Json::Parse(R"({ "Bullet": { "damage": 5 } })"));
    }
    void TearDown() override { Stage::Clear(); }

    static void Run(float seconds) {
        for (float frames = seconds * 60; frames > 0.5f; --frames) Stage::AdvanceFrame();
    }
    static Pooling& Pool() { return Pooling::Instance(); }
};

TEST_F(PoolingTest, WhatIsGivenBackIsTakenAgain) {
    EXPECT_EQ(Pool().ObjectCount("Machine"), 0);
    Node* first = Pool().SpawnEnemy("Machine", false);
    EXPECT_FALSE(first->IsActive());
    EXPECT_EQ(first->name, "Machine");
    Node* second = Pool().SpawnEnemy("Machine", true);
    EXPECT_NE(first, second);

    first->Get<Machine>()->fresh.hits = 3;
    first->SetScale(0);
    Pool().ReturnObject(first);
    Pool().ReturnObject(first);
    EXPECT_EQ(Pool().ObjectCount("Machine"), 1);
    EXPECT_EQ(Pool().SpawnObject("Machine", {1, 2}, 90, true, "enemies/"), first);
    EXPECT_EQ(first->Position(), (Vec2{1, 2}));
    EXPECT_EQ(first->WorldScale(), (Vec2{2, 2}));
    EXPECT_EQ(first->Parent(), nullptr);
    EXPECT_EQ(first->Get<Machine>()->lives, 2);

    EXPECT_EQ(Pool().SpawnObject("Nothing", "Enemies/"), nullptr);
}

TEST_F(PoolingTest, LateReturnsCountRealTimeAndOnlyForTheirOwnUse) {
    Node* spark = Pool().SpawnBulletExplode("Spark", {});
    Pool().ReturnBulletExplode(spark, 0.1f);
    Time::SetScale(0);
    Run(0.08f);
    EXPECT_TRUE(spark->IsActive());
    Run(0.05f);
    EXPECT_FALSE(spark->IsActive());
    Time::SetScale(1);

    // Given back early and in use again: the late return is not meant for the new user.
    spark = Pool().SpawnBulletExplode("Spark", {});
    Pool().ReturnBulletExplode(spark, 0.1f);
    Pool().ReturnBulletExplode(spark);
    EXPECT_EQ(Pool().SpawnBulletExplode("Spark", {}), spark);
    Run(0.3f);
    EXPECT_TRUE(spark->IsActive());
    // One that switches itself off is free again.
    spark->SetActive(false);
    Run(0.1f);
    EXPECT_EQ(Pool().ObjectCount("Spark"), 1);
}

TEST_F(PoolingTest, GoingBackEndsWhatRunsAndCallsThePartsHome) {
    Node* node = Pool().SpawnEnemy("Machine", true);
    auto* machine = node->Get<Machine>();
    Node* claw = node->Child("Arm/Claw");
    Node* spark = Pool().SpawnBulletExplode("Spark", {});
    spark->SetParent(node);
    claw->SetParent(nullptr);
    claw->SetPosition({5, 5});
    Ref<Node> memory = node;
    Ref<Machine> part = machine;
    machine->Start(machine->Ring());
    machine->CallLater("Ring", 0.05f);
    MoveTo(claw, {0, 0}, 1);

    Pool().ReturnObject(node);
    EXPECT_EQ(memory, nullptr);
    EXPECT_EQ(part, nullptr);
    EXPECT_EQ(node->Child("Arm/Claw"), claw);
    EXPECT_EQ(claw->Place(), (Vec2{0, 1}));
    EXPECT_EQ(claw->Turn(), 30);
    EXPECT_EQ(Pool().ObjectCount("Spark"), 1) << "it has a home of its own";
    EXPECT_EQ(Pool().SpawnEnemy("Machine", true), node);
    Run(0.5f);
    EXPECT_EQ(machine->rings, 0);
    EXPECT_EQ(claw->Place(), (Vec2{0, 1}));

    // One that has lost a part is not used again.
    claw->Destroy();
    Run(0.1f);
    Pool().ReturnObject(node);
    EXPECT_EQ(Pool().ObjectCount("Machine"), 0);
}

TEST_F(PoolingTest, ShotsThatHaveLeftComeBack) {
    Bullet* bolt = Pool().SpawnBullet("Bolt");
    Bullet* other = Pool().SpawnBullet("Bolt", "bossbullet/");
    EXPECT_EQ(other->damage, 5);
    bolt->GetNode()->SetPosition({0, 4});
    bolt->Setup({0, 1}, 10, 1);
    // Off the screen too, but a tween will lead it back; and one that stands there.
    other->GetNode()->SetPosition({0, 7});
    MoveTo(other->GetNode(), {0, 12}, 2, {.ease = Ease::Linear});
    Node* enemy = Pool().SpawnObject("Machine", {0, 12}, true, "Enemies/");
    Run(1.2f);
    EXPECT_TRUE(bolt->GetNode()->Get<Pooled>()->IsWaiting());
    EXPECT_FALSE(other->GetNode()->Get<Pooled>()->IsWaiting());
    Run(2);
    EXPECT_FALSE(other->GetNode()->Get<Pooled>()->IsWaiting());
    EXPECT_FALSE(enemy->Get<Pooled>()->IsWaiting());
}

TEST_F(PoolingTest, LevelsAreProvidedFor) {
    int prepared = 0;
    auto prepare = [&](Node& node) {
        EXPECT_FALSE(node.IsLive());
        ++prepared;
    };
    Pool().Provide("Machine", "Enemies/", 5, prepare);
    EXPECT_EQ(Pool().ObjectCount("machine"), 5);
    Pool().Provide("Machine", "Enemies/", 3, prepare);
    EXPECT_EQ(Pool().ObjectCount("Machine"), 3);
    EXPECT_EQ(prepared, 5);
    Pool().ReleseObject("Machine", 3);
    EXPECT_EQ(Pool().ObjectCount("Machine"), 3) << "never all";
    Node* taken = Pool().SpawnEnemy("Machine", true);
    EXPECT_FALSE(taken->IsDoomed());
}

// Taken, given back at once or later, destroyed, switched off and put on each other at random.
TEST_F(PoolingTest, AStormMixesUpNothing) {
    std::mt19937 random(5);
    auto chance = [&](size_t of) { return static_cast<size_t>(random() % of); };
    std::vector<Ref<Node>> taken;
    for (int frame = 0; frame < 1500; ++frame) {
        const char* names[][2] = {{"Machine", "Enemies/"}, {"Spark", "Effects/"}, {"Bolt", "Bullets/"}};
        auto [name, folder] = names[chance(3)];
        Node* fresh = Pool().SpawnObject(name, chance(4) > 0, folder);
        EXPECT_EQ(fresh->name, name);
        EXPECT_TRUE(std::find(taken.begin(), taken.end(), fresh) == taken.end()) << "it was in use";
        taken.push_back(fresh);
        Node* node = taken[chance(taken.size())];
        Node* other = taken[chance(taken.size())];
        if (node) {
            switch (chance(7)) {
                case 0: Pool().ReturnObject(node); break;
                case 1: Pool().ReturnObject(node, 0.1f); break;
                case 2: node->SetActive(!node->IsActive()); break;
                case 3: node->SetParent(other); break;
                case 4:
                    if (chance(4) == 0) node->Destroy();
                    break;
                case 5:
                    if (Node* claw = node->Child("Arm/Claw")) claw->SetParent(other);
                    break;
                default:
                    if (auto* machine = node->Get<Machine>()) machine->Start(machine->Ring());
                    break;
            }
        }
        Stage::AdvanceFrame();
        std::erase_if(taken, [](const Ref<Node>& node) { return !node; });
    }
    EXPECT_LT(Stage::NodeCount(), 5000u);
}

}   // namespace
