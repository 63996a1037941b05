#pragma once

#include "game/battle/player/ship_bullet.h"
#include "platform/scene/tween.h"

// A spinning blade that is spent on the first enemy it touches. It is a slot in the Corvus's ring, active while the
// slot is filled, or a pooled shot that was thrown from there.
class CorvusShuriken : public ShipBullet {
public:
    std::function<void()> onSpent;   // in the ring

    // With a speed it is thrown; with 0 it stays where it is.
    void Setup(Vec2 direction, float speed, float damage) override;
    void HitEnemy(BaseEnemy* enemy) override;

    // Draws it in to the ring's centre, then throws it straight up. The Corvus doesn't use this.
    struct Throw {
        float warningTime = 0, delay = 0;   // s
        float speed = 0, damage = 0;
    };
    void ReadyToThrow(Throw plan) { StartCoroutine(WaitForThrow(plan)); }
    void CancelThrow(float distance);   // back to this distance from the centre

private:
    void OnEnable() override;
    void FixedUpdate() override;
    Coroutine WaitForThrow(Throw plan);
    void MoveToRadius(float radius, TweenDuration duration);

    Node* wing = nullptr;   // shown when thrown
    bool throwing = false;
    PROPERTIES(ShipBullet, wing)
};
