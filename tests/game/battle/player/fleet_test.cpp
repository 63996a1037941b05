/*
 * Checks the player's ships and drones: the damage they deal, how their shots, shields and beams
 * behave, and whether anything is left active after a death, a change of ship or an exit. Most
 * battles are built by Range, which flies in the real ship without waves and lets a test place
 * targets and hanging shots at offsets from it. Targets add up the damage they take, which is
 * compared with the figures printed by the economy model. ActiveWeapons lists what is still firing
 * or flying, so an empty string means that nothing was left behind. The later tests load whole
 * scenes for the test flight and the test panel.
 */
#include <cstdio>
#include <iterator>
#include <set>
#include <sstream>

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/player/drones/drone_controller.h"
#include "game/battle/player/flare.h"
#include "game/battle/projectiles/bullet.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/battle/projectiles/trajectory.h"
#include "game/core/event_dispatcher.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "game/screens/results/popup_menu_in_game.h"
#include "harness/battle.h"
#include "harness/world.h"
#include "platform/animation/animator.h"
#include "platform/io/resources.h"
#include "platform/ui/slider.h"

namespace {

const std::vector<std::string> shipNames{"Valiant", "Spitfire", "RedTail", "Fizard", "Proximo",
                                         "Tempest", "Corvus",   "Cryo",    "Corsair"};
// The ids index shipNames, so both lists must keep the same order.
enum ShipId { Valiant, Spitfire, RedTail, Fizard, Proximo, Tempest, Corvus, Cryo, Corsair };

// An enemy that only adds up its damage.
class Target : public BaseEnemy {
public:
    // The base method is not called, so the target loses no health and can be shot at for a whole
    // measurement.
    void TakeDamage(float amount) override { taken += amount; }
    float taken = 0;
    PROPERTIES(BaseEnemy)
};

// The real ship, flown in, in a battle without waves.
struct Range {
    // The display and the ship are created before the battle, and the battle before SetupShip. The
    // 1.7 s cover the fly-in, so offsets taken afterwards refer to the ship's place in battle.
    // Power-ups are held back by a rate of 0, as they would change the damage.
    Range(int shipId, int evolve) {
        for (const char* prefab : {"UI/Battle/Display", "Prefabs/Others/DummyTarget"}) Instantiate(prefab);
        ship = Instantiate("Prefabs/Others/PlayerShip")->Get<ShipController>();
        battle = Node::Create("Battle")->Add<QuietBattle>();
        battle->GetNode()->Add<InGameSound>();
        battle->powerupCountDownRate = 0;
        world.Run(0.1f);
        ship->SetupShip(shipId, 1, evolve);
        ship->currentShip->PlayFlyinAnimation();
        world.Run(1.7f);
        ship->invulnerable = true;
    }
    // Silences the ship, so that only the drone fires.
    void UseDrone(DRONE_NAME name, int evolve) {
        ship->currentShip->ShipStop();
        ship->ChangeDrone(0, name);
        ship->SetupDrone(evolve, 1);
        world.Run(2);
    }
    // Uses the ship's position at the moment of the call, and what was placed does not follow the
    // ship later.
    Vec2 At(Vec2 offset) const { return ship->GetNode()->WorldPosition() + offset; }
    // The node is built without a prefab, so the tag, layer, collider and inScreen are set by hand
    // before the battle learns of the target.
    Target* AddTarget(Vec2 offset, Vec2 size = {0.6f, 0.5f}) {
        Node* node = Node::Create("Target");
        node->tag = "Enemy";
        node->layer = Layer("Enemy");
        node->SetWorldPosition(At(offset));
        node->Add<BoxCollider>()->size = size;
        auto* target = node->Add<Target>();
        target->inScreen = true;
        battle->AddEnemy(target);
        return target;
    }
    // Makes 19 targets: three rows of six and one behind them. With nearestRow at 2.4 the rows lie
    // at 2.4, 3.2 and 4.0, and the single one at 4.8.
    std::vector<Target*> AddFormation(float nearestRow) {
        std::vector<Target*> formation;
        for (float row : {0.f, 0.8f, 1.6f}) {
            for (float x : {-2.f, -1.2f, -0.4f, 0.4f, 1.2f, 2.f}) formation.push_back(AddTarget({x, nearestRow + row}));
        }
        formation.push_back(AddTarget({0, nearestRow + 2.4f}));
        return formation;
    }
    // An enemy shot that hangs in the air.
    Ref<Bullet> AddShot(Vec2 offset) {
        // The shot comes from the pool, and its speed of 0 keeps it in place. The returned Ref
        // turns false once the shot is gone, which is how the tests see that a shield or a laser
        // has removed it.
        Bullet* shot = Pooling::Instance().SpawnBullet("EnemyBullet");
        shot->GetNode()->SetWorldPosition(At(offset));
        shot->Setup({0, -1}, 0, 1);
        return shot;
    }

