#include "game/battle/enemies/elites/elite_bullets.h"

#include "game/battle/pooling.h"
#include "game/data/static.h"

constexpr float edgeMargin = 0.15f;   // units

void GrenadierBullet::SetMoveBullet(Vec2 target) {
    const float x = GetNode()->WorldPosition().x;
    const float riseTime = acceleration < 0 ? movingSpeed / -acceleration : 0;
    velocity = {riseTime > 0 ? std::copysign(target.x - x, -x) / riseTime : 0, movingSpeed};
    canMove = true;
}

void GrenadierBullet::FixedUpdate() {
    const Vec2 position = GetNode()->WorldPosition();
    if (position.x < 0 || position.x > Static::MaxX() - edgeMargin || position.y < 0)
        return Pooling::Instance().ReturnBullet(this);
    if (!canMove) return;
    velocity.y += acceleration * Time::step;
    GetNode()->SetWorldPosition(position + velocity * Time::step);
}

void EliteSparkBullet::SetMoveBullet(Vec2 heading, Node* target, float speed) {
    Setup(heading, speed, damage);
    targetPos = target;
    isBoom = false;
}

void EliteSparkBullet::FixedUpdate() {
    if (targetPos && std::abs(GetNode()->WorldPosition().y - targetPos->WorldPosition().y) <= yRadius) isBoom = true;
    Bullet::FixedUpdate();
    const Vec2 position = GetNode()->WorldPosition();
    const bool isBeside = position.x < 0 || position.x > Static::MaxX() + edgeMargin;
    if (!isBoom && (position.y < 0 || (isBeside && position.y <= Static::MaxY() + edgeMargin)))
        Pooling::Instance().ReturnBullet(this);
}

COMPONENT(GrenadierBulletSeeking)
COMPONENT(GrenadierBullet)
COMPONENT(EliteSparkBullet)
