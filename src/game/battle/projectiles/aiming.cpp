/*
 * Supplies enemies with a direction to the ship, the turn needed to face it, and a shot that is
 * spawned, aimed and listed in one call.
 */
#include "game/battle/projectiles/aiming.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/bullet.h"

Vec2 DirectionToShip(Vec2 from) {
    const Vec2 direction = (GameController::ShipPosition() - from).Normalized();
    return direction == Vec2{} ? Vec2{0, -1} : direction;
}

float AngleToFace(const Node& node, Vec2 direction) {
    // A down vector at 170 degrees and a direction at -170 differ by -340, which wraps to a turn
    // of 20.
    return direction == Vec2{} ? 0 : WrapAngle(direction.Angle() - (-node.Up()).Angle());
}

Bullet* FireBullet(std::string_view bulletName, Vec2 from, Vec2 direction, float speed) {
    Node* node = Pooling::Instance().SpawnObject(bulletName, from, true, "Bullets/");
    auto* bullet = node ? node->Get<Bullet>() : nullptr;
    if (!bullet) return nullptr;
    node->SetWorldRotation(Facing(direction));
    // Setup is virtual, so a CreepBullet also sizes its trail here.
    bullet->Setup(direction, speed, enemyShotDamage);
    GameController::Instance()->AddEnemyBullet(bullet);
    return bullet;
}
