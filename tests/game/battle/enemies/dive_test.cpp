/*
 * Sends one enemy through an attack for each kind of dive and checks that it comes back to its
 * slot and that DIVE_END is heard once per dive. The test parameter goes into the command as the
 * kind of dive, while the Dive behaviour that receives it is the same in all cases. DiveCounter
 * listens in the same world and is never reset, so its count runs over all dives of a test.
 */
#include "game/battle/enemies/dive.h"

#include <gtest/gtest.h>

#include "game/core/event_dispatcher.h"
#include "harness/battlefield.h"

namespace {

class DiveCounter : public Component {
public:
    int ended = 0;
    void OnCreate() override { RegisterListener(*this, EventID::DIVE_END, &DiveCounter::Count); }
    void Count() { ++ended; }
    PROPERTIES(Component)
};

struct DiveTest : testing::TestWithParam<BehaviorType>, Battlefield {
    DiveTest() {
        enemy = Add("Worker1", slot, {.baseHP = 30, .behaviors = {BehaviorType::Dive, BehaviorType::Shoot}});
        dive = static_cast<Dive*>(enemy->behaviors.at(BehaviorType::Dive));
        dive->SetDiveStat(3.5f, 30, 4);
        node = enemy->GetNode();
    }
    EnemyCommand Command() const {
        return {
            .dive = GetParam(), .delay = 0.5f, .path = {{2, 0}, {0, -4}, {-2, 0}, {0, 3}}, .shootWhileDiving = true};
    }
    bool IsInSlot() const {
        return node->Parent() == formation && Distance(node->LocalPosition(), slot) < 1e-4f &&
               node->LocalRotation() == 0;
    }

    // Initialised after the Battlefield base and before the constructor body, which already uses
    // the slot.
    const Vec2 slot{-1, 3};
    DiveCounter* counter = Node::Create("Counter")->Add<DiveCounter>();
    BaseEnemy* enemy = nullptr;
    Dive* dive = nullptr;
    Node* node = nullptr;
};

}   // namespace

TEST_P(DiveTest, ReturnsToSlot) {
    // The second round shows that a finished dive leaves the enemy ready for another; the counter
    // must then read 2.
    for (int round = 1; round <= 2; ++round) {
        dive->Action(Command());
        EXPECT_FALSE(enemy->isFree());
        float lowest = slot.y;
        // Gives up after 1800 frames, or 30 seconds. Going frame by frame catches the lowest point
        // of the path.
        for (int framesLeft = 30 * 60; framesLeft > 0 && !dive->isFree(); --framesLeft) {
            world.Run(1 / 60.0f);
            lowest = std::min(lowest, node->WorldPosition().y);
        }
        // Three more seconds would reveal a late second end event or a drift out of the slot.
        world.Run(3);
        EXPECT_TRUE(IsInSlot()) << node->LocalPosition().x << ", " << node->LocalPosition().y;
        EXPECT_EQ(counter->ended, round);
        EXPECT_LT(lowest, 0) << "the dive never got near the ship";
        EXPECT_TRUE(enemy->isFree());
    }
}

TEST_P(DiveTest, EndsOnceIfEnemyDies) {
    dive->Action(Command());
    // This is past the command's delay of 0.5 seconds, and the 100 damage exceeds the enemy's 30
    // health.
    world.Run(0.8f);
    enemy->TakeDamage(100);
    world.Run(20);
    EXPECT_EQ(counter->ended, 1);
}

INSTANTIATE_TEST_SUITE_P(, DiveTest,
                         testing::Values(BehaviorType::Dive, BehaviorType::SDive, BehaviorType::ODive,
                                         BehaviorType::MassDive, BehaviorType::TrainDive, BehaviorType::StickDive,
                                         BehaviorType::DragonFlyDive));
