/*
 * Plays pickups, drones and homing missiles through simulated frames and checks the state they
 * leave on the battle and the ship. The tests fly the ship in before they spawn anything, and the
 * pickup tests share one helper that takes an item from the pool and sets it scattering. Items are
 * held across frames through a Ref, which turns null once the item is collected or times out, so a
 * test can watch for that moment.
 */
#include "game/battle/player/drones/base_drone.h"
#include "game/battle/player/drones/drone_controller.h"
#include "game/battle/player/magnet.h"
#include "game/battle/player/pickups/item.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/heat_seeking_missile.h"
#include "harness/battle.h"

namespace {

Item* Drop(const std::string& name, Vec2 position) {
    Item* item = Pooling::Instance().SpawnObject(name, position, true, "Items/")->Get<Item>();
    item->InititalScatter();
    item->itemName = name.starts_with("Coin") ? "Coin" : name;
    return item;
}

}   // namespace

TEST_F(BattleTest, MagnetCollectsCoinsAndBoostTriplesThem) {
    FlyIn();
    auto collect = [&](int value) {
        // The cast is unchecked and relies on the Coin2 prefab carrying a Coin.
        auto* coin = static_cast<Coin*>(Drop("Coin2", ship->GetNode()->WorldPosition() + Vec2{0, 0.8f}));
        coin->coinValue = value;
        Ref<Item> remaining = coin;
        Run(2);
        EXPECT_FALSE(remaining);
    };
    collect(50);
    EXPECT_EQ(battle->collectedGold, 50);
    keeper->AddBuffTime("GOLD_BOOST", 1);
    collect(50);
    // Gold adds up within the test: 50 from the first coin plus 3 * 50 from the boosted one.
    EXPECT_EQ(battle->collectedGold, 200);
}

TEST_F(BattleTest, PickupTimeoutPausesBetweenWaves) {
    FlyIn();
    // With the pull cancelled the item isn't drawn to the ship, so the time until its Ref clears
    // measures the timeout.
    ship->magnet->CancelPull();
    auto lifetime = [&](bool pause) {
        float dropped = Time::Now();
        Ref<Item> item = Drop("ItemShield", {0, 4});
        Run(1.2f);   // it has stopped and its timeout has started
        // Both variants run the same 1.2 + 1 seconds here, so the only difference is the one
        // second in which the countdown stands still: 5.35 against 6.35.
        battle->powerupCountDownRate = pause ? 0 : 1;
        Run(1);
        battle->powerupCountDownRate = 1;
        TimeWhile([&] { return item != nullptr; });
        return Time::Now() - dropped;
    };
    EXPECT_NEAR(lifetime(false), 5.35f, 0.35f);
    EXPECT_NEAR(lifetime(true), 6.35f, 0.35f);
}

// A released pickup falls again and can be pulled in later.
TEST_F(BattleTest, DeathReleasesPulledPickups) {
    FlyIn();
    ship->magnet->useMaxRange = true;
    Ref<Item> item = Drop("ItemOverload", {0, 4});
    // Long enough for the pull to begin and too short for the item to arrive, so the hit catches
    // it on its way.
    Run(0.3f);
    EXPECT_TRUE(item->beingPull);
    ship->ShipGetHit();
    Run(0.5f);
    ASSERT_TRUE(item);
    EXPECT_FALSE(item->beingPull || ship->overLoading);
    ship->Revive();
    Run(2);
    EXPECT_FALSE(item);
    EXPECT_TRUE(ship->overLoading);
}

TEST_F(BattleTest, DronesFollowShip) {
    keeper->UnlockDrone(DRONE_NAME::Falcon);
    keeper->SelectDrone1(DRONE_NAME::Falcon);
    FlyIn();
    BaseDrone* falcon = ship->CurrentDrones()[0];
    ASSERT_TRUE(falcon);
    EXPECT_FALSE(ship->CurrentDrones()[1]);
    Run(2);
    EXPECT_NEAR(Distance(falcon->GetNode()->WorldPosition(), ship->GetNode()->WorldPosition() + Vec2{-1.2f, -0.2f}), 0,
                0.2f);
    ship->ShipGetHit();
    EXPECT_FALSE(falcon->GetNode()->IsActive());
    ship->Revive();
    Run(1.2f);
    EXPECT_TRUE(falcon->GetNode()->IsActive());
}

TEST_F(BattleTest, MissilesHomeOrFlyStraight) {
    Prefab::Add("Prefabs/Bullets/PlainMissile", Json::Parse(R"({"Seeking": {}, "HeatSeekingMissile": {}})"));
    FlyIn();
    Node* target = Node::Create("Target");
    target->SetWorldPosition({2, 4});
    // Without a target the missile keeps its first direction, {-1, 0}, so its y stays 0.
    auto shoot = [&](Node* at) {
        Node* node = Pooling::Instance().SpawnObject("PlainMissile", {0, 0}, true, "Bullets/");
        node->Get<HeatSeekingMissile>()->Shoot(at, {-1, 0}, 0, false);
        return node;
    };
    Node *straight = shoot(nullptr), *steered = shoot(target);
    Run(0.1f);
    EXPECT_FLOAT_EQ(straight->WorldPosition().y, 0);
    EXPECT_GT(steered->WorldPosition().y, 0);
    float nearest = 100;
    // The missile may pass the target and fly on, so its closest approach is tracked frame by
    // frame.
    for (int frame = 0; frame < 120; ++frame) {
        Scene::AdvanceFrame();
        nearest = std::min(nearest, Distance(steered->WorldPosition(), target->WorldPosition()));
    }
    EXPECT_LT(nearest, 0.5f);
}
