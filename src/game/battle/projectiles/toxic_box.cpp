#include "game/battle/projectiles/toxic_box.h"

#include "game/battle/projectiles/toxic_zone.h"
#include "platform/base/random.h"

constexpr float driftSpeed = 2;   // units/s

void ToxicBox::OnEnable() { rotationSpeed = static_cast<float>(Random::cosmetic.Int(4, 9)); }

void ToxicBox::Update() { GetNode()->SetLocalRotation(GetNode()->LocalRotation() + rotationSpeed * Time::Delta()); }

void ToxicBoxGravoxEliteBullet::Shoot(std::vector<Vec2> curve, ToxicZone* zone) {
    isDone = false;
    StartCoroutine(LobIntoZone(GetNode(), std::move(curve), zone, driftSpeed, 0, [this] { isDone = true; }));
}

COMPONENT(ToxicBoxGravoxEliteBullet)
