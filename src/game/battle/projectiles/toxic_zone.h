#pragma once

#include "game/battle/projectiles/bullet.h"
#include "platform/collision/collider.h"

// An area that is marked with a ring and then explodes. It does damage only during the blast.
class ToxicZone : public Bullet {
public:
    void SpawnAlertZone();   // shows only the ring
    // Drifts and, with `explode`, explodes after `explodeAfter` seconds for `timeDestroy` seconds (0: the effect's
    // length).
    void StartFloating(Vec2 direction, float speed, bool explode, float explodeAfter, float timeDestroy);
    void ToxicExplode(float timeDestroy) { StartCoroutine(ToxicZoneExplode(timeDestroy, 0)); }
    void SpawnAndExplode(Vec2 position, float duration);
    void DestroyToxicZone();

    void HitEnemy(BaseEnemy*) override {}   // hits don't end it
    void FixedUpdate() override;
    void OnBecameInvisible() override {}

private:
    Coroutine ToxicZoneExplode(float timeDestroy, float delay);
    void Show(bool ring, bool blast);
    void Destroy();

    Collider* circleCollider = nullptr;   // enabled during the blast
    Node* markingRing = nullptr;
    Optional<Node*> explodeEffect;
    Vec2 floatDirection;   // units/s
    bool floating = false;
    PROPERTIES(Bullet, circleCollider, markingRing, explodeEffect)
};

// Marks the end of `path` with the zone's ring and throws `shot` along the path. When it lands, the shot returns to the
// pool, and the zone drifts down at `driftSpeed` units/s and burns for `burnTime` seconds. Run it on the shot, so that
// a throw outlives its thrower; nothing that awaits it there runs afterwards, hence `onLanding`.
Coroutine LobIntoZone(Ref<Node> shot, std::vector<Vec2> path, Ref<ToxicZone> zone, float driftSpeed, float burnTime,
                      std::function<void()> onLanding = {});
