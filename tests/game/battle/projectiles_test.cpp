/*
 * Checks how projectiles and the zones they leave move, land, hurt and disappear. Two tests try
 * the trajectory math alone with plain vectors. The others spawn prefabs into an arena, step its
 * world by seconds or frames and often watch a Ref, which turns null when the projectile is
 * removed. The last one turns to an elite enemy, its bullet speed and its rotation on death.
 */
#include <gtest/gtest.h>

#include "game/battle/enemies/elites/elite.h"
#include "game/battle/projectiles/aoe_bullet.h"
#include "game/battle/projectiles/curve_missile.h"
#include "game/battle/projectiles/heat_seeking_missile.h"
#include "game/battle/projectiles/slow_zone.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/battle/projectiles/trajectory.h"
#include "game/data/static.h"
#include "harness/arena.h"
#include "platform/graphics/particles.h"

namespace {

struct ProjectileTest : testing::Test, Arena {
    template <class Type>
    static Type* Shot(const std::string& name, Vec2 position = {}) {
        // The prefab has to carry the requested type, as the tests use the result without a check.
        return Pooling::Instance().SpawnObject(name, position, true, "Bullets/")->Get<Type>();
    }
    BaseEnemy* Target(Vec2 position) {
        BaseEnemy* enemy = Spawn("Worker1", position);
        // A round 100, so the damage can be read off what is left.
        enemy->health.Set(100);
        return enemy;
    }
};

}   // namespace

TEST(Trajectory, BounceKeepsAMinimumAngle) {
    // A side wall mirrors left and right, 180 - 200 = -20, and the top or bottom flips the sign,
    // -40 to 40. Results too close to the wall's normal or to the wall itself are turned further:
    // -88 on a side wall would give -92 and becomes -152.
    const struct {
        float before;
        Wall wall;
        float after;   // degrees
    } cases[] = {
        {-40, Wall::Side, -140},       {200, Wall::Side, -20},  {-40, Wall::TopOrBottom, 40},
        {-88, Wall::TopOrBottom, 62},   // nearly straight back: 30 - 2 degrees off the vertical
        {92, Wall::TopOrBottom, -118}, {-88, Wall::Side, -152},   // along the wall: thrown back across the screen
    };
    // The difference is wrapped, so angles a full turn apart count as equal.
    for (const auto& [before, wall, after] : cases)
        EXPECT_NEAR(WrapAngle(Bounce(FromAngle(before), wall, 30).Angle() - after), 0, 0.1f) << before;
}

TEST(Trajectory, SteeringIsLimited) {
    // Straight up is 90 degrees, and a turn of at most 4 gives 86 to the right or 94 to the left,
    // however far round the target is.
    EXPECT_NEAR(SteerTowards({0, 1}, {5, 0}, 4).Angle(), 86, 0.01f);
    EXPECT_NEAR(SteerTowards({0, 1}, {-5, 0}, 4).Angle(), 94, 0.01f);
    EXPECT_NEAR(SteerTowards({0, 1}, {0.9f, 0}, 4).Angle(), 90, 0.01f);   // too close
}

