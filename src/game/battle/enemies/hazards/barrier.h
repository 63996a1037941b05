#pragma once

#include "game/battle/enemies/base_enemy.h"
#include "game/data/levels/obstacle_object.h"
#include "platform/collision/collider.h"
#include "platform/graphics/beam.h"

// A node of an obstacle. It can slide back and forth, and spin with laser arms.
class Barrier : public BaseEnemy {
public:
    // Call once it is in its group.
    void Setup(float strength, const ObstacleNode& node);
    using BaseEnemy::ShowExplosion;
    // Makes a laser disappear with this node.
    void Hold(Node* laser) { pairLasers.emplace_back(laser); }
    void Die(bool killed) override;

    void Update() override;

private:
    void AddArms();
    void Slide();

    Node* arms = nullptr;   // parent of the arm ends and their lasers
    ObstacleNode layout;
    bool isMoving = false;
    float moveRange = 0;   // units left to slide
    std::vector<Ref<Node>> pairLasers;
    PROPERTIES(BaseEnemy, arms)
};

// A laser between two barriers, or along a barrier's arm. It hurts the ship and absorbs shots.
class BarrierLaser : public BaseEnemy {
public:
    static BarrierLaser* Spawn(Node* parent);
    // Keeps it between two barriers of its group.
    void Join(Barrier* first, Barrier* second);
    // The ends are in its parent's space.
    void Stretch(Vec2 from, Vec2 to);
    void TakeDamage(float) override {}

    void LateUpdate() override;
    void OnContactBegin(const Contact& contact) override;
    // Never counts as on screen, so that nothing aims at it.
    void OnBecameVisible() override {}

private:
    Beam* lineRenderer = nullptr;
    BoxCollider* boxCollider2D = nullptr;
    Ref<Barrier> barrier1, barrier2;
    PROPERTIES(BaseEnemy, lineRenderer, boxCollider2D)
};
