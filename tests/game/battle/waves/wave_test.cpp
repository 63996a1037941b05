/*
 * Plays enemy waves in a simulated battle and checks how they assemble, attack, hand out gold,
 * grow harder and end. The fixture registers the Cadet prefab, builds waves of it from named
 * formations and starts them through the scene; the Cadets then check the start-up order from
 * inside their own callbacks and count the orders they get. The tests advance simulated time and
 * read the battle's enemy list and its wavesEnded counter. A wave started while another is running
 * is ignored, so a test must see one end before it starts the next.
 */
#include "game/battle/pooling.h"
#include "game/battle/waves/wave_attack.h"
#include "game/data/static.h"
#include "harness/wave_scene.h"

namespace {

// An enemy that checks the order of wave start-up and counts its calls.
class Cadet : public BaseEnemy {
public:
    // Runs the base set-up first, then checks the state an enemy must be in while the wave spawns.
    // It clears starts and orders because a pooled object may serve several lives, and
    // StartSelfBehavior would otherwise fail in the second one. The count of reassignments is left
    // alone, so a test has to compare it with an earlier reading.
    void Init(const Enemy& enemy, const EnemySlot& slot) override {
        BaseEnemy::Init(enemy, slot);
        EXPECT_FALSE(GetNode()->IsActive());
        EXPECT_FALSE(GameController::Instance()->waveTiming) << "the timer starts after all enemies spawn";
        starts = orders = 0;
    }
    void ReassignMobBevior(const MobBehaviorDifficult& row, const DifficultScaling& scaling, float factor) override {
        BaseEnemy::ReassignMobBevior(row, scaling, factor);
        EXPECT_TRUE(GameController::Instance()->waveTiming) << "behaviours are assigned last";
        ++reassignments;
    }
    // Doesn't call the base action, so an order is counted without an attack being carried out.
    void Action(ActionType) override { ++orders; }
    void StartSelfBehavior() override { EXPECT_EQ(++starts, 1) << "starts once per spawn"; }

    int starts = 0, orders = 0, reassignments = 0;
    PROPERTIES(BaseEnemy)
};
COMPONENT(Cadet)

struct WaveTest : testing::Test {
    void SetUp() override {
        Prefab::Add("Prefabs/Enemies/Cadet", Json::Parse(R"({ "tag": "Enemy", "layer": "Enemy", "Cadet": {},
            "Box": { "size": [0.6, 0.5] }, "children": [{ "name": "Body", "Glow": {} }] })"));
    }
    // The behaviors argument becomes the wave's own list, empty by default, while the enemies are
    // given Dive and Shoot in either case.
    GameWave Wave(const std::string& formation, std::vector<BehaviorType> behaviors = {}) {
        GameWave wave = scene.CreateWave(formation, "Cadet");
        wave.behaviorTypes = std::move(behaviors);
        for (Enemy& enemy : wave.enemies) enemy.behaviors = {BehaviorType::Dive, BehaviorType::Shoot};
        return wave;
    }
    Cadet* First() { return scene.battle->Enemies().front()->GetNode()->Get<Cadet>(); }
    // Sums over the enemies still in the battle's list, so the count of a killed one drops out.
    // The difference between two readings makes sense only while nobody dies.
    int Orders() {
        int sum = 0;
        for (BaseEnemy* enemy : scene.battle->Enemies()) sum += enemy->GetNode()->Get<Cadet>()->orders;
        return sum;
    }
    Vec2 SwayOffset() const { return scene.waves->enemyContainer->WorldPosition(); }

