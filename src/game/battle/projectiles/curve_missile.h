#pragma once

#include "game/battle/projectiles/bullet.h"
#include "platform/collision/collider.h"

// A landing zone: a warning ring, then a blast.
class ExplodeZone : public Bullet {
public:
    void ShowWarning(Vec2 position);
    void SelfDestruct(float seconds);
    // After ShowWarning, this blast hurts.
    void Explode();
    // This one is only seen: the missile that causes it does the damage.
    void Explode(Vec2 position);

    void OnSpawn() override { circleCollider->SetEnabled(false); }

private:
    Coroutine ExplodeAndDisappear();

    Node *warningRing = nullptr, *explodeEffect = nullptr;
    Collider* circleCollider = nullptr;
    float explodeTime = 1;   // s
    bool enableCollider = false;
    PROPERTIES(Bullet, warningRing, explodeEffect, circleCollider, explodeTime)
};

// Flies along a curve to a point marked by an ExplodeZone. Its art points right.
class CurveMissile : public Bullet {
public:
    void Launch(Vec2 initialDirection, Vec2 launchPosition, Vec2 hitPosition);
    void HitEnemy(BaseEnemy* enemy) override;

    float missileSpeed = 8;   // units/s

    void FixedUpdate() override {}
    void OnDisable() override;

private:
    Coroutine ToTarget(std::vector<Vec2> path);

    BulletName explodeZoneName = "ExplodeZone";
    Ref<ExplodeZone> explodeZone;
    PROPERTIES(Bullet, missileSpeed, explodeZoneName)
};
