/*
 * Puts single enemies on a battlefield, gives them orders and checks their shots, deaths and
 * lunges. An order goes straight to a behavior of the enemy, which stays busy until the action is
 * over; bullets and enemies are then read from the GameController's lists. Cases within a test
 * share one world, so a case has to clear away its enemy and its shots before the next begins.
 */
#include "game/battle/enemies/attack.h"
#include "game/battle/enemies/stalk.h"
#include "game/battle/projectiles/bullet.h"
#include "game/data/game_data.h"
#include "harness/battlefield.h"
#include "platform/graphics/visual.h"

namespace {

struct CreepTest : testing::Test, Battlefield {
    const std::vector<Bullet*>& Shots() { return GameController::Instance()->EnemyBullets(); }
    // The enemy must have been added with the Shoot behavior: at() throws if it is missing, and
    // the cast itself checks nothing.
    static Attack& AttackOf(BaseEnemy* enemy) {
        return static_cast<Attack&>(*enemy->behaviors.at(BehaviorType::Shoot));
    }
};

}   // namespace

TEST_F(CreepTest, FiresOneShotPerOrder) {
    ship->SetWorldPosition({3, 0});
    const struct {
        const char* name;
        ActionType order;
        float bulletSpeed;
        const char* bullet;   // null if it doesn't shoot
        Vec2 speed;           // units/s
    } cases[] = {
        {"Worker1", ActionType::Shoot, 12, "EnemyBulletSlow", {0, -12}},
        {"Worker1", ActionType::AimShoot, 12.01f, "EnemyBullet", {0, -12.01f}},
        {"Soldier", ActionType::ShootFree, 5, "EnemyBulletSlow", {0, -5}},
        {"Soldier", ActionType::AimShoot, 8, "EnemyBulletSlow", {6, 0}},
        {"Stalker", ActionType::Shoot, 5, nullptr, {}},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(std::string(expected.name) + " " + std::to_string(static_cast<int>(expected.order)));
        BaseEnemy* enemy = Add(expected.name, {}, {.baseHP = 10, .behaviors = {BehaviorType::Shoot}});
        enemy->bulletSpeed = expected.bulletSpeed;
        world.Run(0.1f);
        AttackOf(enemy).Action({.action = expected.order});
        // The shot has to come between 0.45 and 0.8 seconds after the order.
        world.Run(0.45f);
        EXPECT_TRUE(Shots().empty()) << "fired before the wind-up ended";
        world.Run(0.35f);
        // Stops the test on a wrong count, so the first element is read only if there is one.
        ASSERT_EQ(Shots().size(), expected.bullet ? 1 : 0);
        if (expected.bullet) {
            Bullet* shot = Shots()[0];
            EXPECT_EQ(shot->GetNode()->name, expected.bullet);
            // The direction is the way covered in one step, so dividing by the step's length gives
            // units per second.
            EXPECT_LT(Distance(shot->direction / Time::step, expected.speed), 0.1f);
            // The bullet's picture points backwards, so its flight is opposite to the node's up
            // direction.
            EXPECT_LT(Distance(-shot->GetNode()->Up(), expected.speed.Normalized()), 0.01f);
            GameController::Instance()->RemoveEnemyBullet(shot);
        }
        // The enemy remains busy after firing, and a Stalker does so even though it has nothing to
        // fire. Later it must be free and upright again.
        EXPECT_FALSE(enemy->isFree());
        world.Run(3);
        EXPECT_TRUE(enemy->isFree());
        EXPECT_EQ(enemy->GetNode()->LocalRotation(), 0);
        GameController::Instance()->RemoveEnemy(enemy, false, true);
    }
}

// An opaque flash would cover the outline.
TEST_F(CreepTest, HitsOnlyAddLight) {
    std::vector<std::string> names{"FastAsteroid", "MinerAsteroid"};
    for (const auto& [name, _] : GameData::Instance()->enemies) names.push_back(name);
    for (const std::string& name : names) {
        const auto* enemy = Pooling::Instance().SpawnEnemy(name, false)->Get<BaseEnemy>();
        if (enemy->flashRenderer) EXPECT_EQ(enemy->flashRenderer->flashColor.alpha, 0) << name;
    }
}

