#include "game/battle/projectiles/bullet.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "platform/collision/contacts.h"

void Bullet::Setup(Vec2 direction, float speed, float damage) {
    isFloating = false;
    this->damage = damage;
    this->direction = direction * speed * Time::step;
}

void Bullet::Floating(bool isFloating, float floatSpeed) {
    this->isFloating = isFloating;
    this->floatSpeed = floatSpeed;
}

void Bullet::PhysicsStep() {
    Vec2 delta = direction;
    if (isFloating) delta.y -= floatSpeed * Time::step;
    GetNode()->SetPosition(GetNode()->Position() + delta);
}

void Bullet::HitEnemy(BaseEnemy*) {
    ShowExplosion(0.5f);
    GameController::Instance()->RemoveBullet(this);
}

void Bullet::ShowExplosion(float seconds) {
    Pooling& pool = Pooling::Instance();
    pool.ReturnBulletExplode(pool.SpawnBulletExplode(bullletExplodeName, GetNode()->Position()), seconds);
}

void Bullet::BecameInvisible() { isFloating = false; }

// However it was removed, it no longer counts as in flight.
void Bullet::Disabled() {
    if (GameController* battle = GameController::Instance()) std::erase(battle->enemyBullets, this);
}

void EnemyBullet::ContactBegan(const Contact& contact) {
    if (!contact.With("Bullet")) return;
    if (auto* other = contact.other->Get<Bullet>()) other->HitEnemy(nullptr);
    Bullet::HitEnemy(nullptr);
}

void EnemyBullet::BecameInvisible() {
    Bullet::BecameInvisible();
    if (GetNode()->IsLive()) GameController::Instance()->RemoveBullet(this);
}

void CreepBullet::Setup(Vec2 direction, float speed, float damage) {
    Bullet::Setup(direction, speed, damage);
    if (trail) trail->SetScale({trail->Scale().x, std::clamp(speed * 2 / 7, 1.0f, 3.0f)});
}

void CreepBullet::HitEnemy(BaseEnemy*) {
    ShowExplosion(1);
    GameController::Instance()->RemoveEnemyBullet(this);
}

void CreepBullet::BecameInvisible() {
    Bullet::BecameInvisible();
    if (GetNode()->IsLive()) GameController::Instance()->RemoveEnemyBullet(this);
}

void ZoneExplode::BecameInvisible() {
    Bullet::BecameInvisible();
    GetNode()->SetActive(false);   // the pool reclaims it
}

COMPONENT(Bullet)
COMPONENT(EnemyBullet)
COMPONENT(CreepBullet)
COMPONENT(UmpireBullet)
COMPONENT(ZoneExplode)
