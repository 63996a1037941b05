#include "game/battle/player/pickups/item.h"
#include "game/battle/pooling.h"
#include "harness/wave_scene.h"

namespace {

struct DropsTest : testing::Test {
    void SetUp() override {
        for (const char* name : {"Coin1", "Coin2", "Coin3", "Coin4"}) {
            Prefab::Add(std::string("Prefabs/Items/") + name, Json::Parse(R"({ "Coin": {} })"));
        }
        for (const char* name : {"Gun", "Shield"}) {
            Prefab::Add(std::string("Prefabs/Items/") + name, Json::Parse(R"({ "Item": {} })"));
        }
    }
    // Starts a wave of `count` enemies.
    void StartWave(size_t count) {
        GameWave wave = scene.CreateWave("line-curtain");
        wave.enemies.resize(count);
        wave.enemySlots.resize(count);
        // The fifth kill of the wave drops both items, whatever the drop rate is at that time.
        wave.dropPowerUpWhen = {{5, {"Gun", "Shield"}}};
        scene.Start(std::move(wave));
        battle.levelDropItems = {{.itemName = "Gun", .dropRate = 30}, {.itemName = "Shield", .dropRate = 0.9f}};
    }
    // Taking the last enemy leaves the indices of the others unchanged.
    void Kill() { scene.Kill(battle.Enemies().back()); }

    WaveScene scene;
    WaveTestController& battle = *scene.battle;
};

TEST_F(DropsTest, GoldUsesLargestCoins) {
    StartWave(2);
    battle.Enemies()[1]->goldCarry = 1567;
    Kill();
    std::vector<std::pair<std::string, int>> coins;
    for (Item* item : battle.Items()) {
        EXPECT_EQ(item->itemName, "Coin");
        coins.emplace_back(item->GetNode()->name, dynamic_cast<Coin*>(item)->coinValue);
    }
    // The gold is split from the largest coin down: 1250 + 250 + 50 + 10 make 1560, and the
    // remaining 7 go into one more small coin with a lower value.
    EXPECT_EQ(coins, (std::vector<std::pair<std::string, int>>{
                         {"Coin4", 1250}, {"Coin3", 250}, {"Coin2", 50}, {"Coin1", 10}, {"Coin1", 7}}));
    battle.Enemies()[0]->enemyType = EnemyType::Boss;
    Kill();
    // The boss adds seven items to the five coins, and its death, the last one, ends the wave.
    EXPECT_EQ(battle.Items().size(), 5u + 7);
    EXPECT_EQ(battle.wavesEnded, 1);
}

TEST_F(DropsTest, PowerUpDropRules) {
    StartWave(10);
    battle.SetDropRate(100, 4);
    scene.world.Run(1);
    // The rate grows by the second argument per second: 100 + 4 after one second. A drop sets it
    // back to 100.
    EXPECT_NEAR(battle.currentPowerUpDropRate, 104, 0.1f);
    Kill();
    ASSERT_EQ(battle.Items().size(), 1u);
    EXPECT_EQ(battle.Items()[0]->itemName, "Gun") << "a weight below 1 counts as 0";
    EXPECT_EQ(battle.currentPowerUpDropRate, 100);
    Kill();
    EXPECT_EQ(battle.Items().size(), 1u) << "no duplicate of an item on screen";
    battle.RemoveDropItem(battle.Items()[0]);
    // No time passes between the following kills, so the rate can't grow and stays 0.
    battle.currentPowerUpDropRate = 0;
    Kill();
    Kill();
    EXPECT_TRUE(battle.Items().empty());
    Kill();
    EXPECT_EQ(battle.Items().size(), 2u) << "the fifth kill has scripted drops";
    // The higher index goes first, as removing an item shifts those after it.
    battle.RemoveDropItem(battle.Items()[1]);
    battle.RemoveDropItem(battle.Items()[0]);
    battle.SetDropRate(100, 0);
    while (battle.Enemies().size() > 3) Kill();
    battle.RemoveDropItem(battle.Items()[0]);
    // The rate is 100 and no item is on screen, but with three enemies left a kill drops nothing.
    Kill();
    EXPECT_TRUE(battle.Items().empty());
}

TEST_F(DropsTest, FindsNearestEnemyOnScreen) {
    StartWave(4);
    // The last one is closest but off screen, so it is ignored. The second and third are both 1
    // away and keep their order in the list.
    const Vec2 positions[] = {{0, 3}, {1, 0}, {-1, 0}, {0, 0.5f}};
    for (size_t index = 0; index < 4; ++index) {
        battle.Enemies()[index]->GetNode()->SetWorldPosition(positions[index]);
        battle.Enemies()[index]->inScreen = index != 3;
    }
    auto node = [&](size_t index) { return battle.Enemies()[index]->GetNode(); };
    Node* source = Node::Create("Source");
    EXPECT_EQ(battle.EnemysNearestToObject(source), (std::vector<Node*>{node(1), node(2), node(0)}));
    EXPECT_EQ(battle.EnemyNearestToObject(source), node(1));
    // The range includes its limit: an enemy at exactly 1 is found, while 0.9 finds none.
    EXPECT_EQ(battle.EnemyNearestToObject(source, 1), node(1));
    EXPECT_EQ(battle.EnemyNearestToObject(source, 0.9f), nullptr);
    EXPECT_EQ(battle.EnemyNearestToObjectExcept(source, node(1)), node(2));
}

}   // namespace
