/*
 * Implements what drawable components share: their rect, their appearance and their registration
 * with the renderer, plus tweens for these values. Enabling registers a visual before its OnShow
 * hook runs, and disabling unregisters it before OnHide. The tweens read their start value only
 * when they begin.
 */
#include "platform/graphics/visual.h"

#include "platform/graphics/renderer.h"
#include "platform/scene/time.h"

namespace engine {

void Visual::OnCreate() {
    // A rect that has been set already wins over the prefab's size.
    if (size != Vec2{} && localRect.Size() == Vec2{}) SetSize(size);
}

// The first spawn saves the colour settings and later ones restore them. Layer, order and rect are
// not part of this.
void Visual::OnSpawn() {
    if (initialAppearance) static_cast<Appearance&>(*this) = *initialAppearance;
    else initialAppearance = *this;
}

void Visual::OnEnable() {
    Renderer::Register(*this);
    OnShow();
}

void Visual::OnDisable() {
    Renderer::Unregister(*this);
    OnHide();
}

void Visual::SetLocalRect(Rect value) {
    localRect = value;
    OnRectChanged();
}

void Visual::SetSize(Vec2 value) {
    Vec2 old = Size();
    // The pivot is a fraction of the old size. A rect from -1 to 3 has 0.25, so a width of 8 gives
    // -2 to 6. An empty axis has no fraction and uses the centre.
    Vec2 pivot{old.x > 0 ? -localRect.min.x / old.x : 0.5f, old.y > 0 ? -localRect.min.y / old.y : 0.5f};
    SetLocalRect({-value * pivot, value * (Vec2{1, 1} - pivot)});
}

float Visual::Phase(double cyclesPerSecond) const {
    double cycles = cyclesPerSecond * (GetNode()->IsRealTime() ? Time::RealNow() : Time::Now());
    // The whole cycles are removed in double precision, so the phase stays exact after long play:
    // 20.6 cycles give 0.6.
    return static_cast<float>(cycles - std::floor(cycles));
}

namespace {

// Tweens a field from its value when the tween starts.
template <class Value>
Tween TweenField(Visual* owner, Value Appearance::*field, Value to, TweenDuration pace, TweenOptions options) {
    if (!owner) return {};
    // Shared because both lambdas hold copies of their captures: the first stores the start value,
    // the second reads it.
    auto from = std::make_shared<Value>();
    auto begin = [=] {
        *from = owner->*field;
        if constexpr (std::is_same_v<Value, float>) return pace.ForDistance(to - *from);
        else return pace.ForDistance(1);
    };
    return Tweens::Run(
        owner, begin, [=](float t) { owner->*field = Lerp(*from, to, t); }, std::move(options));
}

}   // namespace

Tween TweenColor(Visual* visual, Color color, TweenDuration pace, TweenOptions options) {
    return TweenField(visual, &Appearance::color, color, pace, std::move(options));
}
Tween TweenAlpha(Visual* visual, float alpha, TweenDuration pace, TweenOptions options) {
    return TweenField(visual, &Appearance::alpha, alpha, pace, std::move(options));
}
Tween TweenFlash(Visual* visual, float flash, TweenDuration pace, TweenOptions options) {
    return TweenField(visual, &Appearance::flash, flash, pace, std::move(options));
}

Tween Blink(Visual* visual, float seconds) {
    if (visual) visual->flash = 1;
    return TweenFlash(visual, 0, seconds, {.ease = Ease::InQuad});
}

Tween TweenSize(Visual* visual, Vec2 size, TweenDuration pace, TweenOptions options) {
    if (!visual) return {};
    auto from = std::make_shared<Vec2>();
    auto begin = [=] {
        *from = visual->Size();
        // The pace is based on how far the size has to change, measured at the start of the tween.
        return pace.ForDistance(Distance(*from, size));
    };
    return Tweens::Run(
        visual, begin, [=](float t) { visual->SetSize(Lerp(*from, size, t)); }, std::move(options));
}

}   // namespace engine
