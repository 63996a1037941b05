#pragma once

#include "game/battle/effects/warning_line.h"
#include "game/bosses/framework/boss_bullet.h"

// One of Fulguros's crystal shards. Once sent out, it is thrown from edge to edge of the screen; nothing destroys it.
class FulgurosShatter : public BossBullet {
public:
    // Detaches it from the boss.
    void InitShard(bool onLeft);
    // Aims at the opposite side edge or at the bottom edge, and flies there. `moveSpeed` is in units/s.
    void ChangeShardPosition(float moveSpeed);
    void CancelAllAction();
    void BackToParent();

    // During a throw, the side that it flies to.
    bool IsOnTheLeft() const { return onTheLeft; }
    bool IsChangingPosition() const { return flight.IsRunning(); }

    void HitEnemy(BaseEnemy*) override {}

    void Validate(Reader& reader) const override;
    void OnEnable() override;
    void OnBecameInvisible() override {}

private:
    Coroutine Bobing();
    Coroutine ChangePosition(Vec2 destination, float moveSpeed);

    std::vector<Vec2> leftPositions, rightPositions;   // a landing uses y on a side edge, x on the bottom edge
    float bobOffset = 0.1f, bobMaxSpeed = 0.3f;        // units, units/s
    WarningLine* warningLine = nullptr;
    Node* dangerGlow = nullptr;   // shown while it is away from the boss

    Ref<Node> parent;
    bool onTheLeft = true, inBottom = false;
    CoroutineHandle flight;
    PROPERTIES(BossBullet, leftPositions, rightPositions, bobOffset, bobMaxSpeed, warningLine, dangerGlow)
};
