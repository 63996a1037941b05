#include "game/bosses/framework/muzzle.h"

constexpr float recoveryTime = 0.28f;   // s

void Muzzle::OnCreate() {
    if (barrel) restPosition = barrel->LocalPosition();
}

Vec2 Muzzle::Flash() {
    const Vec2 position = GetNode()->WorldPosition();
    GetNode()->Get<Particles>()->Play();
    if (barrel) {
        recovery.Stop();
        barrel->SetLocalPosition(restPosition + recoil);
        recovery = TweenLocalPosition(barrel, restPosition, recoveryTime, {.ease = Ease::InOutSine});
    }
    return position;
}

COMPONENT(Muzzle)
