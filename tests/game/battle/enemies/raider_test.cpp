/*
 * Follows four kinds of raiders through the attack that StartSelfBehavior sets off: its shots or
 * passes, its length, its sounds and its end. The enemies stand alone in a Battlefield, and the
 * tests read isFree to tell whether an attack is under way.
 */
#include "game/battle/projectiles/bullet.h"
#include "harness/battlefield.h"
#include "platform/audio/audio_source.h"

namespace {

struct RaiderTest : testing::Test, Battlefield {};

}   // namespace

TEST_F(RaiderTest, ShooterRepeatsTwoFans) {
    BaseEnemy* shooter = Add("Shooter", {0.5f, 3}, {.baseHP = 10, .enemyType = EnemyType::Elite});
    shooter->bulletSpeed = 1;
    world.Run(0.1f);
    shooter->StartSelfBehavior();
    world.Run(0.5f);
    EXPECT_FALSE(shooter->isFree());
    world.Run(1);
    std::vector<Bullet*> shots = GameController::Instance()->EnemyBullets();
    ASSERT_EQ(shots.size(), 6u);
    for (size_t index = 0; index < shots.size(); ++index) {
        // Each fan fires its sides first and its middle last, so the shot at index 4 is the second
        // of the second fan and goes to -105.
        const float angles[] = {-75, -105, -90};
        EXPECT_NEAR(shots[index]->direction.Angle(), angles[index % 3], 0.1f);
    }
    EXPECT_TRUE(world.RunUntil([&] { return shooter->isFree(); }, 1));
    // The next attack comes without another call.
    EXPECT_TRUE(world.RunUntil([&] { return !shooter->isFree(); }, 7));
}

TEST_F(RaiderTest, DiverDivesThreeTimesAndReturns) {
    const Vec2 slot{-1, 3};
    BaseEnemy* diver = Add("Diver", slot, {.baseHP = 10, .enemyType = EnemyType::Elite});
    Ref<Node> node = diver->GetNode();
    world.Run(0.1f);
    diver->StartSelfBehavior();
    int passes = 0;
    float last = slot.y;
    EXPECT_TRUE(world.RunUntil(
        [&] {
            float y = node->WorldPosition().y;
            // A jump up of more than 5 between two looks means that the diver left at the bottom
            // and came back in at the top.
            if (y > last + 5) ++passes;
            last = y;
            return diver->isFree();
        },
        10));
    EXPECT_EQ(passes, 3);
    EXPECT_EQ(node->Parent(), formation);
    EXPECT_LT(Distance(node->LocalPosition(), slot), 1e-3f);

    EXPECT_TRUE(world.RunUntil([&] { return !diver->isFree(); }, 8));
    world.Run(0.1f);
    // Takes the formation away in the middle of the next attack, so the diver has to leave the
    // battle instead of returning.
    formation->SetActive(false);
    world.Run(3);
    EXPECT_FALSE(node) << "it has no formation to return to";
    EXPECT_TRUE(GameController::Instance()->Enemies().empty());
}

TEST_F(RaiderTest, KilledDiverFallsSilent) {
    auto loops = [] {
        return std::ranges::count_if(Scene::FindAll<AudioSource>(),
                                     [](const AudioSource* source) { return source->loop && source->IsPlaying(); });
    };
    for (float secondsIntoAttack : {0.25f, 0.6f}) {   // in its charge, and in its plunge
        BaseEnemy* diver = Add("Diver", {0, 3}, {.baseHP = 10, .enemyType = EnemyType::Elite});
        world.Run(0.1f);
        diver->StartSelfBehavior();
        world.Run(secondsIntoAttack);
        // Exactly one looping sound belongs to the attack, and the death of the diver must stop
        // it.
        EXPECT_EQ(loops(), 1);
        diver->TakeDamage(10);
        world.Run(0.1f);
        EXPECT_EQ(loops(), 0) << secondsIntoAttack;
    }
}

TEST_F(RaiderTest, HoarderEscapesUnlessKilled) {
    Instantiate("UI/Battle/Display");
    // A reference, so the checks below read the current value.
    bool& vanished = GameController::Instance()->hoarderVanished;
    // The kill comes first because an escape sets the flag and nothing here clears it.
    for (bool isKilled : {true, false}) {
        BaseEnemy* hoarder = Add("Hoarder", {0, 3}, {.baseHP = 10});
        Ref<Node> node = hoarder->GetNode();
        world.Run(0.1f);
        hoarder->StartSelfBehavior();
        // The hoarder is still there after 12.8 seconds and gone by 13.2. The node vanishes either
        // way, so only the flag tells an escape from a kill.
        world.Run(12.8f);
        EXPECT_TRUE(node);
        EXPECT_FALSE(vanished);
        if (isKilled) hoarder->TakeDamage(10);
        world.Run(0.4f);
        EXPECT_FALSE(node);
        EXPECT_EQ(vanished, !isKilled);
    }
}