TEST_F(ProjectileTest, CurveMissileLandsInItsRingAndWaitsDuringAPause) {
    Ref<CurveMissile> missile = Shot<CurveMissile>("CurveMissile");
    missile->Launch({1, 0}, {0, 2}, {0, -2});
    // The ring is there from the launch on, at the point where the missile will land.
    Ref<ExplodeZone> zone = Scene::Find<ExplodeZone>();
    ASSERT_TRUE(zone);
    EXPECT_EQ(zone->GetNode()->WorldPosition(), (Vec2{0, -2}));
    world.Run(10 * Time::frame);
    EXPECT_GT(missile->GetNode()->WorldPosition().x, 0.3f);
    // Two seconds of stopped time must not bring the landing closer. The missile still flies after
    // 10 + 12 = 22 frames of running time and has landed after 27.
    Time::SetScale(0);
    world.Run(2);
    Time::SetScale(1);
    world.Run(12 * Time::frame);
    EXPECT_TRUE(missile);
    world.Run(5 * Time::frame);
    EXPECT_FALSE(missile);
    EXPECT_TRUE(zone->GetNode()->Child("blast")->IsActive());
    EXPECT_FALSE(zone->GetNode()->Get<Collider>()->IsEnabled());
    world.Run(1);
    EXPECT_FALSE(zone);

    // Removed in flight, it leaves no ring behind.
    missile = Shot<CurveMissile>("CurveMissile");
    missile->Launch({1, 0}, {0, 2}, {0, -2});
    // No frame runs before the check, so the ring has to go together with the missile.
    battle->RemoveBullet(missile);
    EXPECT_FALSE(Scene::Find<ExplodeZone>());
}

TEST_F(ProjectileTest, ZoneOnATimerHurts) {
    auto* zone = Shot<ExplodeZone>("ExplodeZone");
    zone->ShowWarning({1, 1});
    // The collider stays off during the warning and comes on when the second is over, between the
    // checks at 0.9 and 1.1.
    zone->SelfDestruct(1);
    world.Run(0.9f);
    EXPECT_FALSE(zone->GetNode()->Get<Collider>()->IsEnabled());
    world.Run(0.2f);
    EXPECT_TRUE(zone->GetNode()->Get<Collider>()->IsEnabled());
}

TEST_F(ProjectileTest, LobbedShotLightsItsZone) {
    Ref<ToxicZone> zone = Shot<ToxicZone>("SuperShooterBulletRing");
    Ref<Bullet> shot = Shot<Bullet>("TankerBullet");
    shot->StartCoroutine(LobIntoZone(shot->GetNode(), LobPath({0, 2}, {-1, 0}, {1, 0}, 9), zone, 2, 1));
    // The zone moves to the end of the path at once, while the shot is still in the air, and can't
    // hurt until it lands.
    EXPECT_LT(Distance(zone->GetNode()->WorldPosition(), {1, 0}), 0.01f);
    EXPECT_FALSE(zone->GetNode()->Get<Collider>()->IsEnabled());
    ASSERT_TRUE(world.RunUntil([&] { return !shot; }, 1));
    EXPECT_TRUE(zone->GetNode()->Get<Collider>()->IsEnabled());
    world.Run(1.1f);
    EXPECT_FALSE(zone);
}

TEST_F(ProjectileTest, EnergyBlastFiresOnlyIfItHitsNothing) {
    for (bool isHit : {true, false}) {
        Ref<Bullet> orb = Shot<Bullet>("EnergyBlast", {0, 3});
        orb->Setup({0, -1}, 0.5f, 1);
        world.Run(1.5f);
        // The orb is still alive here and isn't listed itself, so an empty list means that it
        // hasn't fired yet.
        EXPECT_TRUE(battle->EnemyBullets().empty());
        // A hit without an enemy is enough to call off the burst. Either way the orb is gone in
        // the end.
        if (isHit) orb->HitEnemy(nullptr);
        EXPECT_EQ(world.RunUntil([&] { return !battle->EnemyBullets().empty(); }, 2), !isHit);
        world.Run(1);
        EXPECT_FALSE(orb);
    }
}

TEST_F(ProjectileTest, SlowZoneReportsTheShip) {
    // The zone notices the ship through its collider, which the arena's ship gets only here.
    ship->Add<CircleCollider>();
    auto* zone = Shot<SlowZone>("BossBullet/SlowZone", ship->WorldPosition());
    std::vector<bool> reports;
    zone->ActShipCollision = [&](bool isInside) { reports.push_back(isInside); };
    world.Run(0.1f);
    ship->SetWorldPosition({0, 3});
    world.Run(0.1f);
    EXPECT_NE(zone->GetNode()->FindDescendant("web")->LocalRotation(), 0);
    battle->RemoveBullet(zone);
    // One report for entering, one for leaving and one for the removal, even though the ship is
    // already outside. A receiver has to accept a repeated false.
    EXPECT_EQ(reports, (std::vector{true, false, false}));
}