    World world;
    ShipController* ship = nullptr;
    QuietBattle* battle = nullptr;
};

// Damage per second as the economy model assumes it: [name][form][overload].
Json ModelDamage() {
    // Goes up three times: from the file to Data, to the folder that holds it, and to the one
    // above, where tools lies. The quotes in the command keep a path with spaces in one piece, and
    // -B stops Python from writing bytecode files.
    auto root = FindResource("Data/ships.txt").parent_path().parent_path().parent_path();
    FILE* pipe =
        popen(("python3 -B \"" + (root / "tools/economy/model.py").string() + "\" --damage-json").c_str(), "r");
    std::string text;
    // An int is needed here, because a char could not tell EOF from a real byte. pclose then
    // returns the script's exit status, so a failed script is reported as well.
    for (int letter; (letter = std::fgetc(pipe)) != EOF;) text += static_cast<char>(letter);
    EXPECT_EQ(pclose(pipe), 0);
    return Json::Parse(text);
}

// The names of all shots, flares, beams and auras that are active.
std::string ActiveWeapons() {
    std::string names;
    for (Component* component : Scene::SceneRoot()->GetAllInChildren<Component>(Node::Filter::Active)) {
        // Bullets and flares count as soon as their node is active. A beam counts only while it is
        // shooting, and an aura only while its collider is enabled, because their nodes can be
        // active at rest.
        auto* beam = dynamic_cast<LaserBeam*>(component);
        bool isAura = dynamic_cast<Collider*>(component) && component->IsEnabled() &&
                      component->GetNode()->layer == Layer("ShipShield");
        if (dynamic_cast<Bullet*>(component) || dynamic_cast<Flare*>(component) || (beam && beam->shooting) || isAura)
            names += component->GetNode()->name + " ";
    }
    return names;
}

// A drone other than Empty makes the entry a test of that drone, flown by the Valiant. The name is
// used both as the test's name and as the key into the model's figures.
struct Craft {
    std::string name;
    int shipId = Valiant;
    DRONE_NAME drone = DRONE_NAME::Empty;
};

std::vector<Craft> Fleet() {
    std::vector<Craft> fleet;
    for (int id = Valiant; id <= Corsair; ++id) fleet.push_back({shipNames[static_cast<size_t>(id)], id});
    // Runs through the enum's values up to Hornet, so a drone with a higher value would not be
    // tested.
    for (int id = 0; id <= static_cast<int>(DRONE_NAME::Hornet); ++id)
        fleet.push_back({std::string(EnumName(DRONE_NAME{id})), Valiant, DRONE_NAME{id}});
    return fleet;
}

class LongFleet : public testing::TestWithParam<Craft> {};
INSTANTIATE_TEST_SUITE_P(, LongFleet, testing::ValuesIn(Fleet()), [](const auto& info) { return info.param.name; });

}   // namespace

