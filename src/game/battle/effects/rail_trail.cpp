#include "game/battle/effects/rail_trail.h"

constexpr float fadeRate = 2.5f;   // alpha per second

Coroutine RailTrail::Draw(Vec2 from, Vec2 to, float time) {
    SetEnabled(true);
    alpha = 1;
    for (float elapsed = 0; elapsed <= time; elapsed += Time::Delta()) {
        SetEnds(from, Lerp(from, to, ApplyEase(Ease::OutQuad, elapsed / time)));
        co_await NextFrame{};
    }
    SetEnds(from, to);
    while (alpha > 0) {
        alpha -= fadeRate * Time::Delta();
        co_await NextFrame{};
    }
    SetEnabled(false);
}

COMPONENT(RailTrail)
