/*
 * Spawns effects from the pool and, except for attached ones, schedules their return in the same
 * call, so callers have nothing to clean up.
 */
#include "game/battle/effects/play_effect.h"

#include "game/battle/effects/barrage.h"
#include "game/battle/effects/burst.h"
#include "game/battle/pooling.h"
#include "platform/graphics/particles.h"

Node* PlayEffect(std::string_view name, Vec2 position, float seconds) {
    Node* effect = Pooling::Instance().SpawnBulletExplode(name, position);
    Pooling::Instance().ReturnBulletExplode(effect, seconds);
    return effect;
}

float PlayWholeEffect(std::string_view name, Vec2 position) {
    Node* effect = Pooling::Instance().SpawnBulletExplode(name, position);
    // An unknown effect lasts 0 s, so a caller that waits for it goes straight on.
    if (!effect) return 0;
    float seconds = 0;
    for (Burst* burst : effect->GetAllInChildren<Burst>()) seconds = std::max(seconds, burst->Length());
    // A particle emitted at the very end still lives its full life: a duration of 1 s and a
    // longest life of 0.5 s need 1.5 s.
    for (Particles* particles : effect->GetAllInChildren<Particles>())
        seconds = std::max(seconds, particles->duration + particles->life.y);
    for (Barrage* barrage : effect->GetAllInChildren<Barrage>()) seconds = std::max(seconds, barrage->duration);
    Pooling::Instance().ReturnBulletExplode(effect, seconds);
    return seconds;
}

Node* AttachEffect(std::string_view name, Node* parent) {
    Node* effect = Pooling::Instance().SpawnObject(name, "Effects/");
    effect->SetParent(parent, Node::Keep::Local);
    effect->SetLocalPosition({});
    return effect;
}
