#include "game/battle/projectiles/stray_shot.h"

#include "game/data/static.h"
#include "platform/scene/pooled.h"

COMPONENT(StrayShot)

namespace {

constexpr int stepsBetweenChecks = 10;   // equals 12 frames, so shots moved per step or per frame both sample evenly
constexpr float margin = 2.5f;           // units beyond the screen's edge
constexpr float maxDistance = 20;        // units; beyond this even steered shots are removed

float DistanceOutside(Vec2 position) {
    return std::max(std::abs(position.x) - Static::MaxX(), std::abs(position.y) - Static::MaxY());
}

// Neither turning nor slowing down.
bool IsStraight(Vec2 before, Vec2 now) {
    return Dot(before, now) > 0.999f * before.Length() * now.Length() && now.Length() >= 0.98f * before.Length();
}

}   // namespace

void StrayShot::FixedUpdate() {
    if (++steps % stepsBetweenChecks != 0) return;
    Vec2 position = GetNode()->WorldPosition(), before = std::exchange(lastPosition, position);
    Vec2 previousDelta = std::exchange(lastDelta, position - before);
    float distance = DistanceOutside(position);
    if (distance < margin || distance <= DistanceOutside(before)) return;
    // Rockets that leave the screen to rain back down are driven by a coroutine or a tween.
    bool isSteered = GetNode()->IsAnimated() || !IsStraight(previousDelta, lastDelta);
    if (!isSteered || distance > maxDistance) GetNode()->Get<Pooled>()->ReturnToPool();
}
