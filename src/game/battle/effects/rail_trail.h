#pragma once

#include "platform/graphics/beam.h"

// The line that a rail shot leaves behind: it grows as the shot flies, then fades.
class RailTrail : public Beam {
public:
    RailTrail() { inWorld = true; }   // it stands where it was drawn, whatever becomes of the gun

    Routine Draw(Vec2 from, Vec2 to, float time);

    // How fast rail shots fly.
    static constexpr float speed = 70;   // units/s

    AUTHORED(Beam)
};
