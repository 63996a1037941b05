/*
 * Drives set-piece bosses through moments of their fights and checks what a player would see:
 * where parts stand, how many shots and warnings are out, and when the boss can be hurt. Most
 * tests take a boss to a phase with Reach(), let time pass with world.Run() or world.RunUntil(),
 * and then look at the active nodes under the boss. The waits build on each other, as each goes on
 * from the moment at which the previous one ended. Two tests check path and bounce arithmetic
 * directly, and the Long tests at the end play whole encounters.
 */
#include <gtest/gtest.h>

#include "game/battle/player/ship_controller.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/bosses/framework/bouncing_ball.h"
#include "game/bosses/framework/hit_box.h"
#include "game/bosses/setpiece/angel.h"
#include "game/bosses/setpiece/miner_asteroid.h"
#include "game/bosses/setpiece/nox_meteor.h"
#include "game/data/static.h"
#include "harness/boss_arena.h"
#include "harness/encounter.h"
#include "harness/playthrough.h"
#include "platform/graphics/camera.h"

namespace {

// Returning an AssertionResult lets a failure print both points, and the call still works as a
// condition inside RunUntil because the result converts to bool.
testing::AssertionResult IsNear(Vec2 actual, Vec2 expected, float tolerance = 0.01f) {
    if (Distance(actual, expected) <= tolerance) return testing::AssertionSuccess();
    return testing::AssertionFailure() << actual.x << ", " << actual.y << " is not " << expected.x << ", "
                                       << expected.y;
}

struct SetPieceTest : testing::Test, BossArena {
    Vec2 Position() const { return boss->GetNode()->WorldPosition(); }
    template <class Type>
    std::vector<Type*> Active() const {
        return boss->GetNode()->GetAllInChildren<Type>(Node::Filter::Active);
    }
    Ref<MinerAsteroid> NextAsteroid() {
        // An asteroid that left in the same step as another arrived would keep the count level, so
        // the tests see the previous one gone before they ask for the next. The cast gives null if
        // the newest enemy is of another type.
        const size_t before = battle->Enemies().size();
        EXPECT_TRUE(world.RunUntil([&] { return battle->Enemies().size() > before; }, 12));
        return dynamic_cast<MinerAsteroid*>(battle->Enemies().back());
    }
};

}   // namespace

TEST(SwordPath, TurnsBackFromBelowTowardsTheTarget) {
    const Rect bounds{{-3, -5}, {3, 5}};
    const Vec2 target{1, -3};
    // The blade has 20 steps of 0.5, 10 units in all. From y 0.8 the lower bound at -5 is 5.8
    // away, so the first leg takes 12 steps to get outside, 6 units, and leaves 4 for the return.
    // From 4.9 it takes 20 steps and uses up the blade; from 4.4 it takes 19, and the single step
    // left makes no second leg.
    const struct {
        Vec2 start, direction;
        std::vector<float> lengths;
    } cases[] = {
        {{0, 0.8f}, {0, -1}, {6, 4}},   // the first step outside counts
        {{0, 4.9f}, {0, -1}, {10}},     // no blade left
        {{0, 4.4f}, {0, -1}, {9.5f}},   // only one step left
    };
    for (const auto& [start, direction, lengths] : cases) {
        Random random(1);
        const SwordPath path({start, direction, target, 0.5f, 20, bounds}, random);
        const std::vector<SwordSegment>& legs = path.Segments();
        ASSERT_EQ(legs.size(), lengths.size()) << start.y;
        for (size_t index = 0; index < legs.size(); ++index) EXPECT_EQ(legs[index].segmentLength, lengths[index]);
        EXPECT_TRUE(IsNear(path.At(1).position, start + direction));
        if (legs.size() == 1) continue;
        const float exitX = legs[0].EndPoint().x;
        EXPECT_EQ(legs[1].startPoint.y, -5.25f);
        EXPECT_LE(std::abs(legs[1].startPoint.x - exitX), std::abs(target.x - exitX));
        // Distance runs on from the first leg into the second, so this is where the returning
        // blade passes through the target: in the first case, 2.25 to about 3.01 units into a leg
        // of 4.
        EXPECT_TRUE(IsNear(path.At(lengths[0] + Distance(legs[1].startPoint, target)).position, target));
    }
}

