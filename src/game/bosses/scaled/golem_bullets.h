#pragma once

#include "game/battle/effects/warning_line.h"
#include "game/battle/player/flare.h"
#include "platform/graphics/particles.h"

// A long rock that thrusts in from below the screen. It hurts the ship and stops the player's bullets.
class GolemRockSpike : public Flare {
public:
    enum class Side { Left, Right };
    static constexpr float warningTime = 0.8f;   // s before the thrust

    // Marks its path and then thrusts, at the ship or at a random point on its own side.
    void SpawnSpike(Side side, float moveDuration, bool targetOnPlayerShip);
    // Pulls it back; it then returns to the pool.
    void SpikeOff();

    void OnContactBegin(const Contact& contact) override;

private:
    WarningLine* warning = nullptr;
    Particles* rubble = nullptr;   // where it will break in
    float spikeLength = 4.9f;      // units, of the thrust
    float reach = 3.2f;            // units from the pivot to the tip
    Vec2 startPoint;
    PROPERTIES(Flare, warning, rubble, spikeLength, reach)
};
