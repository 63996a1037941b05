/*
 * Checks when meteor turrets shoot, where their shots go and that a dead one stops. Shots reads
 * the battle's list of enemy bullets, so each test counts the shots still in flight.
 */
#include "game/battle/projectiles/bullet.h"
#include "harness/battlefield.h"

namespace {

struct MeteorTurretTest : testing::Test, Battlefield {
    const std::vector<Bullet*>& Shots() { return GameController::Instance()->EnemyBullets(); }
};

}   // namespace

TEST_F(MeteorTurretTest, AimedShotsDriftWithTurret) {
    ship->SetWorldPosition({2.5f, 3});
    BaseEnemy* turret = Add("MeteorTurretB", {0, 3}, {.baseHP = 10, .enemyType = EnemyType::Meteor});
    turret->bulletSpeed = 5;
    turret->Floating(0.5f);
    ASSERT_TRUE(world.RunUntil([&] { return Shots().size() == 1; }, 2));
    Bullet* shot = Shots()[0];
    // The direction is the movement of one step, so this is the speed per second.
    EXPECT_NEAR(shot->direction.Length() / Time::step, 3, 0.01f);
    EXPECT_NEAR(shot->direction.Angle(), 0, 1);
    Vec2 before = shot->GetNode()->WorldPosition();
    world.Run(0.2f);
    // The shot flies level at a ship of equal height, yet sinks with the turret: 0.5 a second for
    // 0.2 seconds is 0.1.
    EXPECT_NEAR(shot->GetNode()->WorldPosition().y - before.y, -0.1f, 0.03f);
    world.Run(1.7f);
    EXPECT_LE(Shots().size(), 1u) << "it pauses between shots";
}

TEST_F(MeteorTurretTest, SpinningTurretFiresBursts) {
    BaseEnemy* turret = Add("MeteorTurret3Gun", {0, 0}, {.baseHP = 10, .enemyType = EnemyType::Meteor});
    // Shots this slow hardly move, so the early ones are still there to be counted.
    turret->bulletSpeed = 0.1f;
    world.Run(2);
    EXPECT_EQ(Shots().size(), 9u);
    turret->TakeDamage(10);
    world.Run(3);
    EXPECT_EQ(Shots().size(), 9u);
}
