/*
 * Draws a light whose strength moves towards on or off with each animation update; Paint turns it
 * into opacity and, without a picture, radius.
 */
#include "platform/graphics/glow.h"

#include "platform/graphics/painter.h"
#include "platform/graphics/regions.h"
#include "platform/scene/time.h"

namespace engine {

void Glow::OnCreate() {
    Visual::OnCreate();
    region = FindRegion(picture, this);
}

void Glow::AnimationUpdate() {
    float deltaTime = GetNode()->IsRealTime() ? Time::RealDelta() : Time::Delta();
    strength = MoveTowards(strength, isOn ? 1.0f : 0.0f, fadeSeconds > 0 ? deltaTime / fadeSeconds : 1);
}

Rect Glow::Bounds() const {
    if (region) return region->bounds;
    return Rect{}.Expanded(radius * (1 + pulse));
}

void Glow::Paint(Painter& painter) {
    if (strength <= 0) return;
    // The pulse swings the disc's radius both ways but can only lower the alpha: at 0.2, the
    // trough gives 0.8 of both, the crest 1.2 of the radius and full alpha.
    float wave = pulse > 0 ? pulse * std::sin(Phase(1 / pulseSeconds) * 2 * pi) : 0;
    painter.tint.color.alpha *= strength * (1 + std::min(wave, 0.0f));
    if (region) painter.Draw(*region);
    else painter.DrawLight({}, radius * (0.7f + 0.3f * strength) * (1 + wave));
}

COMPONENT(Glow)

}   // namespace engine
