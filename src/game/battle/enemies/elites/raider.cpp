#include "game/battle/enemies/elites/raider.h"

#include "game/core/in_game_sound.h"
#include "platform/base/random.h"

void Raider::TakeDamage(float damage) {
    Creep::TakeDamage(damage);
    InGameSound::Instance()->EliteGetHit();
}

void Raider::ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                               float) {
    Creep::ReassignMobBevior(mobDifficult, difficultScaling, 1);
}

void Raider::Die(bool killed) {
    Creep::Die(killed);
    shooting = false;
}

Coroutine Raider::BigShots() {
    for (;;) {
        co_await Seconds{5 + Random::gameplay.Int(-30, 30) * 0.05f};
        co_await Until{[this] { return !shooting; }};
        co_await BigShot();
    }
}

Coroutine Raider::BigShot() {
    shooting = true;
    co_await HeavyShot(shootPoint, bulletSpeed * bigShotSpeed);
    shooting = false;
}
