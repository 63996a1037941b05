/*
 * Shows a beam as a warning, either narrowing by itself through Warn or held at one width through
 * Show.
 */
#include "game/battle/effects/warning_line.h"

CoroutineHandle WarningLine::Warn(Vec2 from, Vec2 to, float width, float seconds) {
    Show(from, to, width);
    return StartCoroutine(Shrink(width / seconds));
}

void WarningLine::Show(Vec2 from, Vec2 to, float width) {
    inWorld = true;
    SetEnds(to, from);   // the chevrons point and scroll towards the first end
    this->width = width;
    GetNode()->SetActive(true);
}

Coroutine WarningLine::Shrink(float perSecond) {
    while (width > 0) {
        co_await NextFrame{};
        width = std::max(width - perSecond * Time::Delta(), 0.0f);
    }
    GetNode()->SetActive(false);
}

COMPONENT(WarningLine)