TEST_F(SetPieceTest, BouncingBallNeverRunsAlongAWallOrStraightBack) {
    const Vec2 edge = Camera::PlayArea().Expanded(-0.5f).max;
    // The first ball starts 0.1 from the side: x stops at the edge while y still gains the full
    // sin 40 = 0.643, and the direction is mirrored from 40 to 140 degrees. Mirroring -85 would
    // give -95, five degrees off the wall, so the ball is turned on to -155. A head-on hit leaves
    // at 60 instead of 90, the minimum of 30 away from straight back. A corner flips both axes,
    // and a ball without direction stays put.
    const struct {
        Vec2 from, direction, end, bounced;
        bool hitsTopOrBottom;
    } cases[] = {
        {{edge.x - 0.1f, 0}, FromAngle(40), {edge.x, 0.643f}, FromAngle(140), false},
        {{edge.x - 0.01f, 0}, FromAngle(-85), {edge.x, -0.996f}, FromAngle(-155), false},   // steep along the side
        {{0, 0.5f - edge.y}, {0, -1}, {0, -edge.y}, FromAngle(60), true},                   // head-on
        {edge - Vec2{0.1f, 0.1f}, FromAngle(45), edge, FromAngle(-135), true},              // a corner
        {{0, 0}, {}, {}, {}, false},
    };
    for (const auto& [from, direction, end, bounced, hitsTopOrBottom] : cases) {
        BouncingBall ball{.position = from, .direction = direction, .speed = 1, .radius = 0.5f, .minBounceAngle = 30};
        EXPECT_EQ(ball.Advance(1), hitsTopOrBottom);
        EXPECT_TRUE(IsNear(ball.position, end));
        EXPECT_TRUE(IsNear(ball.direction, bounced));
    }
}

TEST_F(SetPieceTest, AngelSwordsReturnToRestAfterEveryMove) {
    // At rest there are four pieces, alternating between their parent's origin and 0.55 below it.
    // The ASSERT leaves just this lambda: it keeps the indexing in range, but the test goes on.
    auto expectResting = [&] {
        const std::vector<AngelSwordPiece*> pieces = Active<AngelSwordPiece>();
        ASSERT_EQ(pieces.size(), 4u);
        for (size_t index = 0; index < 4; ++index)
            EXPECT_TRUE(IsNear(pieces[index]->GetNode()->LocalPosition(), {0, index % 2 ? -0.55f : 0}));
    };
    auto shows = [&](size_t count) {
        return world.RunUntil([&] { return Active<AngelSwordPiece>().size() == count; }, 25);
    };
    Reach("BossAngel", 0);
    world.Run(0.1f);
    expectResting();
    // One sword is spread into 21 pieces while the other keeps its resting 2; the cross slash
    // further down spreads both, into 16 each.
    ASSERT_TRUE(shows(21 + 2));   // the skewer
    world.Run(1);
    expectResting();
    ASSERT_TRUE(shows(21 + 2));
    EndPhase();
    world.Run(0.3f);
    expectResting();
    ASSERT_TRUE(shows(2 * 16));   // the cross slash
    world.Run(1.8f);
    expectResting();
}

TEST_F(SetPieceTest, AngelOpensItsLastPhaseWithFiveAlternatingStabs) {
    ship->SetWorldPosition({-2.6f, -4});
    Reach("BossAngel", 2);
    ASSERT_TRUE(world.RunUntil([&] { return IsNear(Position(), {-2, -1.5f}); }, 3));
    std::string stabs, previous;
    world.RunUntil(
        [&] {
            const std::string clip = boss->GetCurrentAnimation();
            // The condition doubles as a recorder: it adds the clip's last digit when the clip
            // changes to a stab, so a stab that lasts many steps counts once. Rising above y 0
            // ends the series.
            if (std::exchange(previous, clip) != clip && (clip == "Attack4" || clip == "Attack5")) stabs += clip.back();
            return Position().y > 0;
        },
        15);
    EXPECT_TRUE(stabs == "45454" || stabs == "54545") << stabs;
}

