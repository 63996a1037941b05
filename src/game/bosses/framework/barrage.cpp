#include "game/bosses/framework/barrage.h"

#include "game/battle/pooling.h"
#include "platform/base/random.h"

namespace {

constexpr float eachTime = 1;   // s, after which an explosion is over

}   // namespace

Routine Barrage::Explode() {
    Random& chance = Random::looks;
    for (float time = 0; time < duration;) {
        Vec2 place;
        place.x = chance.Fraction(-area.x / 2, area.x / 2);
        place.y = chance.Fraction(-area.y / 2, area.y / 2);
        Pooling& pool = Pooling::Instance();
        pool.ReturnObject(pool.SpawnEnemyExplode(effectName, GetNode()->ToWorld(place)), eachTime);
        float pause = Mix(firstPause, lastPause, time / duration);
        time += pause;
        co_await Seconds{pause};
    }
}

COMPONENT(Barrage)
