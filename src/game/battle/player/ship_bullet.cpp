#include "game/battle/player/ship_bullet.h"

constexpr Vec2 growth{0.75f, 0.3f};   // in width and length, for each multiple of the base damage

void ShipBullet::ShowStrength(float multiplier) {
    if (look) look->SetLocalScale(Vec2{1, 1} + growth * (multiplier - 1));
}

COMPONENT(ShipBullet)