TEST_F(SetPieceTest, AngelCanPlayTheMovesThatNoPhaseUses) {
    boss = Spawn("BossAngel");
    Tweens::StopAll(*boss->GetNode());   // its fight never starts
    auto* angel = boss->GetNode()->Get<BossAngelBehavior>();
    world.Run(0.1f);
    angel->Call("ToPhase2");
    EXPECT_TRUE(world.RunUntil([&] { return boss->GetNode()->FindDescendant("Halo")->IsActive(); }, 5));
    angel->Call("Attack1");
    EXPECT_TRUE(world.RunUntil([&] { return Active<AngelSwordPiece>().size() == 13 + 2; }, 2));
}

TEST_F(SetPieceTest, DarkCorvusCountsOnlyItsFirstHitTwice) {
    Reach("BossDarkCorvus", 0);
    // Two hits have to count as three sevenths, which stays within the phase, and the third makes
    // four, which ends it. With no hit doubled, three would still be inside; with all doubled, the
    // second would already end it.
    const float seventh = boss->health.maxHealth / 7;   // the phase has between three and four
    boss->TakeDamage(seventh);
    boss->TakeDamage(seventh);
    EXPECT_EQ(boss->PhaseIndex(), 0);
    boss->TakeDamage(seventh);
    EXPECT_EQ(boss->PhaseIndex(), 1);
}

TEST_F(SetPieceTest, DarkCorvusGlidesHomeWhileStunnedAndStrikesAsAShadow) {
    Reach("BossDarkCorvus", 1);
    ASSERT_TRUE(world.RunUntil([&] { return Position().y < -3; }, 5));
    EndPhase();
    world.Run(0.6f);
    EXPECT_TRUE(IsNear(Position(), home));
    ASSERT_TRUE(world.RunUntil([&] { return IsNear(Position(), ship->WorldPosition()); }, 6));
    EXPECT_TRUE(Active<HitBox>().empty());
    world.Run(1.4f);
    EXPECT_EQ(Active<WarningLine>().size(), 4u);   // until the shadow fires
    world.Run(6.1f);
    EXPECT_TRUE(CanBeHurt());
}

TEST_F(SetPieceTest, NoxStopsShotsBeforeItCanBeHurt) {
    boss = Spawn("BossNox", home);
    world.Run(4);   // it has arrived, and opens
    EXPECT_FALSE(CanBeHurt());
    for (const HitBox* box : Active<BossHitBox>()) EXPECT_TRUE(box->GetNode()->GetInChildren<Collider>()->IsEnabled());
}

TEST_F(SetPieceTest, NoxMeteorShotWhileChargingDoesNotBurstAndKeepsItsSlot) {
    Reach("BossNox", 0);
    world.Run(0.1f);
    NoxMeteor* meteor = Active<NoxMeteor>().front();
    const Vec2 slot = meteor->GetNode()->LocalPosition();
    ASSERT_TRUE(meteor->Explodeable());
    meteor->ShootAndExplode();
    EXPECT_FALSE(meteor->Explodeable());
    world.Run(0.2f);
    // The second hit strikes a meteor that the first has already shot down. Neither may set off
    // the burst or destroy the object, which is read again below when it returns to its slot with
    // full health.
    for (int hit = 0; hit < 2; ++hit) meteor->TakeDamage(boss->health.maxHealth);
    world.Run(1);
    EXPECT_EQ(CountShots("BossBullet"), 0);
    ASSERT_TRUE(world.RunUntil([&] { return meteor->Explodeable(); }, 20));
    EXPECT_TRUE(IsNear(meteor->GetNode()->LocalPosition(), slot));
    EXPECT_EQ(meteor->health.GetHealthLeftPercent(), 1);
}

