#include "game/battle/enemies/elites/gunner_elite.h"

#include "platform/base/random.h"

constexpr float bigShotSpeed = 1.5f;   // multiplies bulletSpeed

Coroutine GunnerElite::BigShot() { return HeavyShot(shootPoint, bulletSpeed * bigShotSpeed); }

Coroutine GunnerElite::BigShots() {
    for (;;) {
        co_await Until{[this] { return !shooting; }};
        co_await BigShot();
        co_await Seconds{5 + Random::gameplay.Int(-30, 30) * 0.05f};
    }
}
