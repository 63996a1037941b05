/*
 * Each time the node is enabled, a coroutine spawns pooled explosions around it until `duration`
 * has passed.
 */
#include "game/battle/effects/barrage.h"

#include "game/battle/effects/play_effect.h"
#include "platform/base/random.h"

namespace {

constexpr float explosionLifetime = 1;   // s

}   // namespace

Coroutine Barrage::Explode() {
    Random& random = Random::cosmetic;
    for (float time = 0; time < duration;) {
        Vec2 position;
        position.x = random.Float(-area.x / 2, area.x / 2);
        position.y = random.Float(-area.y / 2, area.y / 2);
        PlayEffect(effectName, GetNode()->ToWorld(position), explosionLifetime);
        // With the defaults the first gap is 0.35 s, the second about 0.30 s, and halfway through
        // it is 0.21 s.
        float interval = Lerp(firstInterval, lastInterval, time / duration);
        time += interval;
        co_await Seconds{interval};
    }
}

COMPONENT(Barrage)
