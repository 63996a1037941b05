/*
 * Drives the player's ship through simulated battles and checks its shots, gun damage, power-up
 * durations, movement, death, revival and final flight out. The tests call the controller's
 * actions directly and let frames pass, because most effects start or end some time after the
 * call. They pause power-ups as the gap between waves does, by setting the battle's
 * powerupCountDownRate to 0, and must set it back to 1 for the countdowns to go on. The last test
 * mixes these actions in random order and checks that one win comes out.
 */
#include "harness/battle.h"

#include "game/battle/player/magnet.h"
#include "game/data/save/save_records.h"
#include "platform/base/random.h"

namespace {

// Counts gun calls instead of firing.
class CountingShip : public BaseShip {
public:
    // Ordinary and overload shots are counted apart, so a test can tell which of the two the ship
    // fired.
    void MainGun() override { ++main; }
    void OverloadMainGun() override { ++overloadMain; }
    void TurretGun() override { ++turret; }
    int main = 0, overloadMain = 0, turret = 0;
    PROPERTIES(BaseShip)
};
COMPONENT(CountingShip)

struct GunCase {
    int gunLevel;
    float buff;
    bool overload;
    float mainDamage, turretDamage;   // multiples of the base damage
    int mainShots, turretShots;       // in ten seconds
};

}   // namespace

// A gun level raises a gun's damage or its fire rate, as the ship's record says.
TEST_F(BattleTest, GunsFollowLevelBuffAndOverload) {
    Run(0.1f);
    BaseShip* valiant = ship->listShips[0];
    auto* counting = Node::Create("Counting", valiant->GetNode()->Parent())->Add<CountingShip>();
    counting->shipLevels = valiant->shipLevels;
    // Both the list and the current ship must point to the counting ship. The level, buff and
    // overload are applied through the controller, while damage and shots are read from the
    // counting ship.
    ship->listShips = {ship->currentShip = counting};
    const ShipBaseDamage& base = data->ships.Find("Ship09")->shipBaseDamages[0];
    // The main gun's level raises its damage and leaves its 56 shots alone, while the turret's
    // level raises its rate: 6, 10, then 16 shots. A buff multiplies the damage of both, so level
    // 5 with 1.2 gives the main gun 2.75 * 1.2 = 3.3 times its base and the turret 1.2 times.
    const GunCase cases[] = {
        {0, 1, false, 1, 1, 56, 6},
        {2, 1, false, 1.7f, 1, 56, 10},
        {5, 1.2f, false, 2.75f * 1.2f, 1.2f, 56, 16},
        {0, 1, true, 2.4f, 1, 56, 14},   // same as the max level, which is 4 without training
    };
    for (const GunCase& expected : cases) {
        SCOPED_TRACE(testing::Message() << "gun level " << expected.gunLevel << ", buff " << expected.buff);
        counting->SetupShip("Ship09", 0, 1);
        ship->ChangeShipPower(expected.gunLevel);
        ship->ShortTermBuffDamage(expected.buff);
        // A running overload lasts six seconds, so its countdown is frozen to keep it on for the
        // ten seconds of shooting.
        battle->powerupCountDownRate = 0;
        if (expected.overload) ship->OverLoad();
        EXPECT_NEAR(counting->mainGun.damage, base.cannonBaseDamage * expected.mainDamage, 0.001f);
        EXPECT_NEAR(counting->turretGun.damage, base.turretBaseDamage * expected.turretDamage, 0.001f);
        // Cleared cooldowns give each case the same starting point, so the shot counts don't
        // depend on when the case before stopped.
        counting->mainGun.attackCoolDown = counting->turretGun.attackCoolDown = 0;
        counting->main = counting->overloadMain = counting->turret = 0;
        counting->ShipStart();
        Run(10);
        counting->ShipStop();
        EXPECT_EQ(expected.overload ? counting->overloadMain : counting->main, expected.mainShots);
        EXPECT_EQ(counting->turret, expected.turretShots);
        Run(1);
        // Both counters are added up, so a late shot of either kind shows.
        EXPECT_EQ(counting->main + counting->overloadMain, expected.mainShots) << "fired after being stopped";
    }
}

namespace {

// A sequence of actions on a power-up and its expected total duration.
struct DurationCase {
    std::string what;
    // Runs inside the measured time, so a Run in here counts towards the expected seconds.
    std::function<void()> actions;
    float seconds;
};

}   // namespace