TEST_P(LongFleet, EveryFormDealsWhatTheEconomyAssumesAndLeavesNothingBehind) {
    constexpr float seconds = 24;
    const Craft& craft = GetParam();
    bool isDrone = craft.drone != DRONE_NAME::Empty;
    // Static, so the Python script runs once per process and not once for each craft.
    static const Json model = ModelDamage();
    for (int form = 0; form < 4; ++form) {
        // Ships count their forms from 0 and drones from 1. Form 2 therefore means a ship with
        // evolve 2, or a drone with evolve 3 beside an unevolved ship.
        Range range(craft.shipId, isDrone ? 0 : form);
        if (isDrone) range.UseDrone(craft.drone, form + 1);
        // A boss-sized target that the Corvus's ring and the Kestrel's laser reach.
        Target* target = range.AddTarget(isDrone ? Vec2{-1.2f, 2.5f} : Vec2{0, 2.5f}, {1.6f, 1});
        for (bool overload : {false, true}) {
            if (overload) range.ship->OverLoad();
            // Two seconds let the fire settle into its new rhythm before the sum is reset. The
            // average over 24 s must lie within a fifth of the model: 80 to 120 for an expected
            // 100.
            range.world.Run(2);
            target->taken = 0;
            range.world.Run(seconds);
            double expected = model[craft.name][form][overload].AsNumber();
            EXPECT_NEAR(target->taken / seconds, expected, 0.2 * expected)
                << "form " << form << ", overload " << overload;
        }

        // Moves the large target aside, so that it doesn't catch the shots meant for the
        // formation. This position is absolute and not an offset from the ship.
        target->GetNode()->SetWorldPosition({2.4f, 4.5f});
        std::vector<Target*> formation = range.AddFormation(2.4f);
        // Starts with true because the overload from the loop above is still on. The second pass
        // cancels it.
        for (bool overload : {true, false}) {
            if (!overload) range.ship->CancelOverload();
            for (Target* member : formation) member->taken = 0;
            range.world.Run(6.3f);
            auto hit = std::ranges::count_if(formation, [](const Target* member) { return member->taken > 0; });
            EXPECT_GE(hit, isDrone ? 1 : 2) << "form " << form << ", overload " << overload;
        }

        range.ship->invulnerable = false;
        range.ship->ShipGetHit();
        // Nine seconds give shots already in the air time to leave, so what is still active after
        // that was not cleaned up.
        range.world.Run(9);
        EXPECT_EQ(ActiveWeapons(), "") << "after death in form " << form;

        range.ship->Revive();
        range.world.Run(1.1f);
        // The revived ship starts to fire again, so it is silenced once more when the drone is on
        // trial. Otherwise the ship's hits would hide a drone that stays silent.
        if (isDrone) range.ship->currentShip->ShipStop();
        range.world.Run(5.2f);
        for (Target* member : formation) member->taken = 0;
        range.world.Run(6.3f);
        // The member pointer serves as the test itself: any value of taken other than 0 counts as
        // true.
        EXPECT_TRUE(std::ranges::any_of(formation, &Target::taken)) << "after a revive in form " << form;

        // Picks a ship and a drone that differ from the ones on trial, then silences both.
        // Whatever is active 9 s later must belong to the craft that was replaced.
        range.ship->SwitchShip(craft.shipId == Valiant ? Corsair : Valiant);
        range.ship->currentShip->ShipStop();
        range.ship->ChangeDrone(0, craft.drone == DRONE_NAME::Falcon ? DRONE_NAME::Nighthawk : DRONE_NAME::Falcon);
        range.ship->DroneStopShoot();
        range.world.Run(9);
        EXPECT_EQ(ActiveWeapons(), "") << "after a change of ship in form " << form;
    }
}

// A change of ship can come at any moment of an attack.
TEST(Fleet, EveryWeaponFiresAgainAfterAChangeOfShip) {
    for (int id = Valiant; id <= Corsair; ++id) {
        Range range(id, 3);
        range.AddTarget({0, 3});
        // Samples ten times a second for 8 s and collects the names in a set, so short-lived
        // weapons are caught and repeated shots count once.
        auto weaponsFired = [&] {
            std::set<std::string> fired;
            for (int tenth = 0; tenth < 80; ++tenth) {
                range.world.Run(0.1f);
                std::istringstream names(ActiveWeapons());
                fired.insert(std::istream_iterator<std::string>(names), {});
            }
            return fired;
        };
        const std::set<std::string> all = weaponsFired();
        // Each pass switches away and straight back, so the same ship is flying again. The 0.4 s
        // between the passes makes the changes fall at twelve different points of the attack.
        for (int change = 0; change < 12; ++change) {
            range.ship->ChangeShip(true);
            range.ship->ChangeShip(false);
            range.world.Run(0.4f);
        }
        EXPECT_EQ(weaponsFired(), all) << shipNames[static_cast<size_t>(id)];
    }
}

TEST(Fleet, SplashSparesTheEnemyThatWasHitAndThoseOutOfReach) {
    for (auto [missile, share] : {std::pair{"SpitfireMissile", 0.5f}, {"CorsairRocket", 1.0f}}) {
        Range range(Valiant, 0);
        range.ship->ShipStopShooting();
        range.world.Run(2);
        // The near target lies about 0.67 from the direct one, and the far one 2. The missile
        // starts 2 below the direct target and flies at a speed of 5, so one second is enough to
        // hit.
        Target *direct = range.AddTarget({0, 3}), *near = range.AddTarget({0.6f, 2.7f}), *far = range.AddTarget({2, 3});
        Bullet* shot = Pooling::Instance().SpawnBullet(missile);
        shot->GetNode()->SetWorldPosition(range.At({0, 1}));
        shot->Setup({0, 1}, 5, 100);
        range.world.Run(1);
        // Exactly 100 shows that the splash was not added to the direct hit. The near target takes
        // 50 from the Spitfire's missile and 100 from the Corsair's rocket.
        EXPECT_EQ(direct->taken, 100) << missile;
        EXPECT_EQ(near->taken, 100 * share) << missile;
        EXPECT_EQ(far->taken, 0) << missile;
    }
}

