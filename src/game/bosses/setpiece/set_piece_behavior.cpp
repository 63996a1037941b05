#include "game/bosses/setpiece/set_piece_behavior.h"

#include "game/data/static.h"
#include "platform/animation/animator.h"

constexpr float designHalfHeight = 5;   // units, of the screen for which waypoints are placed

void Waypoints::Validate(Reader& reader) const {
    if (Count() < 3 || randomPointsRight.size() != Count())
        reader.Error("needs the same number of waypoints on both sides, at least three");
}

Vec2 Waypoints::Fit(Vec2 point) const {
    return point * Vec2{Static::MaxX() / (designHalfHeight * defaultScreenRatio), Static::MaxY() / designHalfHeight};
}

void SetPieceBehavior::SpawnBoss() {
    MobBehavior::SpawnBoss();
    animator->SetEnabled(true);   // an entry animation starts before the boss is visible
}