TEST_F(BattleTest, PowerUpDurations) {
    FlyIn();
    auto pause = [&] {
        battle->powerupCountDownRate = 0;
        Run(2);
        battle->powerupCountDownRate = 1;
    };
    // The flag to watch is passed as a pointer to member, so one lambda serves the overload, the
    // shield and the magnet.
    auto expectDuration = [&](const DurationCase& expected, bool ShipController::*isOn) {
        SCOPED_TRACE(expected.what);
        float before = Time::Now();
        expected.actions();
        TimeWhile([&] { return ship->*isOn; });
        EXPECT_NEAR(Time::Now() - before, expected.seconds, 0.06f);
        // One more second shows that the flag stays off, for instance that no timer of an earlier
        // use is left to raise it again.
        Run(1);
        EXPECT_FALSE(ship->*isOn);
    };

    auto overLoad = [&] { ship->OverLoad(); };
    // A renewal restarts the full time instead of adding to it: 3 + 6 = 9 seconds, not 12. A pause
    // of two seconds is added in full, 6 + 2 = 8, and a cancelled overload leaves nothing to the
    // next one: 1 + 6 = 7.
    const DurationCase overloads[] = {
        {"an overload", overLoad, 6},
        {"one renewed half-way", [&] { overLoad(), Run(3), overLoad(); }, 9},
        {"one paused between waves", [&] { overLoad(), Run(1), pause(); }, 8},
        {"one ended by a death, and another", [&] { overLoad(), Run(1), ship->CancelOverload(), overLoad(); }, 7},
    };
    // Read before the first overload, so each case can show that the fire rate is back where it
    // was.
    const float shotInterval = ship->currentShip->mainGun.currentAttackSpeed;
    for (const DurationCase& expected : overloads) {
        expectDuration(expected, &ShipController::overLoading);
        EXPECT_EQ(ship->currentShip->mainGun.currentAttackSpeed, shotInterval);
    }

    auto shieldUp = [&] { ship->ShieldUp(); };
    auto hit = [&] { ship->ShipGetHit(); };
    // A first hit leaves the shield two more seconds, 1 + 2 = 3, and a second hit doesn't extend
    // them. That short countdown also runs while power-ups are paused, hence 2 for the hit between
    // waves. Renewing drops it and starts a full shield, 1 + 15 = 16. A hit can't prolong a shield
    // either: at 14 seconds it still ends at 15, not 16.
    const DurationCase shields[] = {
        {"a shield", shieldUp, 15},
        {"one that is hit", [&] { shieldUp(), Run(1), hit(), Run(1), hit(); }, 3},
        {"one hit between waves", [&] { shieldUp(), hit(), pause(); }, 2},
        {"one renewed in time", [&] { shieldUp(), hit(), Run(1), shieldUp(); }, 16},
        {"one hit just before its end", [&] { shieldUp(), Run(14), hit(); }, 15},
        {"one turned off, and another", [&] { shieldUp(), Run(1), ship->TurnOffShield(), shieldUp(); }, 16},
    };
    for (const DurationCase& expected : shields) expectDuration(expected, &ShipController::shielding);
    // The shields took the hits of the cases above.
    EXPECT_FALSE(ship->isDead);

    const float range = ship->magnet->magnetRange;
    auto magnet = [&] {
        ship->MagnetUpgrade();
        Run(0.6f);   // its ring opens first
        EXPECT_GT(ship->magnet->magnetRange, range);
    };
    // The 0.6 seconds that the magnet lambda runs are part of each duration. A renewal gives ten
    // seconds from the moment it is made, without the opening of the ring: 0.6 + 4 + 10 = 14.6.
    // The paused case adds its two seconds to the plain 10.5.
    const DurationCase magnets[] = {
        {"a magnet", magnet, 10.5f},
        {"one renewed", [&] { magnet(), Run(4), ship->MagnetUpgrade(); }, 14.6f},
        {"one paused between waves", [&] { magnet(), pause(); }, 12.5f},
    };
    for (const DurationCase& expected : magnets) {
        expectDuration(expected, &ShipController::magnetUpgrading);
        EXPECT_EQ(ship->magnet->magnetRange, range);
    }
}

// Power-ups still in flight can't raise the gun level above the maximum.
TEST_F(BattleTest, GunLevelIsCapped) {
    FlyIn();
    // Seven calls in the same frame, so none of them can rely on the level that the earlier ones
    // will reach.
    for (int count = 0; count < 7; ++count) ship->PowerUp();
    Run(3);
    EXPECT_EQ(ship->maxPowerUp, 4);
    EXPECT_EQ(ship->currentPowerUp, 4);
    EXPECT_FLOAT_EQ(ship->currentShip->mainGun.coolDownSpeedMultiple, 2.4f);
}

TEST_F(BattleTest, UpgradeThatArrivesAfterDeathStartsNoOverload) {
    for (int level = 1; level <= 3; ++level) keeper->GunUpgradeLevelUp(0);   // each upgrade now starts an overload
    FlyIn();
    ship->PowerUp();
    // The upgrade is still on its way when the ship dies. Its level counts all the same, but the
    // overload that would come with it is dropped.
    ship->ShipGetHit();
    Run(3);
    EXPECT_EQ(ship->currentPowerUp, 1);
    EXPECT_FALSE(ship->overLoading);
}

