/*
 * Lobs a missile at a marked spot. Launch spawns an ExplodeZone that shows a ring there, then a
 * coroutine flies the path and ends in HitEnemy, which sets off the zone. A zone can also go off
 * by itself through SelfDestruct, and only then does its collider hurt.
 */
#include "game/battle/projectiles/curve_missile.h"

#include "game/battle/pooling.h"
#include "game/battle/projectiles/trajectory.h"
#include "platform/graphics/trail.h"

void ExplodeZone::ShowWarning(Vec2 position) {
    GetNode()->SetWorldPosition(position);
    warningRing->SetActive(true);
    explodeEffect->SetActive(false);
    enableCollider = true;
}

void ExplodeZone::SelfDestruct(float seconds) {
    CallLater([this] { Explode(); }, seconds);
}

void ExplodeZone::Explode(Vec2 position) {
    GetNode()->SetWorldPosition(position);
    // Undoes the arming by ShowWarning and must come before the blast starts, which reads the
    // flag.
    enableCollider = false;
    Explode();
}

void ExplodeZone::Explode() {
    // Drops a pending SelfDestruct, so the zone cannot blast twice.
    CancelCalls();
    warningRing->SetActive(false);
    StartCoroutine(ExplodeAndDisappear());
}

Coroutine ExplodeZone::ExplodeAndDisappear() {
    explodeEffect->SetActive(true);
    circleCollider->SetEnabled(enableCollider);
    co_await Seconds{explodeTime};
    circleCollider->SetEnabled(false);
    explodeEffect->SetActive(false);
    Pooling::Instance().ReturnObject(GetNode());
}

void CurveMissile::Launch(Vec2 initialDirection, Vec2 launchPosition, Vec2 hitPosition) {
    GetNode()->SetWorldPosition(launchPosition);
    // Cleared after the jump to the launch point, or the trail would stretch from the missile's
    // previous place.
    if (auto* trail = GetNode()->GetInChildren<Trail>()) trail->Clear();
    explodeZone = dynamic_cast<ExplodeZone*>(Pooling::Instance().SpawnBullet(explodeZoneName));
    if (explodeZone) explodeZone->ShowWarning(hitPosition);
    StartCoroutine(ToTarget(LobPath(launchPosition, initialDirection, hitPosition, missileSpeed)));
}

Coroutine CurveMissile::ToTarget(std::vector<Vec2> path) {
    co_await FollowPoints(GetNode(), std::move(path), true);
    // Arriving counts as a hit, even with nothing there.
    HitEnemy(nullptr);
}

void CurveMissile::HitEnemy(BaseEnemy*) {
    // The link is cleared before the missile is returned, because deactivation runs OnDisable,
    // which would switch off the zone that has just been set off.
    if (ExplodeZone* zone = std::exchange(explodeZone, nullptr)) zone->Explode(GetNode()->WorldPosition());
    else ShowExplosion(1);
    Pooling::Instance().ReturnObject(GetNode());
}

// A missile that is removed in flight takes its ring with it.
void CurveMissile::OnDisable() {
    Bullet::OnDisable();
    // Switching the zone off is enough to return it, since bullets go back to the pool when
    // deactivated.
    if (ExplodeZone* zone = std::exchange(explodeZone, nullptr)) zone->GetNode()->SetActive(false);
}

COMPONENT(ExplodeZone)
COMPONENT(CurveMissile)
