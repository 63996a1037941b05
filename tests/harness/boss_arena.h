#pragma once

#include <gtest/gtest.h>

#include "game/bosses/framework/hit_box.h"
#include "game/bosses/framework/mob_behavior.h"
#include "harness/arena.h"

// An arena for the attacks of one boss.
struct BossArena : Arena {
    // Spawns the boss and returns its node once it can be hurt in the phase of that index.
    Node& Reach(const std::string& name, int phase = 0) {
        boss = Spawn(name, home);
        while (world.RunUntil([&] { return CanBeHurt(); }, 15) && boss->PhaseIndex() < phase) EndPhase();
        EXPECT_TRUE(CanBeHurt() && boss->PhaseIndex() == phase) << name << " is in phase " << boss->PhaseIndex();
        return *boss->GetNode();
    }
    bool CanBeHurt() const {
        return std::ranges::any_of(boss->GetNode()->GetAllInChildren<HitBox>(Node::Filter::Active), &HitBox::CanBeHurt);
    }
    void EndPhase() { boss->GetNode()->Get<MobBehavior>()->TakeDamage(boss->health.maxHealth); }

    Vec2 home{0, 1.3f};   // where the boss starts to fight
    BaseEnemy* boss = nullptr;
};
