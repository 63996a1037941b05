/*
 * Applies hits to whatever a collision query or contact finds. The single-node functions check the
 * tag and then the component, so the area functions can pass them every overlapped node and let
 * the wrong kinds drop out.
 */
#include "game/battle/projectiles/area_damage.h"

#include "game/battle/effects/play_effect.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/projectiles/bullet.h"

constexpr float hitEffectTime = 1.5f;   // s

static LayerMask EnemyShots() { return {"EnemyBullet", "EnemyCollisionBullet"}; }

bool DamageEnemy(Node& node, float damage, std::string_view effect) {
    auto* enemy = node.tag == "Enemy" ? node.Get<BaseEnemy>() : nullptr;
    if (!enemy) return false;
    // The position is read before TakeDamage, so the effect appears where the enemy was hit,
    // whatever the damage does to it.
    if (!effect.empty()) PlayEffect(effect, node.WorldPosition(), hitEffectTime);
    enemy->TakeDamage(damage);
    return true;
}

bool DestroyShot(Node& node) {
    auto* shot = node.tag == "Bullet" ? node.Get<Bullet>() : nullptr;
    // The shot ends in its own way. True means that a shot was found, not that it is gone:
    // UmpireBullet and ZoneExplode ignore hits.
    if (shot) shot->HitEnemy(nullptr);
    return shot != nullptr;
}

bool HitShip(Node& node) {
    auto* ship = node.tag == "Ship" ? node.GetInParents<ShipController>() : nullptr;
    if (ship) ship->ShipGetHit();
    return ship != nullptr;
}

void DamageEnemies(const Blast& blast) {
    // A zero `boxSize`, the default, selects the circle.
    const Hits hits = blast.boxSize == Vec2{} ? Contacts::OverlapCircle(blast.center, blast.radius, "Enemy")
                                              : Contacts::OverlapBox(blast.center, blast.boxSize, 0, "Enemy");
    for (const Hit& hit : hits) {
        if (hit.node != blast.except) DamageEnemy(*hit.node, blast.damage, blast.effect);
    }
}

void DestroyEnemyShots(Vec2 center, float radius) {
    for (const Hit& hit : Contacts::OverlapCircle(center, radius, EnemyShots())) DestroyShot(*hit.node);
}

void DestroyEnemyShots(const Rect& box) {
    for (const Hit& hit : Contacts::OverlapBox(box.Center(), box.Size(), 0, EnemyShots())) DestroyShot(*hit.node);
}