TEST_F(CreepTest, DeathCancelsShot) {
    // The second life may get the node of the first from the pool. The checks before the order
    // show that neither the turn nor the glow of the interrupted shot is carried over.
    for (int life = 0; life < 2; ++life) {
        BaseEnemy* enemy = Add("Soldier", {1, 1}, {.baseHP = 10, .behaviors = {BehaviorType::Shoot}});
        Node* node = enemy->GetNode();
        EXPECT_EQ(node->LocalRotation(), 0);
        EXPECT_FALSE(node->FindDescendant("charge")->IsActive());
        AttackOf(enemy).Action({.action = ActionType::AimShoot});
        // This is still within the wind-up, so the enemy dies turned and charging but before it
        // has fired.
        world.Run(0.4f);
        EXPECT_NE(node->LocalRotation(), 0);
        EXPECT_TRUE(node->FindDescendant("charge")->IsActive());
        enemy->TakeDamage(10);
        EXPECT_FALSE(node->IsActive());
        world.Run(4);
        EXPECT_TRUE(Shots().empty());
    }
}

TEST_F(CreepTest, OffscreenShotsAreRemoved) {
    const struct {
        float from, towards;
    } cases[] = {{2, -4}, {6.5f, 20}};   // the second shot is never on screen
    for (const auto& shot : cases) {
        BaseEnemy* enemy = Add("Soldier", {0, shot.from}, {.baseHP = 10, .behaviors = {BehaviorType::Shoot}});
        enemy->bulletSpeed = 10;
        ship->SetWorldPosition({0, shot.towards});
        AttackOf(enemy).Action({.action = ActionType::AimShoot});
        EXPECT_TRUE(world.RunUntil([&] { return Shots().size() == 1; }, 1));
        EXPECT_TRUE(world.RunUntil([&] { return Shots().empty(); }, 3));
    }
}

TEST_F(CreepTest, HitOnlyOnScreenAndDiesOnce) {
    auto target = Prefab::Read(Json::Parse(R"({"tag": "Bullet", "layer": "ShipBullet", "Circle": {}, "Bullet": {}})"),
                               "a shot that stays");
    BaseEnemy* outside = Add("Worker1", {0, 9}, {.baseHP = 10});
    BaseEnemy* inside = Add("Worker1", {0, 2}, {.baseHP = 10});
    world.Run(0.1f);
    // A motionless bullet with deadly damage is put on each enemy. Only the one at height 2 may
    // die; the one at height 9 is off screen and ignores it.
    for (BaseEnemy* enemy : {outside, inside})
        target->Instantiate(enemy->GetNode()->WorldPosition())->Get<Bullet>()->damage = 10;
    world.Run(0.1f);
    EXPECT_EQ(GameController::Instance()->Enemies(), std::vector{outside});
    outside->TakeDamage(9.9f);
    EXPECT_TRUE(outside->GetNode()->IsActive());
    outside->TakeDamage(0.1f);
    // The 10 points are used up by 9.9 and 0.1, and the enemy is already gone. This further hit
    // must do no harm; the pointer is still usable because the node is pooled, not destroyed.
    outside->TakeDamage(1);
    EXPECT_TRUE(GameController::Instance()->Enemies().empty());
}

TEST_F(CreepTest, StalkerLungesHalfway) {
    // The lunge covers half the distance to the ship, but at least 2.5 and at most 4.5: half of 3
    // is 1.5 and becomes 2.5, half of 7 is 3.5, and half of 9.5 is 4.75 and becomes 4.5.
    const struct {
        float distance, reach;
    } cases[] = {{3, 2.5f}, {7, 3.5f}, {9.5f, 4.5f}};
    for (const auto& expected : cases) {
        ship->SetWorldPosition({0, -4.8f});
        Vec2 position{0, -4.8f + expected.distance};
        BaseEnemy* enemy = Add("Stalker", position, {.baseHP = 10, .behaviors = {BehaviorType::Stalk}});
        auto* stalk = static_cast<Stalk*>(enemy->behaviors.at(BehaviorType::Stalk));
        stalk->accels = {6, 6};
        world.Run(0.1f);
        stalk->Action({.action = ActionType::Stalk});
        EXPECT_FALSE(enemy->isFree());
        EXPECT_TRUE(world.RunUntil([&] { return enemy->isFree(); }, 5));
        // Whatever the node was attached to during the lunge, it has to be on its own again
        // afterwards.
        EXPECT_EQ(enemy->GetNode()->Parent(), nullptr);
        // It overshoots slightly.
        float reach = Distance(enemy->GetNode()->WorldPosition(), position) / expected.reach;
        // For the middle case this allows an end between 3.5 and about 4.03 units from the start.
        EXPECT_TRUE(reach > 1 && reach < 1.15f) << reach;
        GameController::Instance()->RemoveEnemy(enemy, false, true);
    }
}