TEST_F(ProjectileTest, SplashSparesTheDirectHitAndDistantEnemies) {
    Prefab::Add("Prefabs/Bullets/Splash", Json::Parse(R"({"AoeBullet": {"damage": 40}})"));
    BaseEnemy *hit = Target({0, 2}), *near = Target({0.8f, 2}), *far = Target({-2, 2});
    Ref<AoeBullet> bullet = Shot<AoeBullet>("Splash", {0, 2});
    // A hit this early is ignored, and the bullet survives to strike again below.
    bullet->HitEnemy(hit);   // not on screen yet
    world.Run(3);
    ASSERT_TRUE(bullet);
    bullet->HitEnemy(hit);
    EXPECT_FALSE(bullet);
    // The splash deals half of the 40, so the neighbour 0.8 away drops to 80, and the one 2 away
    // is out of reach. The enemy that was hit gets nothing from the splash.
    EXPECT_EQ(hit->health.health, 100);
    EXPECT_EQ(near->health.health, 80);
    EXPECT_EQ(far->health.health, 100);
}

TEST_F(ProjectileTest, MissileWithoutTargetBurstsAtTheEdge) {
    for (int round = 0; round < 20; ++round) {
        Ref<HeatSeekingMissile> missile = Shot<HeatSeekingMissile>("HeatSeekingMissile", {0, -3});
        missile->Shoot(nullptr, {0, 1}, 0, false);
        Vec2 last;
        // The comma expression stores the position while the missile lives and then yields false,
        // so last ends up as the place where it was seen just before it burst.
        ASSERT_TRUE(world.RunUntil([&] { return !missile || (last = missile->GetNode()->WorldPosition(), false); }, 5));
        // The larger of the two overshoots belongs to the edge the missile reached, and -0.2 means
        // 0.2 inside it.
        EXPECT_NEAR(std::max(std::abs(last.x) - Static::MaxX(), std::abs(last.y) - Static::MaxY()), -0.2f, 0.11f);
    }
}

// The target is in the middle of the missile's tightest circle.
TEST_F(ProjectileTest, PowerUpMissileThatCanOnlyCircleItsTargetBursts) {
    BaseEnemy* target = Target({2.1f, 0});
    world.Run(3);   // until it is in place
    Ref<HeatSeekingMissile> missile = Shot<HeatSeekingMissile>("HeatSeekingMissile");
    missile->SetDamage(10);
    missile->Shoot(target->GetNode(), {0, 1}, 0, true);
    // The missile gives up after about six seconds: it is there at 5.9 and gone at 6.1. The
    // target's full health shows that it burst without a hit.
    world.Run(5.9f);
    EXPECT_TRUE(missile);
    world.Run(0.2f);
    EXPECT_FALSE(missile);
    EXPECT_EQ(target->health.health, 100);
}

TEST_F(ProjectileTest, EliteIgnoresTheWavesSpeedModifierAndEndsUpright) {
    Prefab::Add("Prefabs/Enemies/PlainElite",
                Json::Parse(R"({"Elite": {}, "children": [{"name": "Body", "drawing": "Enemies/Shooter"}]})"));
    BaseEnemy* elite = Spawn("PlainElite");
    // Read before the call, so the check holds whatever speed the prefab starts with.
    const float speed = elite->bulletSpeed;
    elite->ReassignMobBevior({}, GameData::Instance()->difficultScaling, 3);
    EXPECT_EQ(elite->bulletSpeed, speed);
    // Tilted first, so the upright angle after Die can't be just the one it spawned with.
    elite->GetNode()->SetLocalRotation(30);
    elite->Die(false);
    EXPECT_EQ(elite->GetNode()->LocalRotation(), 0);
}
