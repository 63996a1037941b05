#include "game/battle/enemies/elites/raider.h"

#include "platform/base/random.h"

void Raider::ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                               float) {
    Creep::ReassignMobBevior(mobDifficult, difficultScaling, 1);
}

Coroutine Raider::BigShots() {
    for (;;) {
        co_await Seconds{5 + Random::gameplay.Int(-30, 30) * 0.05f};
        co_await Until{[this] { return !shooting; }};
        co_await BigShot();
    }
}

Coroutine Raider::BigShot() { return HeavyShot(shootPoint, bulletSpeed * bigShotSpeed); }
