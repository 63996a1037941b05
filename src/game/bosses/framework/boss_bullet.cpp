/*
 * Flies boss bullets in a straight line at a changing speed and keeps the battle's list of enemy
 * bullets up to date. SpawnBossBullet takes a node from the pool and lists it, Fly sets it going,
 * and FixedUpdate moves it. A hit or leaving the screen hands it back to GameController for
 * removal.
 */
#include "game/bosses/framework/boss_bullet.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"

void BossBullet::Fly(Vec2 direction, Flight flight) {
    this->direction = direction;
    this->flight = flight;
}

void BossBullet::FixedUpdate() {
    // Leaves a bullet that was not launched with Fly to whatever else moves it. A bullet braked to
    // zero stays where it is.
    if (flight.speed <= 0) return;
    GetNode()->SetWorldPosition(GetNode()->WorldPosition() + direction * flight.speed * Time::step);
    if (flight.acceleration == 0) return;
    // Without max and min, MoveTowards would pull a bullet launched at 8 with a maxSpeed of 6 down
    // to 6, although it should accelerate.
    float limit =
        flight.acceleration > 0 ? std::max(flight.speed, flight.maxSpeed) : std::min(flight.speed, flight.minSpeed);
    flight.speed = MoveTowards(flight.speed, limit, std::abs(flight.acceleration) * Time::step);
}

void BossBullet::HitEnemy(BaseEnemy*) {
    ShowExplosion(0.5f);
    GameController::Instance()->RemoveEnemyBullet(this);
}

void BossBullet::OnBecameInvisible() {
    // A bullet that became invisible because its node was switched off is not removed from here.
    if (GetNode()->IsActiveInHierarchy()) GameController::Instance()->RemoveEnemyBullet(this);
}

Node* SpawnBossBullet(std::string_view name, Vec2 position) {
    Node* node = Pooling::Instance().SpawnObject(name, position, true, "Bullets/BossBullet/");
    if (auto* bullet = node->Get<Bullet>()) GameController::Instance()->AddEnemyBullet(bullet);
    return node;
}

COMPONENT(BossBullet)