TEST_F(BattleTest, ShipFollowsFinger) {
    FlyIn();
    Vec2 start = ship->GetNode()->WorldPosition();
    Touch::Press({1, 1});
    Run(0.1f);
    EXPECT_EQ(ship->GetNode()->WorldPosition(), start) << "a press alone moves nothing";
    // In this control style the ship copies the finger's movement, not its position: a shift of
    // {0.2, 0.3} moves the ship by just that, within one frame.
    Touch::Move({1.2f, 1.3f});
    Scene::AdvanceFrame();
    EXPECT_NEAR(Distance(ship->GetNode()->WorldPosition(), start + Vec2{0.2f, 0.3f}), 0, 0.001f);
    // Far off the screen, to show that the ship is held inside it: half the width, 2.8125, less a
    // margin of 0.5, and no lower than -4.5.
    Touch::Move({20, -20});
    Run(1);
    EXPECT_FLOAT_EQ(ship->GetNode()->WorldPosition().x, 2.8125f - 0.5f);
    EXPECT_FLOAT_EQ(ship->GetNode()->WorldPosition().y, -4.5f);

    // The other control style takes the finger's position and puts the ship one unit above it, so
    // a finger at {-1, 0} means {-1, 1}.
    ship->ChangeControlStyle(false);
    Touch::Move({-1, 0});
    Run(0.5f);
    EXPECT_EQ(ship->GetNode()->WorldPosition(), (Vec2{-1, 1})) << "just above the finger";
    ship->SetSlow(0.5f);
    Touch::Move({1, 0});
    Scene::AdvanceFrame();
    // A single frame at half of speed 35 covers 35 * 0.5 / 60, about 0.29, so the ship is still
    // near -0.71 on its way to 1.
    EXPECT_NEAR(ship->GetNode()->WorldPosition().x, -1 + 35 * 0.5f / 60, 0.001f);
    ship->moveAble = false;
    Touch::Move({0, -3});
    Run(0.5f);
    EXPECT_EQ(ship->GetNode()->WorldPosition(), (Vec2{0, 1})) << "sideways only";
}

TEST_F(BattleTest, DeathAndRevive) {
    FlyIn();
    ship->ShipGetHit();
    // The second hit strikes a ship that is already dead and must not count as another loss.
    ship->ShipGetHit();
    EXPECT_TRUE(ship->isDead);
    Run(2.1f);
    EXPECT_EQ(battle->shipsLost, 1);
    ship->Revive();
    Run(1.1f);
    EXPECT_FALSE(ship->isDead);
    EXPECT_TRUE(ship->moveAble && ship->currentShip->shootable);
    ship->ShipGetHit();
    EXPECT_FALSE(ship->isDead) << "invulnerable just after a revive";
    // That makes 2.6 seconds since the revive, by which time the protection seen at 1.1 seconds
    // has run out.
    Run(1.5f);
    ship->ShipGetHit();
    EXPECT_TRUE(ship->isDead);
}

TEST_F(BattleTest, AFingerThatComesDownDuringAReviveKeepsTheShipInPlace) {
    FlyIn();
    const Vec2 arrival = ship->GetNode()->WorldPosition();
    ship->Revive();
    Run(0.2f);
    // The finger lands far from the ship while the revive is under way. Its position must only
    // become the reference for later moves, so the move of one unit up further down shifts the
    // ship by one unit and no more.
    Touch::Press({1, -3});
    Run(1);
    EXPECT_LT(Distance(ship->GetNode()->WorldPosition(), arrival), 0.01f);
    Touch::Move({1, -2});
    Run(0.3f);
    EXPECT_LT(Distance(ship->GetNode()->WorldPosition(), arrival + Vec2{0, 1}), 0.01f);
}

// Whatever the order of events, the level is won once, with the ship alive.
TEST_F(BattleTest, WinsExactlyOnce) {
    for (uint64_t seed = 1; seed <= 40; ++seed) {
        SCOPED_TRACE(testing::Message() << "seed " << seed);
        Random random(seed);
        // The fixture is rebuilt by hand, so each seed starts with a fresh battle inside the one
        // test.
        TearDown();
        SetUp();
        FlyIn();
        for (int step = 0; step < 12; ++step) {
            switch (random.Int(0, 7)) {
                case 0: ship->ShipGetHit(); break;
                case 1: ship->Revive(); break;
                case 2: ship->ShieldUp(); break;
                case 3: ship->OverLoad(); break;
                case 4: ship->MagnetUpgrade(); break;
                case 5: ship->PowerUp(); break;
                case 6:
                    battle->isLastWave = true;
                    // This may start while the ship is dead, powered up or already leaving, and
                    // may be drawn more than once.
                    battle->StartCoroutine(ship->ToInfinityAndBeyond());
                    break;
            }
            Run(random.Float(0, 1.2f));
        }
        // Asks for the win once more, so a seed that never drew it still ends the level, and one
        // that did must not win twice.
        battle->isLastWave = true;
        battle->StartCoroutine(ship->ToInfinityAndBeyond());
        Run(8);
        EXPECT_EQ(battle->levelsWon, 1);
        EXPECT_TRUE(ship->shipOut && !ship->isDead && !ship->overLoading && !ship->shielding && !ship->magnetUpgrading);
        EXPECT_FALSE(ship->currentShip->shootable);
        // Leaves time for a second win from a coroutine that is still running.
        Run(10);
        EXPECT_EQ(battle->levelsWon, 1);
    }
}
