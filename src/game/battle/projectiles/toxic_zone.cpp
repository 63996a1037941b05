/*
 * Takes a zone through its stages: a ring as a warning, an optional drift, a blast with the
 * collider on, and the return to the pool. Show switches ring and blast together, while
 * FixedUpdate moves the zone for as long as `floating` is set, also during the blast. LobIntoZone
 * ties these stages to a thrown shot, with the ring marking the landing point during the flight.
 */
#include "game/battle/projectiles/toxic_zone.h"

#include "game/battle/effects/burst.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/trajectory.h"
#include "platform/collision/collider.h"

namespace {

constexpr float blastTime = 1.5f;   // s, when there is no Burst to take the length from

}   // namespace

void ToxicZone::SpawnAlertZone() {
    Show(true, false);
    floating = false;
}

void ToxicZone::StartFloating(Vec2 direction, float speed, bool explode, float explodeAfter, float timeDestroy) {
    Show(true, false);
    floatDirection = direction * speed;
    floating = true;
    // Without `explode` nothing here ends the drift; the owner has to call DestroyToxicZone.
    if (explode) StartCoroutine(ToxicZoneExplode(timeDestroy, explodeAfter));
}

void ToxicZone::SpawnAndExplode(Vec2 position, float duration) {
    GetNode()->SetWorldPosition(position);
    ToxicExplode(duration);
}

Coroutine ToxicZone::ToxicZoneExplode(float timeDestroy, float delay) {
    if (delay > 0) co_await Seconds{delay};
    Show(false, true);
    const Burst* burst = explodeEffect ? explodeEffect->Get<Burst>() : nullptr;
    // A nonzero `timeDestroy` wins, then the Burst's length, then `blastTime`. So 3 burns for 3 s,
    // and 0 without a Burst for 1.5 s.
    co_await Seconds{timeDestroy != 0 ? timeDestroy : burst ? burst->Length() : blastTime};
    Destroy();
}

void ToxicZone::FixedUpdate() {
    if (floating) GetNode()->SetWorldPosition(GetNode()->WorldPosition() + floatDirection * Time::step);
}

void ToxicZone::Show(bool ring, bool blast) {
    circleCollider->SetEnabled(blast);
    markingRing->SetActive(ring);
    if (explodeEffect) explodeEffect->SetActive(blast);
}

void ToxicZone::DestroyToxicZone() {
    // An inactive zone is skipped, so one that has already gone back isn't returned twice.
    if (GetNode()->IsActiveInHierarchy()) Destroy();
}

void ToxicZone::Destroy() {
    floating = false;
    Show(false, false);
    Pooling::Instance().ReturnObject(GetNode());
}

Coroutine LobIntoZone(Ref<Node> shot, std::vector<Vec2> path, Ref<ToxicZone> zone, float driftSpeed, float burnTime,
                      std::function<void()> onLanding) {
    // The zone must exist at the start; an empty path puts it under the shot.
    zone->GetNode()->SetWorldPosition(path.empty() ? shot->WorldPosition() : path.back());
    zone->SpawnAlertZone();
    co_await FollowPoints(shot, std::move(path), false);
    // The zone may have been destroyed during the flight, so it is checked again. The delay of 0
    // makes it explode on landing.
    if (zone) zone->StartFloating({0, -1}, driftSpeed, true, 0, burnTime);
    if (onLanding) onLanding();
    // This comes last, because returning the shot ends the coroutine that runs on it.
    Pooling::Instance().ReturnObject(shot);
}

COMPONENT(ToxicZone)
