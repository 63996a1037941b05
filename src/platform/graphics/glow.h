#pragma once

#include <string>

#include "platform/graphics/atlas.h"
#include "platform/graphics/visual.h"

namespace engine {

// A light that fades in and out: a charging muzzle, an engine, a pickup. Drawn as a soft disc unless `picture` is set.
class Glow : public Visual {
public:
    Glow() { glow = 1; }

    bool isOn = true;            // initial state
    float radius = 0.5f;         // of the soft disc
    float fadeSeconds = 0.12f;   // s, from off to on
    float pulse = 0;             // amplitude, as a fraction
    float pulseSeconds = 0.8f;

    void Show() { isOn = true; }
    void Hide() { isOn = false; }

    void OnCreate() override;
    void AnimationUpdate() override;
    Rect Bounds() const override;
    void Paint(Painter& painter) override;

protected:
    void OnShow() override { strength = isOn ? 1 : 0; }

private:
    float strength = 0;
    Optional<SpriteName> picture;
    const AtlasRegion* region = nullptr;

    METHODS(Show, Hide)
    PROPERTIES(Visual, isOn, radius, fadeSeconds, pulse, pulseSeconds, picture)
};

}   // namespace engine