TEST(Fleet, IceShieldStopsOneShotAndGrowsBackAfterFifteenSeconds) {
    Range range(Cryo, 0);
    range.ship->ShipStopShooting();
    range.world.Run(1);
    Ref<Bullet> first = range.AddShot({0.7f, -0.3f});
    range.world.Run(0.1f);
    EXPECT_FALSE(first);
    // Placed where the first shot was stopped, so it vanishes as soon as the shield is back. It is
    // still there 14.7 s after that check's shot was placed and gone after 15.2 s.
    Ref<Bullet> second = range.AddShot({0.7f, -0.3f});
    range.world.Run(14.6f);
    EXPECT_TRUE(second);
    range.world.Run(0.5f);
    EXPECT_FALSE(second);
}

TEST(Fleet, SecondShipReadyRestartsTheElectricShield) {
    Range range(Tempest, 3);
    auto* field = range.ship->currentShip->GetNode()->Child("Shield")->Get<Collider>();
    range.world.Run(1.5f);
    ASSERT_TRUE(field->IsEnabled());
    PostEvent(EventID::SHIP_READY);
    // The field was on a moment ago, so this shot lasts only if the event has switched it off. It
    // survives 0.9 s and is gone by 1.1 s, which places the restart in between.
    Ref<Bullet> shot = range.AddShot({0.8f, -0.3f});
    range.world.Run(0.9f);
    EXPECT_TRUE(shot);
    range.world.Run(0.2f);
    EXPECT_FALSE(shot);
    EXPECT_NEAR(BattleTest::TimeWhile([&] { return field->IsEnabled(); }), 1.9f, 0.1f);
}

TEST(Fleet, KestrelShootsDownShotsAheadAndInRangeOnly) {
    Range range(Valiant, 0);
    range.UseDrone(DRONE_NAME::Kestrel, 1);
    // The three shots share the drone's column and differ only in height, so what decides is the
    // direction and the distance. The one at 3.5 is out of reach.
    Ref<Bullet> ahead = range.AddShot({-1.2f, 2}), behind = range.AddShot({-1.2f, -1}),
                far = range.AddShot({-1.2f, 3.5f});
    range.world.Run(3);
    EXPECT_FALSE(ahead);
    EXPECT_TRUE(behind);
    EXPECT_TRUE(far);
}

TEST(Fleet, VerticalBounceIsBentAside) {
    // Straight up is 90 degrees and would mirror to -90, back along its own path, so the bend of
    // 30 turns it to -60. The slanted shots below are mirrored without any bend: 135 becomes -135
    // at the top, and -45 becomes -135 at a side.
    EXPECT_NEAR(Bounce({0, 1}, Wall::TopOrBottom, 30).Angle(), -60, 0.01f);
    EXPECT_NEAR(Bounce(FromAngle(135), Wall::TopOrBottom, 30).Angle(), -135, 0.01f);
    EXPECT_NEAR(Bounce(FromAngle(-45), Wall::Side, 30).Angle(), -135, 0.01f);
}

TEST(TestFlight, FliesWhatIsOnTrialCannotBeLostAndEndsInTheHangar) {
    for (DRONE_NAME drone : {DRONE_NAME::Empty, DRONE_NAME::Hornet}) {
        World world;
        UIPlayerInfor& player = *UIPlayerInfor::Instance();
        player.SetTestShip(Corsair);
        player.SetTestDrone(drone);
        world.LoadScene("SceneTestShip");
        world.Run(3);
        GameController& battle = *GameController::Instance();
        ShipController& ship = *battle.playerShip;
        bool hasDrone = drone != DRONE_NAME::Empty;
        // With a drone on trial, the plain Valiant flies although the Corsair was set as test
        // ship. Without one, the Corsair flies in its highest form.
        EXPECT_EQ(ship.currentShip->GetNode()->name, hasDrone ? "Valiant" : "Corsair");
        EXPECT_EQ(ship.currentEvolveLevel, hasDrone ? 0 : 3);
        EXPECT_EQ(ship.CurrentDrones()[0] ? ship.CurrentDrones()[0]->droneName : DRONE_NAME::Empty, drone);

        ship.ShipGetHit();
        ASSERT_TRUE(ship.isDead);
        EXPECT_TRUE(world.RunUntil([&] { return !ship.isDead; }, 3.2f));

        if (hasDrone) battle.LeaveBattle();
        auto clearWavesUntilHome = [] {
            // The controller goes away when the scene changes, so it is fetched and tested on each
            // poll. The trial without a drone ends by clearing its waves, the other by leaving.
            if (GameController* running = GameController::Instance()) running->ClearAllEnemyCheckWaveEnd();
            return Scene::SceneName() == "HomeScene";
        };
        ASSERT_TRUE(world.RunUntil(clearWavesUntilHome, 90));
        EXPECT_EQ(player.curTab, TAB_TYPE::TAB_UPGRADE);
    }
}

