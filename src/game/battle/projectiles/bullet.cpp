/*
 * Moves straight shots one displacement per physics step and ends them on a hit or when they leave
 * the screen. Setup must come before flight, and Floating after Setup. Subclasses mainly differ in
 * how they are removed, but every one of them that is disabled goes through OnDisable, which takes
 * it off the battle's list.
 */
#include "game/battle/projectiles/bullet.h"

#include "game/battle/effects/play_effect.h"
#include "game/battle/modes/game_controller.h"
#include "platform/collision/contacts.h"

void Bullet::Setup(Vec2 direction, float speed, float damage) {
    // A reused shot may still be drifting from its last flight, so call Floating after Setup, not
    // before.
    isFloating = false;
    this->damage = damage;
    // Speed is folded in here: at 10 units/s and a step of 0.02 s, the shot moves 0.2 units each
    // step.
    this->direction = direction * speed * Time::step;
}

void Bullet::Floating(bool isFloating, float floatSpeed) {
    this->isFloating = isFloating;
    this->floatSpeed = floatSpeed;
}

void Bullet::FixedUpdate() {
    // Works on a copy, so the drift does not build up in `direction` from step to step.
    Vec2 delta = direction;
    if (isFloating) delta.y -= floatSpeed * Time::step;
    GetNode()->SetWorldPosition(GetNode()->WorldPosition() + delta);
}

void Bullet::HitEnemy(BaseEnemy*) {
    ShowExplosion(0.5f);
    GameController::Instance()->RemoveBullet(this);
}

void Bullet::ShowExplosion(float seconds) { PlayEffect(bullletExplodeName, GetNode()->WorldPosition(), seconds); }

void Bullet::OnBecameInvisible() { isFloating = false; }

// However it was removed, it no longer counts as in flight.
void Bullet::OnDisable() {
    // The controller may already be gone when the scene is torn down.
    if (GameController* battle = GameController::Instance()) battle->UnlistEnemyBullet(this);
}

void EnemyBullet::OnContactBegin(const Contact& contact) {
    if (!contact.OtherHasTag("Bullet")) return;
    if (auto* other = contact.other->Get<Bullet>()) other->HitEnemy(nullptr);
    // Names the base version, so the contact ends this shot the plain way even if a subclass
    // overrides HitEnemy.
    Bullet::HitEnemy(nullptr);
}

void EnemyBullet::OnBecameInvisible() {
    Bullet::OnBecameInvisible();
    // Deactivating a shot can hide it as well; the check keeps one that is already removed from
    // being removed again.
    if (GetNode()->IsActiveInHierarchy()) GameController::Instance()->RemoveBullet(this);
}

void CreepBullet::Setup(Vec2 direction, float speed, float damage) {
    Bullet::Setup(direction, speed, damage);
    // The width is kept. Up to speed 3.5 the length scale is 1, at 5 it is about 1.43, just under
    // 7 it nears 2, and from 7 on it is 3.
    if (trail) trail->SetLocalScale({trail->LocalScale().x, speed >= 7 ? 3 : std::max(speed * 2 / 7, 1.0f)});
}

void CreepBullet::HitEnemy(BaseEnemy*) {
    ShowExplosion(1);
    GameController::Instance()->RemoveEnemyBullet(this);
}

void CreepBullet::OnBecameInvisible() {
    Bullet::OnBecameInvisible();
    if (GetNode()->IsActiveInHierarchy()) GameController::Instance()->RemoveEnemyBullet(this);
}

void ZoneExplode::OnBecameInvisible() {
    Bullet::OnBecameInvisible();
    GetNode()->SetActive(false);   // the pool reclaims it
}

// Flies like a plain shot.
class DrunkingMissile : public Bullet {
    PROPERTIES(Bullet)
};

// Spins the art of a shot without turning the shot itself.
class ShurikenBullet : public Component {
    void FixedUpdate() override { shuriken->SetLocalRotation(shuriken->LocalRotation() + rotateSpeed * Time::step); }

    Node* shuriken = nullptr;
    float rotateSpeed = 0;   // degrees/s
    PROPERTIES(Component, shuriken, rotateSpeed)
};

COMPONENT(Bullet)
COMPONENT(EnemyBullet)
COMPONENT(CreepBullet)
COMPONENT(UmpireBullet)      // dormant
COMPONENT(ZoneExplode)       // dormant
COMPONENT(DrunkingMissile)   // dormant
COMPONENT(ShurikenBullet)    // dormant
