/*
 * Holds the stateless helpers that weapons call to steer shots, bounce them off the screen edges
 * and deal damage. The steering and bouncing functions work on directions alone and return unit
 * vectors. The damage functions look at a node's tag before its component, so callers can pass
 * whatever a shot touched.
 */
#include "game/battle/combat.h"

#include "game/battle/enemies/base_enemy.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/bullet.h"

constexpr float hitEffectTime = 1.5f;   // s

// Degrees counter-clockwise, from -180 to 180.
static float AngleBetween(Vec2 from, Vec2 to) { return WrapAngle(to.Angle() - from.Angle()); }

// The return to the pool is scheduled at once, so callers shouldn't keep the node beyond
// `seconds`.
Node* PlayEffect(std::string_view name, Vec2 position, float seconds) {
    Node* effect = Pooling::Instance().SpawnObject(name, position, true, "Effects/");
    Pooling::Instance().ReturnObject(effect, seconds);
    return effect;
}

// With a limit of 30 degrees, a target 90 degrees away turns the heading by 30, and one 10 degrees
// away is met exactly.
Vec2 TurnTowards(Vec2 heading, Vec2 wanted, float maxDegrees) {
    return heading.Rotated(std::clamp(AngleBetween(heading, wanted), -maxDegrees, maxDegrees)).Normalized();
}

Vec2 BounceOffSide(Vec2 direction, float minAngle) {
    Vec2 reflected{-direction.x, direction.y};
    // The turn is twice the shot's angle from the vertical, so a small turn means a steep shot.
    float turn = std::abs(AngleBetween(direction, reflected));
    if (turn < minAngle)
        reflected.y = std::copysign(direction.x * std::tan((minAngle - turn / 2) / degreesPerRadian), direction.y);
    return reflected.Normalized();
}

Vec2 BounceOffEnd(Vec2 direction, float minAngle) {
    Vec2 reflected{direction.x, -direction.y};
    // Five degrees off the vertical gives a gap of 10. With a `minAngle` of 30, x becomes y *
    // tan(25°), so the shot leaves 25 degrees off the vertical, still drifting to the same side.
    float gap = 180 - std::abs(AngleBetween(direction, reflected));
    if (gap < minAngle)
        reflected.x = std::copysign(direction.y * std::tan((minAngle - gap / 2) / degreesPerRadian), direction.x);
    return reflected.Normalized();
}

bool DamageEnemy(Node& node, float damage, std::string_view effect) {
    auto* enemy = node.tag == "Enemy" ? node.Get<BaseEnemy>() : nullptr;
    if (!enemy) return false;
    // Comes before the damage, which may remove the enemy from the battle.
    if (!effect.empty()) PlayEffect(effect, node.WorldPosition(), hitEffectTime);
    enemy->TakeDamage(damage);
    return true;
}

bool DestroyShot(Node& node) {
    auto* shot = node.tag == "Bullet" ? node.Get<Bullet>() : nullptr;
    if (shot) shot->HitEnemy(nullptr);
    return shot != nullptr;
}

void DamageEnemies(const Blast& blast) {
    for (const Hit& hit : Contacts::OverlapCircle(blast.center, blast.radius, "Enemy")) {
        if (hit.node != blast.except) DamageEnemy(*hit.node, blast.damage, blast.effect);
    }
}

void DestroyEnemyShots(Vec2 center, float radius) {
    for (const Hit& hit : Contacts::OverlapCircle(center, radius, {"EnemyBullet", "EnemyCollisionBullet"}))
        DestroyShot(*hit.node);
}
