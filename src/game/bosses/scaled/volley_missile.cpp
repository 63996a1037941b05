#include "game/bosses/scaled/volley_missile.h"

#include "game/battle/pooling.h"
#include "game/battle/projectiles/seeking.h"
#include "game/core/in_game_sound.h"

constexpr float explosionTime = 1.5f;   // s

void VolleyMissile::OnCreate() {
    Bullet::OnCreate();
    seeking = GetNode()->Get<Seeking>();
}

float VolleyMissile::CurlAngle(Vec2 position, Vec2 heading) {
    const float fromDown = std::abs(WrapAngle(heading.Angle() + 90));
    if (position.x < 0) return heading.x > 0 ? -fromDown : fromDown - 360;
    return heading.x > 0 ? 360 - fromDown : fromDown;
}

void VolleyMissile::Shoot(const Node& launcher, Node* target) {
    InGameSound::Instance()->RocketLaunch();
    GetNode()->SetWorldPosition(launcher.WorldPosition());
    curl = StartCoroutine(Launch(launcher.Up(), target));
}

Coroutine VolleyMissile::Launch(Vec2 heading, Ref<Node> target) {
    Node* node = GetNode();
    const float angle = CurlAngle(node->WorldPosition(), heading);
    float angleLeft = std::abs(angle);
    do {
        node->SetWorldRotation(heading.Angle());
        node->SetWorldPosition(node->WorldPosition() + heading * movingSpeed * Time::Delta());
        heading = heading.Rotated(std::copysign(rotateSpeed, angle) * Time::Delta());
        angleLeft -= rotateSpeed * Time::Delta();
        co_await NextFrame{};
    } while (angleLeft > 0);
    seeking->TargetSeeking(target, {.turnRate = seekingRotateSpeed, .speed = movingSpeed, .direction = node->Right()});
}

void VolleyMissile::HitEnemy(BaseEnemy*) {
    ShowExplosion(explosionTime);
    Remove();
}

// The curl may lead over the top edge and back.
void VolleyMissile::OnBecameInvisible() {
    if (GetNode()->IsActiveInHierarchy() && !curl.IsRunning()) Remove();
}

void VolleyMissile::Remove() {
    seeking->Cancel();
    Pooling::Instance().ReturnObject(GetNode());
}

COMPONENT(VolleyMissile)
