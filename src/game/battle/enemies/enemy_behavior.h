#pragma once

#include "game/data/levels/names.h"
#include "platform/scene/node.h"

class BaseEnemy;

enum class ActionType { Dive, Shoot, Stalk, Retreat, ShootFree, AimShoot };

// What a wave tells an enemy to do:
//
//     enemy->behaviors.at(BehaviorType::Shoot)->Action({.action = ActionType::AimShoot});
//     enemy->behaviors.at(BehaviorType::Dive)->Action({.dive = BehaviorType::StickDive, .delay = 0.3f, .path = path});
struct Order {
    ActionType action = ActionType::Dive;
    BehaviorType dive = BehaviorType::Dive;   // which one

    // Of train and stick dives.
    float delay = 0;          // s
    std::vector<Vec2> path;   // in the world
    bool shootWhileDiving = false;
};

// One of the things that waves can order an enemy to do. The enemy gets it with its first wave and keeps it.
class EnemyBehavior : public Component {
public:
    virtual bool isFree() const { return true; }
    virtual void Action(const Order&) {}
    virtual void SpecialAction() {}

    void Created() override;

protected:
    BaseEnemy* baseEnemy = nullptr;
    AUTHORED(Component)
};
