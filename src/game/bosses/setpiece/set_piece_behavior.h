#pragma once

#include "game/battle/projectiles/laser_beam.h"
#include "game/bosses/framework/mob_behavior.h"
#include "game/core/in_game_sound.h"

// Positions on both sides of the screen that a small boss flies between.
struct Waypoints {
    std::vector<Vec2> randomPointsLeft, randomPointsRight;
    float defaultScreenRatio = 9 / 16.0f;   // the screen's width over its height for which they were placed

    size_t Count() const { return randomPointsLeft.size(); }
    // They keep their position relative to the screen's edges.
    Vec2 Left(size_t index) const { return Fit(randomPointsLeft[index]); }
    Vec2 Right(size_t index) const { return Fit(randomPointsRight[index]); }
    void Validate(Reader& reader) const;

    RECORD(randomPointsLeft, randomPointsRight, defaultScreenRatio)

private:
    Vec2 Fit(Vec2 point) const;
};

// Base of the set-piece bosses: three phases, with timing that is the same at every difficulty and in hard mode.
class SetPieceBehavior : public MobBehavior {
public:
    void SpawnBoss() override;

    PROPERTIES(MobBehavior)
};
