/*
 * Takes bosses and minibosses through whole fights and checks that they leave nothing behind.
 * FightTest runs for each listed prefab: it breaks phase after phase at random moments, looks for
 * attacks that go on, and compares the boss's parts and the number of active objects between
 * lives. PhaseTest then looks at single rules, such as shared phase health, minions, tweens and
 * swapped clips, on one boss at a time. The last test needs no fight and checks the geometry of a
 * claw's path. Bosses come from a pool, so whatever a fight changes has to be undone before the
 * next life.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "game/battle/effects/burst.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/hit_box.h"
#include "game/bosses/framework/miniboss_behavior.h"
#include "game/bosses/scaled/diptera.h"
#include "game/data/levels/difficulty.h"
#include "harness/arena.h"
#include "platform/animation/animator.h"
#include "platform/collision/collider.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/sprite.h"

namespace {

// The framework's defaults have no prefab of their own.
constexpr const char* templateBoss = R"({
    "tag": "Enemy", "layer": "Enemy", "Boss": {}, "BossMovement": {"swingX": 0},
    "TemplateBossBehavior": {"phases": [
        {"phaseHealthPercento": 30, "hitBoxNames": ["Hull"]}, {"phaseHealthPercento": 30, "hitBoxNames": ["Hull"]},
        {"phaseHealthPercento": 40, "hitBoxNames": ["Hull"]}]},
    "children": [{"name": "Body", "drawing": "Bosses/Diptera", "Animator": {"states": "Bosses/Diptera"}, "children": [
        {"name": "Spikes", "tag": "Invisible"},
        {"name": "Hull", "tag": "Enemy", "layer": "Enemy", "Circle": {}, "BossHitBox": {}}]}]})";

// Swaps its idle clip when its first phase ends.
class ClipSwapper : public MinibossBehavior {
    // Index 1 is the second phase, so the clips from the prefab stay in use during the first. The
    // base method runs beforehand and does the usual work of a phase start.
    void StartNewPhase() override {
        MinibossBehavior::StartNewPhase();
        if (currentPhaseIndex == 1) UseClips(damagedClips);
    }
    // Filled from the prefab's damagedClips entry, which pairs the name of a state with the clip
    // to play in its place.
    ClipSet damagedClips;
    PROPERTIES(MinibossBehavior, damagedClips)
};
COMPONENT(ClipSwapper)

// Everything about a boss's parts that a fight may change, one line per part.
void Describe(const Node& parent, std::string& text) {
    // Goes through the tree depth first, with a part's line ahead of those of its children. The
    // root's own state isn't written. As the order is that of the children, two lives can be
    // compared as plain text.
    for (size_t index = 0; index < parent.ChildCount(); ++index) {
        const Node& part = *parent.Child(index);
        std::ostringstream line;
        line << part.name << (part.IsActive() ? "" : " inactive");
        // Enabling the animator poses the parts it drives, at a random point of their idle motion.
        if (!part.Get<Sprite>())
            line << " at " << part.LocalPosition().x << "," << part.LocalPosition().y << " turned "
                 << part.LocalRotation();
        // An explosion rewinds when it is enabled.
        if (auto* sprite = part.Get<Sprite>(); sprite && !part.Get<Burst>()) line << " " << sprite->PictureName();
        if (auto* collider = part.Get<Collider>()) line << " solid " << collider->IsEnabled();
        // These are the gun's values that a later phase may raise, so a boss taken from the pool
        // must show its first ones again.
        if (auto* gun = part.Get<Gun>())
            line << " fires " << gun->bulletCount << " " << gun->acceleration << " " << gun->lineDelay;
        // A Dead flag left over from the last life would send the animator the wrong way, even if
        // its present state looks right.
        if (auto* animator = part.Get<Animator>())
            line << " " << animator->State() << " dead " << animator->Get("Dead");
        text += line.str() + "\n";
        Describe(part, text);
    }
}

// Every boss and miniboss is one row of this suite.
struct FightTest : testing::TestWithParam<const char*>, Arena {
    // Registered for every row, though only the TemplateBoss row spawns it.
    void SetUp() override { Prefab::Add("Prefabs/Enemies/TemplateBoss", Json::Parse(templateBoss)); }

    // Counts active visuals and colliders. The HUD's pickup labels stay active once they have faded.
    static size_t CountActive() {
        std::vector<Visual*> visuals = Scene::FindAll<Visual>();
        std::erase_if(visuals, [](const Visual* visual) {
            const Animator* animator = visual->GetNode()->GetInParents<Animator>();
            return animator && animator->GetNode()->name.starts_with("Label");
        });
        // Only the total matters: taken before and after a fight, it reveals an object that stayed
        // active.
        return visuals.size() + Scene::FindAll<Collider>().size();
    }

    // Waits for a random time, then breaks hit boxes until the phase ends. Returns false if it never does.
    bool DrainPhase(BaseEnemy& boss, Random& random) {
        // The wait is random so that the phase may end in the middle of any attack or between two.
        world.Run(random.Float(1, 14));
        const int phase = boss.PhaseIndex();
        // Damage is repeated frame by frame because the boss can't be hurt while it enters or
        // changes phase. The limit turns a phase that never ends into a failed test instead of an
        // endless loop.
        for (int frame = 0; frame < 3600; ++frame) {
            boss.TakeDamage(boss.health.maxHealth);   // reaches the nearest hit box that can be hurt
            // The last phase has to change the index too, since the caller takes false for a
            // failure.
            if (boss.PhaseIndex() != phase) return true;
            world.Run(Time::frame);
        }
        return false;
    }

    // Called right after the phase has ended, with no time in between, so attacks must stop at
    // once and not fade out. Enemies outside the boss's own tree are accepted only if they are hit
    // boxes or no longer free.
    static void ExpectNoAttack(const BaseEnemy& boss) {
        const Node& root = *boss.GetNode();
        for (const Gun* gun : root.GetAllInChildren<Gun>())
            EXPECT_FALSE(gun->isShooting || gun->isBusy) << gun->GetNode()->name;
        for (const LaserBeam* laser : root.GetAllInChildren<LaserBeam>()) EXPECT_FALSE(laser->shooting);
        EXPECT_TRUE(root.GetAllInChildren<WarningLine>(Node::Filter::Active).empty());
        for (const BaseEnemy* enemy : Scene::FindAll<BaseEnemy>())
            EXPECT_TRUE(enemy->GetNode()->IsDescendantOf(&root) || dynamic_cast<const HitBox*>(enemy) ||
                        !enemy->isFree())   // a minion that dives
                << enemy->GetNode()->name;
    }

    // The later lives come from the pool.
    void FightSeveralLives() {
        const size_t before = CountActive();
        Random random(3);
        std::string firstLife;
        for (int life = 0; life < 4; ++life) {
            SCOPED_TRACE("life " + std::to_string(life));
            // The reference becomes null once the boss has been removed, which is checked after
            // the fight.
            Ref<BaseEnemy> boss = Spawn(GetParam());
            std::string parts;
            // Taken before any time runs, so it shows the boss as the pool hands it out. The first
            // life sets the standard and the later three must match it line by line.
            Describe(*boss->GetNode(), parts);
            if (life == 0) firstLife = parts;
            EXPECT_EQ(parts, firstLife);
            while (!boss->IsBeaten()) {
                ASSERT_TRUE(DrainPhase(*boss, random)) << "phase " << boss->PhaseIndex() << " never ends";
                ExpectNoAttack(*boss);
            }
            // Leaves time for the death scene to play out and the boss to go back to the pool.
            world.Run(20);
            EXPECT_FALSE(boss);
            EXPECT_TRUE(battle->Enemies().empty());
            Clear();
            EXPECT_EQ(CountActive(), before);
        }
    }
};

}   // namespace

TEST_P(FightTest, NormalMode) { FightSeveralLives(); }

TEST_P(FightTest, HardMode) {
    SetHard();
    FightSeveralLives();
}

// The battle may end during any attack.
TEST_P(FightTest, CanBeRemovedAtAnyTime) {
    const size_t before = CountActive();
    Random random(7);
    for (int round = 0; round < 12; ++round) {
        // Rounds 0 to 5 are played in normal mode and 6 to 11 in hard mode.
        if (round == 6) SetHard();
        BaseEnemy* boss = Spawn(GetParam());
        Fight(*boss, 110, random.Float(1, 30));
        // A further random part of a second shifts the moment of removal.
        world.Run(random.Float(0, 1));
        battle->ClearAllEnemy();
        world.Run(12);
        Clear();
        // Stops at the first failure, because what is left over would also upset the count of
        // later rounds.
        ASSERT_EQ(CountActive(), before) << "round " << round;
    }
}

// The prefab's name doubles as the name of the test, so it may hold only letters, digits and
// underscores and must not occur twice in a suite.
INSTANTIATE_TEST_SUITE_P(SetPiece, FightTest,
                         testing::Values("BossAngel", "BossDarkCorvus", "BossDarkValiant", "BossMiner", "BossNox",
                                         "BossTheCore"),
                         [](const auto& row) { return row.param; });
INSTANTIATE_TEST_SUITE_P(, FightTest,
                         testing::Values("SuperShooter", "NewMiniBoss", "SuperDiver", "SuperTank", "Rocketeer",
                                         "RazorBall", "Magbolt", "Yellow", "WaterBall", "Coral", "Coral1", "Coral2",
                                         "Diptera", "Roach", "Coleo", "Gravox", "MegaSaw", "Golem", "Cyclops",
                                         "Fulguros", "Overlord", "Olipedra", "Vision", "TemplateBoss"),
                         [](const auto& row) { return row.param; });

struct PhaseTest : testing::Test, Arena {
    // The named part must exist and carry a hit box, as neither lookup is checked.
    static HitBox& HitBoxOf(const BaseEnemy& boss, const std::string& name) {
        return *boss.GetNode()->FindDescendant(name)->Get<HitBox>();
    }
    static std::string SpriteOf(const BaseEnemy& boss, const std::string& part) {
        return boss.GetNode()->FindDescendant(part)->Get<Sprite>()->PictureName();
    }
};

TEST_F(PhaseTest, BossHitBoxesSharePhaseHealth) {
    BaseEnemy* boss = Spawn("Diptera");
    const float health = boss->health.maxHealth;
    battle->bossDifficult = 1;
    world.Run(2);
    HitBoxOf(*boss, "Torso").TakeDamage(health);   // still flying in
    EXPECT_EQ(boss->health.health, health);
    ASSERT_TRUE(world.RunUntil([&] { return !HitBoxOf(*boss, "Torso").invulnerable; }, 5));
    // The battle's value was set to 1 above, and by the time the torso can be hurt the boss must
    // have put it back to the minimum.
    EXPECT_EQ(battle->bossDifficult, GameData::Instance()->difficultScaling.minBossDifficult);

    // Both hits draw on the health of the same phase: a fifth of the total on the wing doesn't end
    // it, but another half on the torso does.
    HitBoxOf(*boss, "WingLeft").TakeDamage(health * 0.2f);
    EXPECT_EQ(boss->PhaseIndex(), 0);
    HitBoxOf(*boss, "Torso").TakeDamage(health * 0.5f);   // more than the phase has left
    EXPECT_EQ(boss->PhaseIndex(), 1);
    EXPECT_TRUE(HitBoxOf(*boss, "WingLeft").isBroken);
    EXPECT_TRUE(HitBoxOf(*boss, "Torso").invulnerable);   // not broken, only between phases
    EXPECT_EQ(SpriteOf(*boss, "wing-left"), "Bosses/Diptera-damaged/wing-left");
    ASSERT_TRUE(world.RunUntil([&] { return !HitBoxOf(*boss, "Torso").invulnerable; }, 5));
    // The torso recovers for the second phase, while a part broken in the first stays broken.
    EXPECT_TRUE(HitBoxOf(*boss, "WingLeft").isBroken);
    HitBoxOf(*boss, "Torso").TakeDamage(health * 0.3f);   // excess damage didn't carry over
    EXPECT_EQ(boss->PhaseIndex(), 1);

    // A respawned boss is fully reset.
    battle->ClearAllEnemy();
    // The same address shows that the pool returned the boss used above, so the checks below test
    // the reset and not a new object.
    EXPECT_EQ(Spawn("Diptera"), boss);
    EXPECT_EQ(boss->PhaseIndex(), 0);
    EXPECT_EQ(SpriteOf(*boss, "wing-left"), "Bosses/Diptera/wing-left");
}

TEST_F(PhaseTest, MinibossTakesOnlyBreakingHit) {
    BaseEnemy* boss = Spawn("SuperShooter");
    const float health = boss->health.maxHealth;
    HitBox& hull = HitBoxOf(*boss, "Hull");
    ASSERT_TRUE(world.RunUntil([&] { return !hull.invulnerable; }, 5));
    EXPECT_EQ(hull.health.maxHealth, health);
    // Leaves the hull with 1 health. The boss itself loses nothing as long as the hull holds.
    hull.TakeDamage(health - 1);
    EXPECT_EQ(boss->health.health, health);
    EXPECT_FALSE(boss->IsBeaten());
    hull.TakeDamage(50);
    // The breaking hit counts in full: the boss loses 50, not just the 1 the hull had left. It is
    // beaten because its hull is broken, whatever health it still has.
    EXPECT_EQ(boss->health.health, health - 50);
    EXPECT_TRUE(boss->IsBeaten());
    EXPECT_FALSE(battle->waveTiming);
}

TEST_F(PhaseTest, SuperShooterChoosesItsGunsEvenly) {
    BaseEnemy* boss = Spawn("SuperShooter");
    std::string attacks, previous;
    for (int frame = 0; frame < 60 * 250; ++frame) {
        world.Run(Time::frame);
        const std::string state = boss->GetCurrentAnimation();
        // Counts an attack when its state begins. The same gun twice in a row is noticed because
        // another state comes between the two.
        if (state != previous && state.starts_with("Attack")) attacks += state.back();
        previous = state;
    }
    // A repeat must occur, so guns that merely take turns would fail. Over the 15,000 frames the
    // first gun must be chosen between 35 and 65 times.
    EXPECT_NE(attacks.find("11"), std::string::npos) << attacks;
    EXPECT_NEAR(static_cast<double>(std::ranges::count(attacks, '1')), 50, 15) << attacks;
}

TEST_F(PhaseTest, ClawStraightensWhenItsPhaseEnds) {
    BaseEnemy* boss = Spawn("Diptera");
    const Node* claw = boss->GetNode()->FindDescendant("HandLeft");
    // The claw must be clearly turned first, or the check for a straight one would prove nothing.
    ASSERT_TRUE(world.RunUntil([&] { return std::abs(claw->LocalRotation()) > 5; }, 15));
    boss->TakeDamage(boss->health.maxHealth);
    world.Run(1);
    EXPECT_NEAR(claw->LocalRotation(), 0, 0.01f);
}

TEST_F(PhaseTest, OnlyWaitingMinionsFallWithTheirPhase) {
    SetHard();
    BaseEnemy* boss = Spawn("Diptera");
    std::vector<Ref<BaseEnemy>> diving, waiting;
    // Rebuilds both lists on each call, so when the wait ends they hold the minions of that very
    // frame. A minion that is still free counts as waiting, any other as diving.
    auto hasBoth = [&] {
        diving.clear();
        waiting.clear();
        for (BaseEnemy* enemy : Scene::FindAll<BaseEnemy>()) {
            if (enemy->GetNode()->name == "Worker2Diptera") (enemy->isFree() ? waiting : diving).emplace_back(enemy);
        }
        return !diving.empty() && !waiting.empty();
    };
    // Hits in vain while the boss is entering or between phases, and so tries again every tenth of
    // a second until the third phase begins.
    while (boss->PhaseIndex() < 2) {
        boss->TakeDamage(boss->health.maxHealth);
        world.Run(0.1f);
    }
    ASSERT_TRUE(world.RunUntil(hasBoth, 15));
    boss->TakeDamage(boss->health.maxHealth);
    ASSERT_TRUE(boss->IsBeaten());
    // No time has run since the last hit, so the waiting minions must vanish together with the
    // phase, while the diving ones carry on.
    for (const auto& minion : waiting) EXPECT_FALSE(minion);
    for (const auto& minion : diving) EXPECT_TRUE(minion);
    world.Run(4);
    for (const auto& minion : diving) EXPECT_FALSE(minion);   // past the bottom
}

TEST_F(PhaseTest, PartTweensEndWithTheirPhase) {
    BaseEnemy* boss = Spawn("Diptera");
    auto* behavior = boss->GetNode()->Get<FightBehavior>();
    Node* part = boss->GetNode()->FindDescendant("RandomAimingShot");
    ASSERT_TRUE(world.RunUntil([&] { return !HitBoxOf(*boss, "Torso").invulnerable; }, 8));
    // The tweens take one second and the phase ends after 0.3 s, so none may reach its end.
    const TweenOptions neverEnds{.onComplete = [] { ADD_FAILURE() << "a tween outlived its phase"; }};
    // If the second rotation didn't replace this one, both would turn the same part.
    behavior->Rotate(part, -90, 1, neverEnds);   // replaced by the next one
    behavior->Rotate(part, 90, 1, neverEnds);
    behavior->MoveObjectLocal(part, {{0, 0}, {2, 0}}, 1, {}, neverEnds);
    world.Run(0.3f);
    boss->TakeDamage(boss->health.maxHealth);
    // Read after the hit. The tween would have moved the part on during the next second, so an
    // equal position means it has stopped.
    const Vec2 position = part->LocalPosition();
    world.Run(1);
    EXPECT_EQ(part->LocalPosition(), position);
}

TEST_F(PhaseTest, SwappedClipsLastForOneLife) {
    Prefab::Add("Prefabs/Enemies/Swapper", Json::Parse(R"({"MiniBoss": {},
        "ClipSwapper": {"phases": [{"hitBoxNames": ["Hull"]}, {"hitBoxNames": ["Hull"]}],
                        "damagedClips": [{"name": "Idle", "clip": "Minibosses/SuperShooter/Attack1"}]},
        "children": [{"name": "Body", "Animator": {"states": "Minibosses/SuperShooter"}, "children": [
            {"name": "Machine", "drawing": "Minibosses/SuperShooter"}, {"name": "Hull", "MiniBossHitBox": {}}]}]})"));
    for (int life = 0; life < 2; ++life) {
        BaseEnemy* boss = Spawn("Swapper");
        world.Run(3);
        EXPECT_EQ(boss->GetCurrentAnimation(), "Idle");
        boss->TakeDamage(boss->health.maxHealth);
        // The name of the clip is reported, not that of the state: Idle now plays Attack1. The
        // second life must start with the original clip again, although it uses the same object.
        EXPECT_EQ(boss->GetCurrentAnimation(), "Attack1");
        battle->ClearAllEnemy();
    }
}

// The body disappears behind the light, and all parts of the explosion grow to their end.
TEST_F(PhaseTest, TheLastExplosionIsOfOnePiece) {
    Ref<BaseEnemy> boss = Spawn("Diptera");
    while (!boss->IsBeaten()) {
        boss->TakeDamage(boss->health.maxHealth);
        world.Run(Time::frame);
    }
    // The explosion comes some time after the defeat, so the world runs on until it appears in the
    // scene.
    ASSERT_TRUE(world.RunUntil([] { return Scene::Find("BossExplode_Die2") != nullptr; }, 6));
    const Ref<Node> blast = Scene::Find("BossExplode_Die2");
    const auto* light = blast->Child("light")->Get<Particles>();
    const auto* third = blast->Child("third")->Get<Burst>();
    // The body is still in view in the frame in which the blast appears, and one frame later it
    // has been moved above the screen, hidden by a light more than 5 units wide.
    EXPECT_LT(boss->GetNode()->WorldPosition().y, 5);
    world.Run(Time::frame);
    EXPECT_GT(boss->GetNode()->WorldPosition().y, 5);
    EXPECT_GT(light->Bounds().Size().x, 5);
    // The blast is tested first because its parts must not be touched once it is gone. The scale
    // may stay the same from frame to frame but never shrink.
    for (float scale = 0; blast && third->IsRunning(); world.Run(Time::frame)) {
        EXPECT_GE(third->GetNode()->WorldScale().x, scale);
        scale = third->GetNode()->WorldScale().x;
    }
}

// A claw travels towards its target and stops just short of the bottom or side edge.
TEST(DipteraHand, PathEndPoint) {
    World world;
    // The claw stops 1.3 above the bottom, at -3.7, and 0.4 before the side, at 2.4125.
    const float floor = -5 + 1.3f, side = 2.8125f - 0.4f;
    const struct {
        Vec2 from, target, end;
    } cases[] = {
        {{-1, 2}, {-1, -3}, {-1, floor}},     // straight down
        {{-1, 2}, {0, -0.85f}, {1, floor}},   // past the target to the bottom
        {{-1, 2}, {2, 2}, {side, 2}},         // horizontal
        {{1, 2}, {-2, 2}, {-side, 2}},
        {{-1, 2}, {2, 0.5f}, {side, 2 - (side + 1) / 2}},   // reaches the side first
    };
    for (const auto& [from, target, end] : cases) {
        Vec2 found = DipteraHand::ImpactPoint(from, target);
        EXPECT_LT(Distance(found, end), 0.01f) << found.x << ", " << found.y;
    }
}
