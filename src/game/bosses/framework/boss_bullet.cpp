#include "game/bosses/framework/boss_bullet.h"

#include "game/battle/modes/game_controller.h"

void BossBullet::Fly(Vec2 direction, Flight flight) {
    this->direction = direction;
    this->flight = flight;
}

void BossBullet::PhysicsStep() {
    if (flight.speed <= 0) return;
    GetNode()->SetPosition(GetNode()->Position() + direction * flight.speed * Time::step);
    if (flight.acceleration == 0) return;
    float limit =
        flight.acceleration > 0 ? std::max(flight.speed, flight.maxSpeed) : std::min(flight.speed, flight.minSpeed);
    flight.speed = Towards(flight.speed, limit, std::abs(flight.acceleration) * Time::step);
}

void BossBullet::HitEnemy(BaseEnemy*) {
    ShowExplosion(0.5f);
    GameController::Instance()->RemoveEnemyBullet(this);
}

void BossBullet::BecameInvisible() {
    if (GetNode()->IsLive()) GameController::Instance()->RemoveEnemyBullet(this);
}

COMPONENT(BossBullet)
