#include "game/battle/enemies/elites/raider.h"
#include "game/battle/projectiles/aiming.h"
#include "platform/base/random.h"

namespace {

constexpr float chargeTime = 0.5f;   // s
constexpr int volleys = 2;
constexpr float volleyDelay = 0.25f;       // s
constexpr float spread[] = {15, -15, 0};   // degrees

}   // namespace

// Turns to the ship and fires two fans of three.
class Shooter : public Raider {
public:
    void StartSelfBehavior() override { StartCoroutine(ShooterMultiShot()); }

private:
    Coroutine ShooterMultiShot();
    Coroutine MultiShot();
    PROPERTIES(Raider)
};

Coroutine Shooter::ShooterMultiShot() {
    for (;;) {
        co_await Until{[this] { return !shooting; }};
        co_await MultiShot();
        co_await Seconds{5 + Random::gameplay.Int(-20, 20) * 0.1f};
    }
}

Coroutine Shooter::MultiShot() {
    shooting = true;
    co_await Aim(chargeTime);
    Vec2 ahead = -shootPoint->Up();
    for (int volley = 0; volley < volleys; ++volley) {
        for (float angle : spread)
            FireBullet(bulletName, shootPoint->WorldPosition(), ahead.Rotated(angle), bulletSpeed);
        co_await Seconds{volleyDelay};
    }
    co_await TurnBack();
    shooting = false;
}

COMPONENT(Shooter)
