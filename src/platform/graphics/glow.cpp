#include "platform/graphics/glow.h"

#include "platform/graphics/painter.h"
#include "platform/graphics/pictures.h"
#include "platform/scene/time.h"

namespace engine {

void Glow::Created() {
    Visual::Created();
    drawn = FindPicture(picture, this);
}

void Glow::Animate() {
    float deltaTime = GetNode()->IsRealTime() ? Time::RealDelta() : Time::Delta();
    strength = Towards(strength, isOn ? 1.0f : 0.0f, fading > 0 ? deltaTime / fading : 1);
}

Box Glow::Bounds() const {
    if (drawn) return drawn->bounds;
    return Box{}.Grown(radius * (1 + pulse));
}

void Glow::Paint(Painter& painter) {
    if (strength <= 0) return;
    float time = GetNode()->IsRealTime() ? Time::RealNow() : Time::Now();
    float wave = pulse > 0 ? pulse * std::sin(time / pulseSeconds * 2 * pi) : 0;
    painter.ink.color.alpha *= strength * (1 + std::min(wave, 0.0f));
    if (drawn) painter.Draw(*drawn);
    else painter.DrawLight({}, radius * (0.7f + 0.3f * strength) * (1 + wave));
}

COMPONENT(Glow)

}   // namespace engine
