#pragma once

#include "game/data/levels/names.h"
#include "platform/scene/node.h"

class BaseEnemy;

enum class ActionType { Dive, Shoot, Stalk, Retreat, ShootFree, AimShoot };

// A command from a wave to an enemy:
//
//     enemy->behaviors.at(BehaviorType::Shoot)->Action({.action = ActionType::AimShoot});
//     enemy->behaviors.at(BehaviorType::Dive)->Action({.dive = BehaviorType::StickDive, .delay = 0.3f, .path = path});
struct EnemyCommand {
    ActionType action = ActionType::Dive;
    BehaviorType dive = BehaviorType::Dive;   // dive pattern

    // For train and stick dives.
    float delay = 0;          // s
    std::vector<Vec2> path;   // world space
    bool shootWhileDiving = false;
};

// Something a wave can command an enemy to do. Added in the enemy's first wave and kept across reuse.
class EnemyBehavior : public Component {
public:
    virtual bool isFree() const { return true; }
    virtual void Action(const EnemyCommand&) {}
    virtual void SpecialAction() {}

    void OnCreate() override;

protected:
    BaseEnemy* baseEnemy = nullptr;
    PROPERTIES(Component)
};
