#include "game/bosses/scaled/overlord_bullet.h"

#include "game/battle/pooling.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/core/in_game_sound.h"
#include "platform/graphics/camera.h"

namespace {

constexpr float acceleration = -3;             // units/s²
constexpr float minSpeed = 2, maxSpeed = 15;   // units/s
constexpr float edgeMargin = 0.15f;            // units
constexpr float ringTime = 0.5f;               // s

}   // namespace

void OverlordBullet::SetMoveBullet(Vec2 direction, float speed, std::shared_ptr<Volley> volley) {
    this->direction = direction;
    this->speed = speed;
    this->volley = std::move(volley);
    GetNode()->SetWorldRotation(direction.Angle() - 90);
}

void OverlordBullet::FixedUpdate() {
    const Vec2 position = GetNode()->WorldPosition();
    if (!Camera::PlayArea().Expanded(-edgeMargin).Contains(position)) return StartBoom();
    speed = std::clamp(speed + acceleration * Time::step, minSpeed, maxSpeed);
    GetNode()->SetWorldPosition(position + direction * speed * Time::step);
}

void OverlordBullet::StartBoom() {
    Pooling& pool = Pooling::Instance();
    pool.SpawnObject(ringName, GetNode()->WorldPosition(), true, "Bullets/")->Get<ToxicZone>()->ToxicExplode(ringTime);
    if (volley) {
        const int count = ++volley->bursts;
        if (count == 1 || count == volley->size / 2 || count == volley->size)
            InGameSound::Instance()->BossPartExplode();
    }
    pool.ReturnObject(GetNode());
}

COMPONENT(OverlordBullet)
