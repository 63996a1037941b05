/*
 * Draws a beam in two phases, growth and fade, and disables itself after them.
 */
#include "game/battle/effects/rail_trail.h"

Coroutine RailTrail::Draw(Vec2 from, Vec2 to, float time) {
    SetEnabled(true);
    alpha = 1;
    for (float elapsed = 0; elapsed <= time; elapsed += Time::Delta()) {
        SetEnds(from, Lerp(from, to, ApplyEase(ease, elapsed / time)));
        co_await NextFrame{};
    }
    // The last frame of the loop usually falls short of `time`, so the full line is set here.
    SetEnds(from, to);
    while (alpha > 0) {
        alpha -= Time::Delta() / fadeTime;
        co_await NextFrame{};
    }
    SetEnabled(false);
}

COMPONENT(RailTrail)
