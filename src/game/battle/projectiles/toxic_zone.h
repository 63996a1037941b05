#pragma once

#include "game/battle/projectiles/bullet.h"
#include "platform/collision/collider.h"

// A place that is marked by a ring first and then explodes. It hurts only while its blast lasts.
class ToxicZone : public Bullet {
public:
    void SpawnAlertZone();   // the ring alone
    // Drifts, and after some seconds explodes for some more; 0 as the last: as long as the blast looks.
    void StartFloating(Vec2 direction, float speed, bool explode, float explodeAfter, float timeDestroy);
    void ToxicExplode(float timeDestroy) { Start(ToxicZoneExplode(timeDestroy, 0)); }
    void SpawnAndExplode(Vec2 position, float duration);
    void DestroyToxicZone();

    void HitEnemy(BaseEnemy*) override {}   // it burns on
    void PhysicsStep() override;
    void BecameInvisible() override {}

private:
    Routine ToxicZoneExplode(float timeDestroy, float delay);
    void Show(bool ring, bool blast);
    void Destroy();

    Collider* circleCollider = nullptr;   // on during the blast
    Node *markingRing = nullptr, *explodeEffect = nullptr;
    Vec2 floatDirection;   // units/s
    bool floating = false;
    AUTHORED(Bullet, circleCollider, markingRing, explodeEffect)
};