TEST_F(SetPieceTest, NoxSetsOffTheNearestMeteorOrNone) {
    Reach("BossNox", 1);
    ASSERT_TRUE(world.RunUntil([&] { return CountShots("BossBullet") > 0; }, 5));
    EXPECT_EQ(CountShots("BossBullet"), 8);
    EXPECT_LT(battle->EnemyBullets().back()->GetNode()->WorldPosition().y, -1);
    // With every active meteor exploded there is none left to set off. Clear() follows, so that
    // shots from these explosions are not counted.
    for (NoxMeteor* meteor : Active<NoxMeteor>()) meteor->Explode();
    Clear();
    EXPECT_FALSE(world.RunUntil([&] { return CountShots("BossBullet") > 0; }, 3));
}

TEST_F(SetPieceTest, NoxWaveLeavesTimeToDodgeItsMarkedLane) {
    Reach("BossNox", 0);
    for (int wave = 0; wave < 2; ++wave) {   // the second comes from the pool
        ASSERT_TRUE(world.RunUntil([&] { return !Active<WarningLine>().empty(); }, 4));
        // The clock starts when the lane is marked. The ring has to get to the ship within 1.3
        // seconds but take more than 0.75, which is the time left for dodging.
        const float launch = Time::Now();
        const Node* ring = nullptr;
        for (const Bullet* shot : Scene::FindAll<Bullet>()) ring = shot->GetNode()->FindDescendant("ring");
        ASSERT_TRUE(ring);
        ASSERT_TRUE(world.RunUntil([&] { return IsNear(ring->WorldPosition(), ship->WorldPosition(), 0.7f); }, 1.3f));
        EXPECT_GT(Time::Now() - launch, 0.75f);
        world.Run(0.7f);
    }
}

TEST(NoxPull, SlowsTheShipOnlyWhileItLasts) {
    World world({}, {.level = 96});
    Static::flags.firstWave = static_cast<int>(GameData::Instance()->levels.Find(96)->levelWaves.size()) - 1;
    world.LoadScene("SceneInGame");
    GameController& battle = *GameController::Instance();
    ASSERT_TRUE(world.RunUntil([&] { return !battle.Enemies().empty(); }, 30));
    const ShipController& ship = *battle.playerShip;
    battle.Enemies().front()->GetNode()->Get<MobBehavior>()->Call("Attack4", 1);
    ASSERT_TRUE(world.RunUntil([&] { return ship.beingSlowed; }, 1.1f));
    EXPECT_FLOAT_EQ(ship.slowModifier, 0.3f);
    world.Run(2.1f);
    EXPECT_FALSE(ship.beingSlowed);
    ASSERT_TRUE(world.RunUntil([&] { return ship.beingSlowed; }, 1));
    // The boss is removed while its pull is at work, and the slowdown has to end with it at once,
    // without waiting for the pull to run out.
    battle.ClearAllEnemy();
    EXPECT_FALSE(ship.beingSlowed);
}

TEST_F(SetPieceTest, DarkValiantReturnsFromADiveBeforeItDies) {
    Reach("BossDarkValiant", 2);
    ASSERT_TRUE(world.RunUntil([&] { return Position().y < -6; }, 12));
    // The phase ends in mid-dive, below y -6, and the death clip may start only once the boss is
    // back in the upper half.
    EndPhase();
    ASSERT_TRUE(world.RunUntil([&] { return boss->GetCurrentAnimation() == "Die"; }, 2));
    EXPECT_GT(Position().y, 0);
}

