/*
 * Plays a timed series of pooled explosions in one coroutine, with pauses that shrink as the
 * duration runs out.
 */
#include "game/bosses/framework/barrage.h"

#include "game/battle/pooling.h"
#include "platform/base/random.h"

namespace {

constexpr float explosionLifetime = 1;   // s

}   // namespace

Routine Barrage::Explode() {
    Random& random = Random::looks;
    for (float time = 0; time < duration;) {
        Vec2 position;
        position.x = random.Fraction(-area.x / 2, area.x / 2);
        position.y = random.Fraction(-area.y / 2, area.y / 2);
        Pooling& pool = Pooling::Instance();
        // The return to the pool is booked together with the spawn, so the loop needn't keep track
        // of explosions.
        pool.ReturnObject(pool.SpawnEnemyExplode(effectName, GetNode()->ToWorld(position)), explosionLifetime);
        // With the default values, the pause halfway through is 0.21 s.
        float interval = Mix(firstPause, lastPause, time / duration);
        time += interval;
        co_await Seconds{interval};
    }
}

COMPONENT(Barrage)
