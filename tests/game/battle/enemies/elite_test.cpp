/*
 * Brings single elites into a battle and checks their attacks, their timing and what is left after
 * their death. Enter starts a wave cut down to one elite, and Spawn takes a projectile straight
 * from the pool to test it without its shooter. EveryElite runs the same two life cycles over a
 * table of elites, and the other tests each pin down one elite or projectile. Many checks concern
 * pooled objects, which come back in a later life and must not carry anything over.
 */
#include "game/battle/enemies/elites/elite_bullets.h"
#include "game/battle/enemies/elites/elite_saw.h"
#include "game/battle/enemies/elites/voodoo_bullets.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/heat_seeking_missile.h"
#include "game/battle/projectiles/slow_zone.h"
#include "game/battle/projectiles/toxic_box.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "harness/wave_scene.h"
#include "platform/graphics/beam.h"

namespace {

struct EliteTest : testing::Test {
    // Starts a wave of just this elite, and waits until it is in its slot.
    BaseEnemy* Enter(const std::string& name) {
        GameWave wave = scene.CreateWave("elite-champion", name);
        // One enemy and one slot remain, so the elite is the enemy at index 0 below.
        wave.enemies.resize(1);
        wave.enemySlots.resize(1);
        scene.Start(std::move(wave));
        BaseEnemy* elite = scene.battle->Enemies().at(0);
        // A timeout only records a failure; the elite is returned all the same.
        EXPECT_TRUE(world.RunUntil([&] { return elite->atEndPoint; }, 10));
        return elite;
    }
    template <class Type>
    static Type* Spawn(const char* name, Vec2 position) {
        return Pooling::Instance().SpawnObject(name, position, true, "Bullets/")->Get<Type>();
    }
    // A shot in flight keeps its warning line.
    static bool IsAnyBeamOn() {
        return std::ranges::any_of(Scene::FindAll<Beam>(), [](const Beam* beam) {
            return beam->IsActiveAndEnabled() && !beam->GetNode()->GetInParents<Bullet>();
        });
    }

    // Must be declared before the reference below, which is bound to its world.
    WaveScene scene;
    World& world = scene.world;
};

struct Kind {
    const char* name;
    const char* attack;   // a node that its attack puts on screen; null if it never attacks
};
struct EveryElite : EliteTest, testing::WithParamInterface<Kind> {};

}   // namespace

TEST_P(EveryElite, AttacksInEachLifeAndLeavesNothingBehind) {
    const auto [name, attack] = GetParam();
    // The fixed seed makes the moments of death below the same in each run.
    Random random(5);
    world.Run(1);
    // The baseline is taken before the first elite enters; after each life the count must be back
    // at exactly this number.
    const size_t coroutines = Coroutines::Count();
    for (int life = 1; life <= 4; ++life) {
        BaseEnemy* elite = Enter(name);
        // A rotation left over from the previous life would show here, before the elite has
        // attacked.
        EXPECT_EQ(elite->GetNode()->LocalRotation(), 0);
        EXPECT_EQ(elite->GetNode()->Child("Body")->LocalRotation(), 0);
        if (attack) {
            EXPECT_TRUE(world.RunUntil([node = attack] { return Scene::Find(node) != nullptr; }, 7)) << "life " << life;
        }
        // The elite dies up to 2 seconds later in the first life and up to 8 in the fourth, so
        // death strikes at different stages of its attack.
        world.Run(random.Float(0, 2.0f * life));
        // Takes exactly the health that is left. The checks up to the next run see the state right
        // after this call, so the wave must end and beams and shields must go without another
        // frame.
        elite->TakeDamage(elite->health.health);
        EXPECT_EQ(scene.battle->wavesEnded, life);
        EXPECT_FALSE(IsAnyBeamOn());
        EXPECT_FALSE(Scene::Find("ring") || Scene::Find("GravoxEliteBullet"));   // an earlier cloud burns out
        EXPECT_FALSE(Scene::Find("ShieldBearerShield"));
        // Shots already in flight may outlive the elite, and so may coroutines; both must be gone
        // after these 12 seconds.
        world.Run(12);
        EXPECT_FALSE(Scene::Find<Bullet>());
        EXPECT_EQ(Coroutines::Count(), coroutines);
    }
}

