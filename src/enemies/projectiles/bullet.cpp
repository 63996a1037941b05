/*
 * Moves bullets by a fixed displacement in each physics step and forwards hits to the HitEnemy
 * override of the concrete bullet.
 */
#include "enemies/projectiles/bullet.h"

void Bullet::Setup(Vec2 direction, float speed, float damage) {
    isFloating = false;
    this->damage = damage;
    // Stored per step, not per second: speed 10 along a unit direction with a step of 0.02 s gives
    // 0.2 units. A longer direction vector makes a faster bullet.
    this->direction = direction * speed * Time::step;
}

void Bullet::PhysicsStep() {
    Vec2 way = direction;
    if (isFloating) way.y -= floatSpeed * Time::step;
    GetNode()->SetPosition(GetNode()->Position() + way);
}

void Bullet::Floating(bool isFloating, float floatSpeed) {
    this->isFloating = isFloating;
    this->floatSpeed = floatSpeed;
}

void Bullet::HitEnemy(BaseEnemy*) {}

void Bullet::Hit(BaseEnemy* enemy, bool) { HitEnemy(enemy); }

void Bullet::BecameInvisible() { isFloating = false; }

void EnemyBullet::ContactBegan(const Contact&) {}

void EnemyBullet::BecameInvisible() {}

void CreepBullet::Setup(Vec2 direction, float speed, float damage) { Bullet::Setup(direction, speed, damage); }

void CreepBullet::HitEnemy(BaseEnemy*) {}

void CreepBullet::BecameInvisible() {}

COMPONENT(Bullet)
COMPONENT(EnemyBullet)
COMPONENT(CreepBullet)
