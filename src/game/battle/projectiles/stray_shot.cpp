#include "game/battle/projectiles/stray_shot.h"

#include "game/battle/pooled.h"
#include "game/data/static.h"

COMPONENT(StrayShot)

namespace {

constexpr int stepsBetweenLooks = 10;   // as long as 12 frames, so that shots moved by either go evenly
constexpr float outside = 2.5f;         // units beyond the screen's edge
constexpr float lost = 20;              // from there nothing comes back, however it flies

float DistanceOutside(Vec2 position) {
    return std::max(std::abs(position.x) - Static::MaxX(), std::abs(position.y) - Static::MaxY());
}

// Neither turning nor slowing down.
bool IsStraight(Vec2 before, Vec2 now) {
    return Dot(before, now) > 0.999f * before.Length() * now.Length() && now.Length() >= 0.98f * before.Length();
}

}   // namespace

void StrayShot::PhysicsStep() {
    if (++steps % stepsBetweenLooks != 0) return;
    Vec2 position = GetNode()->Position(), before = std::exchange(last, position);
    Vec2 earlierWay = std::exchange(way, position - before);
    float distance = DistanceOutside(position);
    if (distance < outside || distance <= DistanceOutside(before)) return;
    // Rockets that fly off the screen to rain down on it are led by a routine or a tween.
    bool isSteered = GetNode()->IsLed() || !IsStraight(earlierWay, way);
    if (!isSteered || distance > lost) GetNode()->Get<Pooled>()->GoHome();
}
