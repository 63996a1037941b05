#include "game/battle/player/flare.h"

#include "game/battle/effects/play_effect.h"
#include "game/battle/projectiles/area_damage.h"
#include "platform/collision/collider.h"
#include "platform/graphics/sprite.h"

void Flare::OnCreate() {
    boxCollider = GetNode()->Get<Collider>();
    spr = GetNode()->Get<Sprite>();
}

void Flare::FlareExplode() {
    PlayEffect(flareExplodeName, GetNode()->WorldPosition());
    Pooling::Instance().ReturnFlare(this);
}

void Flare::Head(Vec2 direction) {
    this->direction = direction;
    GetNode()->SetWorldRotation(direction.Angle() - 90);
}

void Flare::Advance(Vec2 velocity) { GetNode()->SetWorldPosition(GetNode()->WorldPosition() + velocity * Time::step); }

void Flare::Strike(Node& other, std::string_view effect) const {
    if (!DestroyShot(other)) DamageEnemy(other, damage, effect);
}

COMPONENT(Flare)