// A player whose last level is 0 is sent to the tutorial.
TEST_F(PlayerTest, TestFlightAsLastLevelSurvivesARestart) {
    keeper->PlayLevel(-100);
    Scene::AdvanceFrame();
    Scene::EndFrame();
    Restart();
    // The -100 must come back unchanged, neither reset to 0 nor counted towards the highest level.
    EXPECT_EQ(keeper->LastPlayedLevel(), -100);
    EXPECT_EQ(keeper->GetMaxLevel(), 1);
}

TEST(TestPanel, AppearsOnlyForDevelopersAndChangesShipAndDrone) {
    for (bool isDeveloper : {false, true}) {
        World world({}, {.level = 2});
        Static::flags.inTesting = isDeveloper;
        world.LoadScene("SceneInGame");
        world.Run(3);
        Node* panel = Scene::Find("TestController")->Child("Panel");
        ASSERT_EQ(panel->IsActive(), isDeveloper);
        if (!isDeveloper) continue;

        ShipController& ship = *GameController::Instance()->playerShip;
        // Sets both slots first, so the step to the next drone starts from a known place: slot 0
        // must go from Hornet to Grosbeak while slot 1 holds Falcon.
        ship.ChangeDrone(0, DRONE_NAME::Hornet);
        ship.ChangeDrone(1, DRONE_NAME::Falcon);
        for (const char* control : {"Show", "Body/Ship/Prevship", "Body/Drone/Nextdrone", "Body/Drone/Pickups"}) {
            world.Tap(panel->Child(control));
            world.Run(0.3f);
        }
        world.Tap(panel->Child("Body/Evolve/Slider"));
        world.Run(0.3f);
        EXPECT_EQ(ship.currentShip->GetNode()->name, "Corsair");
        EXPECT_GT(ship.currentShip->currentShipEvolve, 0);
        EXPECT_EQ(ship.currentShip->animator->State(), "Idle") << "flies in again";
        EXPECT_EQ(panel->Child("Body/DroneEvolve/Slider")->Get<Slider>()->from, 1);
        EXPECT_EQ(ship.CurrentDrones()[0]->droneName, DRONE_NAME::Grosbeak);
    }
}

TEST_P(LongFleet, TestFlightCanBePausedAndLeftAtAnyMoment) {
    const Craft& craft = GetParam();
    // Pauses during the fly-in, in the middle of the fight, and right after the ship has been hit.
    for (auto [seconds, dies] : {std::pair{0.5f, false}, {6.f, false}, {7.f, true}}) {
        World world;
        UIPlayerInfor::Instance()->SetTestShip(craft.shipId);
        UIPlayerInfor::Instance()->SetTestDrone(craft.drone);
        world.LoadScene("SceneTestShip");
        world.Run(seconds);
        if (dies) GameController::Instance()->playerShip->ShipGetHit();
        UINaviInGame::Instance()->ShowPopupMenu();
        world.Run(0.6f);   // spent shots return to the pool in real time
        // Taken once the spent shots are back in the pool. The list must be the same 1.5 s later,
        // as a paused battle may neither fire nor lose a shot.
        std::string weapons = ActiveWeapons();
        world.Run(1.5f);
        EXPECT_EQ(ActiveWeapons(), weapons) << "paused at " << seconds;
        Scene::Find("UICanvas")->Child("Pause")->Get<PopupMenuInGame>()->Back_MainMenu();
        ASSERT_TRUE(world.RunUntil([] { return Scene::SceneName() == "HomeScene"; }, 5)) << "left at " << seconds;
        // Weapons come from a pool, so the home scene is searched too: nothing from the battle may
        // still be active there.
        world.Run(0.2f);
        EXPECT_EQ(ActiveWeapons(), "") << "left at " << seconds;
    }
}