    WaveScene scene;
};

// Plays every formation with every behaviour, killing enemies in random order at random times.
TEST_F(WaveTest, EndsForAnyKillOrder) {
    using enum BehaviorType;
    // The fixed seed repeats the same delays and kill order in each run, so a failure can be
    // reproduced.
    Random random(7);
    int ends = 0;
    size_t coroutines = Coroutines::Count();   // the managers' coroutines
    for (const auto& [name, formation] : GameData::Instance()->formations) {
        GameWave wave = Wave(name, {Dive, MassDive, AimShooting, FreeShooting, Stalk});
        wave.swap = true;
        EnemyType bossType = wave.waveType == WaveType::Boss ? EnemyType::Boss : EnemyType::MiniBoss;
        if (IsFight(wave.waveType)) wave.enemies[0].enemyType = bossType;
        // Read here because the next line moves the wave away.
        size_t count = wave.enemies.size();
        scene.Start(std::move(wave));
        ASSERT_GE(scene.battle->Enemies().size(), count) << name;   // barriers count too
        scene.world.Run(random.Float(0, 6));
        float killInterval = random.Float(0, 0.5f);
        while (scene.battle->wavesEnded == ends) {
            scene.Kill(random.Pick(scene.battle->Enemies()));
            // Time stands still after the kill that ends the wave, so the two checks below see the
            // state at that very moment.
            if (scene.battle->wavesEnded == ends) scene.world.Run(killInterval);
        }
        EXPECT_TRUE(scene.battle->Enemies().empty()) << name;
        EXPECT_FALSE(scene.waves->IsRunning()) << name;
        scene.world.Run(1.05f);
        // Until here ends holds the number from before this wave. A second later the counter must
        // be exactly one higher, so an end that is reported twice would fail.
        EXPECT_EQ(scene.battle->wavesEnded, ++ends) << name;
        EXPECT_EQ(SwayOffset(), Vec2{}) << name;
    }
    scene.world.Run(12);
    // Back to the number from before the first wave: a coroutine left behind by one of the waves
    // would show up as a surplus.
    EXPECT_EQ(Coroutines::Count(), coroutines);
}

TEST_F(WaveTest, SwaysAndAttacksOnceAssembled) {
    GameWave wave = Wave("line-two-streams", {BehaviorType::Dive, BehaviorType::AimShooting});
    scene.Start(wave);
    scene.Start(Wave("line-ring"));   // ignored while a wave is running
    EXPECT_EQ(scene.waves->CurrentWave().formationName, "line-two-streams");
    EXPECT_TRUE(scene.world.RunUntil([&] { return First()->atEndPoint; }, 8));
    EXPECT_EQ(Orders(), 0);
    EXPECT_TRUE(scene.world.RunUntil([&] { return Orders() > 0; }, 4));
    // The first order may come only when the whole formation is in place, not just the enemy
    // watched above.
    EXPECT_TRUE(std::ranges::all_of(scene.battle->Enemies(), &BaseEnemy::atEndPoint));

    const Formation& formation = *scene.waves->CurrentFormation();
    // Half the width of the formation and a margin of 0.4 come off the distance from the centre to
    // the screen edge. Five columns 0.8 apart would take off (5 - 1) * 0.5 * 0.8 = 1.6.
    float amplitude = Static::MaxX() - (formation.columnCount - 1) * 0.5f * formation.spacingX - 0.4f;
    float left = 0, right = 0;
    for (int frame = 0; frame < 600; ++frame) {
        scene.world.Run(Time::frame);
        left = std::min(left, SwayOffset().x);
        right = std::max(right, SwayOffset().x);
    }
    EXPECT_NEAR(left, -amplitude, 0.05f);
    EXPECT_NEAR(right, amplitude, 0.05f);

    scene.battle->ClearAllEnemyCheckWaveEnd();
    EXPECT_EQ(scene.battle->wavesEnded, 1);
    scene.battle->AddEnemy(Pooling::Instance().SpawnEnemy("Cadet", true)->Get<BaseEnemy>());
    scene.Kill(scene.battle->Enemies()[0]);
    EXPECT_EQ(scene.battle->wavesEnded, 1) << "a late enemy can't end the wave again";
}

TEST_F(WaveTest, VolleysRespectBulletLimit) {
    scene.Start(Wave("line-ring", {BehaviorType::Shoot}));
    ASSERT_TRUE(scene.world.RunUntil([&] { return Orders() > 0; }, 12));
    auto* attack = scene.waves->GetNode()->Get<WaveAttack>();
    attack->StopWaveBehavior();   // the test starts each volley itself
    // The two limits multiply to 1.5 * 2 = 3, the largest volley expected below.
    attack->SetSkillRate({.bulletMaxNumber = 1.5f}, {.maxBulletNumber = 2}, BehaviorScript::MixedShootFocus);
    std::set<int> volleySizes;
    // The size of a volley varies, so thirty are fired to meet every size from 1 to 3. Four
    // seconds let the orders of one volley go out before the next count begins.
    for (int volley = 0; volley < 30; ++volley) {
        int before = Orders();
        attack->Action();
        scene.world.Run(4);
        volleySizes.insert(Orders() - before);
    }
    EXPECT_EQ(volleySizes, (std::set{1, 2, 3}));
}

TEST_F(WaveTest, FreeFlightsLeaveOrLoop) {
    scene.Start(Wave("free-flyby"));
    EXPECT_TRUE(scene.world.RunUntil([&] { return scene.battle->wavesEnded == 1; }, 12));
    // Nobody was killed, so the wave ended because its enemies flew away.
    EXPECT_EQ(scene.battle->killedEnemyCount, 0);

    scene.Start(Wave("free-carousel"));
    scene.world.Run(30);
    // Still 1 from the flyby: the carousel goes on, with its full number of enemies, after 30
    // seconds.
    EXPECT_EQ(scene.battle->wavesEnded, 1);
    EXPECT_EQ(scene.battle->Enemies().size(), scene.waves->CurrentWave().enemies.size());
}

TEST_F(WaveTest, DifficultyRisesUntilWaveEnds) {
    DifficultScaling& scaling = GameData::Instance()->difficultScaling;
    scaling.mobBehaviorDifficults = {{.difficulty = 1}, {.difficulty = 2}, {.difficulty = 4, .bulletSpeed = 3}};
    GameWave wave = Wave("line-ring", {BehaviorType::Shoot});
    wave.mobDifficult.difficulty = 1.8f;
    scene.Start(wave);
    // Starting the wave already assigns behaviours, so the count so far serves as the base.
    int reassignments = First()->reassignments;
    scene.waves->DifficultIncrease();
    // Each two-second step multiplies the difficulty by 1.15: 1.8 * 1.15 = 2.07, then 2.07 * 1.15
    // = 2.3805. The sixth step would give about 4.163 and is held at 4, the difficulty of the last
    // row. Reading half a second into a step keeps clear of the moment of change.
    for (float expected : {2.07f, 2.3805f, 2.7376f, 3.1482f, 3.6204f, 4.0f, 4.0f}) {
        scene.world.Run(0.5f);
        EXPECT_NEAR(scene.waves->CurrentWave().mobDifficult.difficulty, expected, 0.001f);
        scene.world.Run(1.5f);
    }
    // Seven readings but six reassignments, because the last step leaves the difficulty at 4.
    EXPECT_EQ(First()->reassignments, reassignments + 6);
    EXPECT_EQ(First()->bulletSpeed, scaling.bulletSpeed * 3);
    scene.battle->ClearAllEnemyCheckWaveEnd();

    scene.Start(wave);
    scene.waves->DifficultIncrease();
    scene.world.Run(3);
    scene.battle->ClearAllEnemyCheckWaveEnd();
    scene.Start(wave);
    // DifficultIncrease isn't called for this wave, so a rise still running from the wave before
    // would show up here.
    scene.world.Run(5);
    EXPECT_EQ(scene.waves->CurrentWave().mobDifficult.difficulty, 1.8f);
}

TEST_F(WaveTest, DistributesGold) {
    GameWave wave = Wave("line-curtain");
    wave.enemies.resize(13);
    // The slots get the same length as the enemies, to keep the two lists matched.
    wave.enemySlots.resize(13);
    wave.enemies[3].enemyType = wave.enemies[7].enemyType = EnemyType::Elite;
    wave.waveGold = 104;
    scene.Start(wave);
    std::map<int, int> carriers;
    for (const BaseEnemy* enemy : scene.battle->Enemies()) {
        ++carriers[enemy->goldCarry];
        if (enemy->enemyType == EnemyType::Elite) EXPECT_EQ(enemy->goldCarry, 20);
    }
    // Gold goes out in portions of 20. The 104 make five of them, two for the elites and three for
    // ordinary enemies, and the remaining 4 are carried by nobody.
    EXPECT_EQ(carriers, (std::map<int, int>{{0, 8}, {20, 5}}));
}

TEST_F(WaveTest, PortalsSpawnGroups) {
    Formation portal = *GameData::Instance()->formations.Find("line-two-streams");
    portal.formationName = "portal";
    portal.carrierEntries = {{.spawnPosition = {1, 2}, .spawnDelay = 1, .entryGroups = {{0.5f, 0.3f}}},
                             {.carrierEntryType = CarrierEntry::WormHole, .entryGroups = {{}}}};
    for (size_t index = 0; index < portal.enemyList.size(); ++index) {
        portal.enemyList[index].entryType = EntryType::CarrierEntry;
        // An id names a carrier and one of its entry groups. The first carrier has only group 0,
        // so 0.1 points to a group that doesn't exist, and 1.0 points to the worm hole, which is
        // refused. Enemies of both kinds enter without a portal.
        portal.enemyList[index].entryId = index < 6 ? "0.0" : index == 6 ? "0.1" : "1.0";
        portal.enemyList[index].spawnDelay = 0;
    }
    GameData::Instance()->formations.Add("portal", portal);
    scene.world.ExpectError("only portal carriers are supported");
    scene.Start(Wave("portal"));

    // This refers to the battle's own list, so after the kill below it covers only the survivors.
    auto& enemies = scene.battle->Enemies();
    EXPECT_TRUE(enemies[6]->IsActiveAndEnabled()) << "with an unknown group it enters on its own";
    EXPECT_TRUE(enemies[7]->IsActiveAndEnabled());
    // The 1 is the carrier's spawnDelay and one 0.5 comes from its group. Half a second after
    // both, the first enemy is out and the second still waits.
    scene.world.Run(1 + 0.5f + 0.5f + Time::frame);
    EXPECT_TRUE(enemies[0]->IsActiveAndEnabled());
    EXPECT_LT(Distance(enemies[0]->GetNode()->WorldPosition(), {1, 2}), 0.2f);
    EXPECT_FALSE(enemies[1]->IsActiveAndEnabled());
    scene.Kill(enemies[2]);   // while still inside the portal
    EXPECT_TRUE(scene.world.RunUntil([&] { return std::ranges::all_of(enemies, &BaseEnemy::atEndPoint); }, 6));
    scene.world.Run(1);
    EXPECT_EQ(Pooling::Instance().ObjectCount("EnemyCarrier"), 2);
}

TEST_F(WaveTest, EmptyWaveEndsImmediately) {
    GameWave wave = Wave("line-ring");
    // The end must be counted within Start itself, as no time runs before the check.
    wave.enemies.clear();
    scene.Start(wave);
    EXPECT_EQ(scene.battle->wavesEnded, 1);
    scene.world.ExpectError("no enemies in the wave of line-ring");
}

}   // namespace
