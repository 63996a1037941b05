#pragma once

#include "platform/graphics/beam.h"
#include "platform/scene/tween.h"

// The line that a rail shot leaves behind: it grows as the shot flies, then fades.
class RailTrail : public Beam {
public:
    RailTrail() { inWorld = true; }   // stays where it was drawn when the gun moves

    Coroutine Draw(Vec2 from, Vec2 to, float time);

    // Speed of a rail shot.
    static constexpr float speed = 70;   // units/s

private:
    Ease ease = Ease::OutQuad;   // of its growth
    float fadeTime = 0.4f;       // s
    PROPERTIES(Beam, ease, fadeTime)
};