TEST_F(SetPieceTest, CoreSwingsToTheSideThatItShowed) {
    Reach("BossTheCore", 2);
    std::set<bool> sides;
    for (int attack = 0; attack < 6; ++attack) {
        ASSERT_TRUE(world.RunUntil([&] { return Active<WarningLine>().size() == 4; }, 12));
        const WarningLine* wedge = Active<WarningLine>().front();
        // The wedge's last point, measured from the boss, tells the side: with a positive x the
        // beam must end up at -45 degrees, otherwise at -135.
        const Vec2 marked = wedge->GetNode()->ToWorld(wedge->points.back()) - Position();
        world.RunUntil([&] { return Active<WarningLine>().empty(); }, 4);
        world.Run(2);
        const Vec2 beam = Active<LaserBeam>().front()->GetNode()->Up();
        EXPECT_TRUE(IsNear(beam, FromAngle(marked.x > 0 ? -45 : -135), 0.02f));
        sides.insert(marked.x > 0);
    }
    EXPECT_EQ(sides.size(), 2u);
    EXPECT_TRUE(IsNear(Position(), {}));
}

TEST_F(SetPieceTest, MinerAsteroidIsWeldedOnceAndLeavesPlayInEveryWay) {
    Reach("BossMiner", 1);
    // A Ref turns false once its object is gone, which is how the test sees an asteroid leave
    // play; a plain pointer would dangle.
    Ref<MinerAsteroid> asteroid = NextAsteroid();
    // Taken from an undamaged asteroid: it is later the damage that destroys one in a single hit,
    // and the health that an asteroid of the next fight must start with.
    const float health = asteroid->health.health;
    const Node* spark = asteroid->GetNode()->Child("Spark");
    ASSERT_TRUE(world.RunUntil([&] { return spark->IsActive(); }, 8));
    const Vec2 stop = asteroid->GetNode()->WorldPosition();
    world.Run(2.4f);
    EXPECT_EQ(asteroid->GetNode()->WorldPosition(), stop);
    EXPECT_EQ(CountShots("MeteorTurretBullet"), 0);
    world.Run(0.5f);
    EXPECT_EQ(CountShots("MeteorTurretBullet"), 3);
    EXPECT_TRUE(world.RunUntil([&] { return !asteroid; }, 12));   // past the border

    asteroid = NextAsteroid();
    const Node* breaker = boss->GetNode()->FindDescendant("Breaker");
    ASSERT_TRUE(world.RunUntil([&] { return breaker->IsActive(); }, 10));
    asteroid->GetNode()->SetWorldPosition(ship->WorldPosition());
    world.Run(0.1f);
    EXPECT_FALSE(asteroid);

    asteroid = NextAsteroid();
    asteroid->TakeDamage(health);
    EXPECT_FALSE(asteroid);
    NextAsteroid();
    EndPhase();
    EXPECT_EQ(battle->Enemies().size(), 1u);

    battle->ClearAllEnemy();
    Reach("BossMiner", 1);
    EXPECT_EQ(NextAsteroid()->health.health, health);
}

namespace {

const Encounter setPieces[] = {
    {"BossNox", 96},           {"BossDarkCorvus", 104},          {"BossAngel", 104},
    {"BossMiner", 8, 4, true}, {"BossDarkValiant", 14, 4, true}, {"BossTheCore", 16, 4, true},
};

struct LongSetPieceTest : testing::TestWithParam<Encounter> {};

}   // namespace

TEST_P(LongSetPieceTest, BotWinsAndIdlePlayerLoses) { GetParam().ExpectFairFight(40, 110); }

// With an empty prefix the encounter's name alone tells the tests apart, so names must be unique
// and hold only letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(, LongSetPieceTest, testing::ValuesIn(setPieces),
                         [](const auto& row) { return row.param.name; });

// Its last phase has to outlast the wait for the first dive.
TEST(LongDarkValiant, DivesInEveryFight) {
    for (uint64_t seed = 1; seed <= 4; ++seed) {
        bool hasDived = false;
        // A dive lasts only part of the fight, so each look can set the flag and none can clear
        // it.
        const auto watch = [&](World&) {
            for (const BaseEnemy* enemy : GameController::Instance()->Enemies())
                hasDived |= enemy->GetNode()->WorldPosition().y < Static::MinY();
        };
        PlayLevel({.level = 14, .isHard = true, .seed = seed, .firstWave = 8, .watch = watch});
        EXPECT_TRUE(hasDived) << "seed " << seed;
    }
}