INSTANTIATE_TEST_SUITE_P(, EveryElite,
                         testing::Values(Kind{"Tanker", "LaserHit"}, Kind{"ShieldBearer", "ShieldBearerShield"},
                                         Kind{"Voodoo", "VoodooBullet2"}, Kind{"Umpire", "LaserHit"},
                                         Kind{"Shell", "TankerBullet"}, Kind{"Vampire", "VampireBat"},
                                         Kind{"GravoxElite", "GravoxEliteBullet"}, Kind{"EliteSaw", nullptr},
                                         Kind{"Grenadier", nullptr}, Kind{"EliteSpark", nullptr}),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(EliteTest, OrdersDoNotBlockAttacks) {
    BaseEnemy* tanker = Enter("Tanker");
    // An order from outside must not keep the tanker from starting its own attack, whose warning
    // line has to show within 6 seconds.
    tanker->Action(ActionType::Shoot);
    EXPECT_TRUE(world.RunUntil(IsAnyBeamOn, 6));
}

TEST_F(EliteTest, BrokenShieldIsForgottenAndLaterReplaced) {
    BaseEnemy* bearer = Enter("ShieldBearer");
    world.Run(2);
    Scene::Find("ShieldBearerShield")->Get<BaseEnemy>()->TakeDamage(1e6f);
    // No new shield may show up to 6.8 seconds after the break, and one must be there by 8.8.
    world.Run(6.8f);
    EXPECT_FALSE(Scene::Find("ShieldBearerShield"));
    world.Run(2);
    Node* second = Scene::Find("ShieldBearerShield");
    ASSERT_TRUE(second);
    second->Get<BaseEnemy>()->TakeDamage(1e6f);

    // The broken second shield is back in the pool, and this spawn hands out the same node. The
    // bearer must have let go of it, or its death would take away a shield that now belongs to
    // someone else.
    Ref<Node> reused = Pooling::Instance().SpawnEnemy("ShieldBearerShield", true);
    ASSERT_EQ(reused.Get(), second);
    scene.Kill(bearer);
    EXPECT_TRUE(reused);
}

TEST_F(EliteTest, ShieldIsSentFromWhereItsBearerIsNow) {
    Node* bearer = Enter("ShieldBearer")->GetNode();
    const Node* shield = Scene::Find("ShieldBearerShield");
    ASSERT_TRUE(shield);
    const Vec2 start = shield->WorldPosition();
    world.Run(0.05f);   // a third of its way
    bearer->SetWorldPosition(bearer->WorldPosition() + Vec2{0.9f, 0});
    // A third of the way in 0.05 seconds makes 0.15 for the whole. With a frame of 1/60 second,
    // 4/9 of the way is done here, and the other 5/9 of the bearer's shift of 0.9 still counts,
    // which gives 0.5.
    world.Run(Time::frame);
    EXPECT_NEAR(shield->WorldPosition().x - start.x, 0.5f, 0.1f);
    // The flight is over by now, so the bearer's shift no longer counts and the shield is back
    // near its first x.
    world.Run(0.2f);
    EXPECT_NEAR(shield->WorldPosition().x, start.x, 0.2f);   // it already swings
}

TEST_F(EliteTest, UmpireRetreatsAfterAFifthOfItsHealth) {
    BaseEnemy* umpire = Enter("Umpire");
    world.Run(3);
    // 19% is just short of a fifth, so the beam stays on. The 2% that follow bring the sum to 21%
    // and start the retreat.
    umpire->TakeDamage(umpire->health.maxHealth * 0.19f);
    world.Run(0.1f);
    EXPECT_TRUE(IsAnyBeamOn());
    const float height = umpire->GetNode()->WorldPosition().y;
    umpire->TakeDamage(umpire->health.maxHealth * 0.02f);
    world.Run(0.5f);
    umpire->TakeDamage(umpire->health.maxHealth * 0.3f);   // doesn't count while it flees
    world.Run(0.5f);
    EXPECT_FALSE(IsAnyBeamOn());
    EXPECT_NEAR(umpire->GetNode()->WorldPosition().y - height, 2.5f, 0.2f);
    // The beam is back, which shows that the 30% taken in flight did not start a second retreat.
    world.Run(0.6f);
    EXPECT_TRUE(IsAnyBeamOn());
}

TEST_F(EliteTest, UmpireKilledBelowTheShipComesBackUpright) {
    BaseEnemy* umpire = Enter("Umpire");
    world.Run(1);
    // Two units below the ship the umpire turns over, seen as a y scale of -1. Its node goes to
    // the pool like that unless the scale is put back.
    umpire->GetNode()->SetWorldPosition(scene.battle->ShipTransform()->WorldPosition() - Vec2{0, 2});
    world.Run(0.1f);
    ASSERT_EQ(umpire->GetNode()->LocalScale().y, -1);
    scene.Kill(umpire);
    // Leaves time for the node to return to the pool, so that the next spawn gets the same one.
    world.Run(2);
    Node* reused = Pooling::Instance().SpawnEnemy("Umpire", true);
    ASSERT_EQ(reused, umpire->GetNode());
    EXPECT_EQ(reused->LocalScale().y, 1);
}

TEST_P(EveryElite, SurvivesAPauseAndLeavingTheBattleInMidAttack) {
    const auto [name, attack] = GetParam();
    Node* elite = Enter(name)->GetNode();
    if (attack) {
        ASSERT_TRUE(world.RunUntil([node = attack] { return Scene::Find(node) != nullptr; }, 7));
    }
    Time::SetScale(0);
    // The snapshot is taken a little into the pause, so whatever the last frame still finishes
    // does not count as movement.
    world.Run(0.1f);
    const Vec2 position = elite->WorldPosition();
    const size_t bullets = Scene::FindAll<Bullet>().size();
    world.Run(3);
    EXPECT_EQ(elite->WorldPosition(), position);
    EXPECT_EQ(Scene::FindAll<Bullet>().size(), bullets);
    Time::SetScale(1);   // the fixture then unloads the scene with the attack under way
}

TEST_F(EliteTest, VampireDashesThreeRowsAndReturns) {
    Node* vampire = Enter("Vampire")->GetNode();
    const Vec2 slot = vampire->LocalPosition();
    // Holds exact heights, so the vampire must keep one height during each dash. A gradual descent
    // would add many values instead of three.
    std::set<float> rows;
    world.RunUntil(
        [&] {
            if (vampire->LocalPosition().y < slot.y) rows.insert(vampire->LocalPosition().y);
            // Never true, so the world runs for the full 8 seconds and every frame is looked at.
            return false;
        },
        8);
    EXPECT_EQ(rows.size(), 3u);
    EXPECT_NEAR(Distance(vampire->LocalPosition(), slot), 0, 0.01f);
}

TEST_F(EliteTest, VampireSendsBatsEveryTenSeconds) {
    Enter("Vampire");
    auto hasBats = [] { return Scene::Find("VampireBat") != nullptr; };
    ASSERT_TRUE(world.RunUntil(hasBats, 2));
    const float first = Time::Now();
    // The first bats must be gone after these 9 seconds. Otherwise the wait below would end at
    // once and the difference would be 9, not 10.
    world.Run(9);
    ASSERT_TRUE(world.RunUntil(hasBats, 2));
    EXPECT_NEAR(Time::Now() - first, 10, 0.05f);
}

TEST_F(EliteTest, VoodooZonesAndMissilesTakeTurns) {
    BaseEnemy* voodoo = Enter("Voodoo");
    // Both attacks are ordered at the same moment, yet the missile must wait: at 1.4 seconds only
    // the zone is there, and by 1.7 the missile has followed.
    voodoo->Call("AttackSlowZone", Json(5));
    voodoo->Call("ShootHomingMissile");
    world.Run(1.4f);
    EXPECT_TRUE(Scene::Find<SlowZone>());
    EXPECT_FALSE(Scene::Find<HeatSeekingMissile>());
    world.Run(0.3f);
    EXPECT_TRUE(Scene::Find<HeatSeekingMissile>());
    scene.Kill(voodoo);
    EXPECT_FALSE(Scene::Find<SlowZone>());

    // With the Voodoo dead, the bullet alone has to leave a zone behind when it ends.
    Spawn<VoodooBullet>("VoodooBullet", {})->Shoot({0, 2}, {1, 0}, 5, 1);
    world.Run(0.6f);
    EXPECT_FALSE(Scene::Find<VoodooBullet>());
    EXPECT_TRUE(Scene::Find<SlowZone>());
}

TEST_F(EliteTest, SpareProjectilesFlyAndEnd) {
    auto* saw = static_cast<EliteSaw*>(Enter("EliteSaw"));
    // The Ref turns false once the projectile has gone back to the pool, which is how the checks
    // below see that it ended.
    Ref<EliteSawBullet> blade = Spawn<EliteSawBullet>("EliteSawBullet", {});
    blade->Setup({0, -1}, 1, 10);
    blade->InitSaw(*saw);
    Ref<GrenadierBullet> grenade = Spawn<GrenadierBullet>("GrenadierBullet", {2, 1});
    grenade->SetMoveBullet({1.5f, -3});
    Ref<EliteSparkBullet> spark = Spawn<EliteSparkBullet>("EliteSparkBullet", {1, 3});
    spark->SetMoveBullet({0, -1}, nullptr, 3);
    world.Run(2 / 3.0f);
    ASSERT_TRUE(blade && grenade && spark);
    EXPECT_NEAR(grenade->GetNode()->WorldPosition().x, 1.5f, 0.05f);   // the top of its arc
    world.Run(1.2f);
    EXPECT_FALSE(grenade || spark);
    // Grenade and spark end by themselves within 1.9 seconds; the blade may not outlast the saw it
    // was given to.
    scene.Kill(saw);
    EXPECT_FALSE(blade);
}

TEST_F(EliteTest, GrenadeKeepsToItsArcWhateverItSeeks) {
    auto *plain = Spawn<GrenadierBullet>("GrenadierBullet", {2, 1}),
         *seeker = Spawn<GrenadierBullet>("GrenadierBullet", {2, 1});
    for (GrenadierBullet* grenade : {plain, seeker}) grenade->SetMoveBullet({1.5f, -3});
    auto* seeking = seeker->GetNode()->Get<GrenadierBulletSeeking>();
    ASSERT_TRUE(seeking);
    // The target lies to the lower left, away from the grenade's destination, so any steering
    // would part the two grenades.
    seeking->ChangeTarget({-2, -4});
    seeking->CalculateSinCos(90);
    seeking->isSeeking = true;
    // rotSpeed holds the turn for one step, so dividing by the length of a step gives back the 90
    // passed in.
    EXPECT_FLOAT_EQ(seeking->rotSpeed / Time::step, 90);
    world.Run(0.5f);
    EXPECT_GT(seeker->GetNode()->WorldPosition().y, 2);
    // Both took the same steps from the same start, so their positions must match exactly.
    EXPECT_EQ(seeker->GetNode()->WorldPosition(), plain->GetNode()->WorldPosition());
    seeking->Cancel();
    EXPECT_FALSE(seeking->isSeeking);
}

TEST_F(EliteTest, ToxicBoxSetsOffItsZoneWhereItLands) {
    Ref<ToxicBoxGravoxEliteBullet> box = Spawn<ToxicBoxGravoxEliteBullet>("GravoxEliteBullet", {});
    Ref<ToxicZone> zone = Spawn<ToxicZone>("ToxicZoneGravoxElite", {});
    auto isBurning = [&] { return zone->GetNode()->GetInChildren<Collider>()->IsEnabled(); };
    // The path is 30 times the same point, so the box should land near (1, 3).
    box->Shoot(std::vector<Vec2>(30, {1, 3}), zone.Get());
    world.Run(0.25f);
    EXPECT_FALSE(box->IsDone() || isBurning());
    EXPECT_GT(box->GetNode()->LocalRotation(), 0.9f);
    // The box ends first and the zone lives on: the zone burns only after the landing and then
    // goes by itself within 3 seconds.
    ASSERT_TRUE(world.RunUntil([&] { return !box; }, 1));
    world.Run(0.1f);
    ASSERT_TRUE(zone);
    EXPECT_TRUE(isBurning());
    EXPECT_LT(Distance(zone->GetNode()->WorldPosition(), {1, 2.8f}), 0.1f);
    EXPECT_TRUE(world.RunUntil([&] { return !zone; }, 3));
}
