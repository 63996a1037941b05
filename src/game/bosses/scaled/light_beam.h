#pragma once

#include "platform/graphics/beam.h"

// A lightning strike between two moving points: a growing warning line, a bolt that hurts the ship and any enemy but the
// one it belongs to, and a fade.
class LightBeam : public Component {
public:
    void Strike(Node* source, Node* destination, bool hasWarning);
    void Cancel();
    // From Strike until it has faded.
    bool IsRunning() const { return strike.IsRunning(); }

    void OnDisable() override { Cancel(); }

private:
    Coroutine Run(Ref<Node> source, Ref<Node> destination, bool hasWarning);
    void Join(const Node& source, const Node& destination);
    void HitBetween(Vec2 from, Vec2 to) const;
    void Hide();

    Beam *warning = nullptr, *beam = nullptr, *lightning = nullptr;
    float damage = 0;       // to an enemy, per physics step
    float beamLength = 7;   // of the hit box, whatever the distance between the points; units
    float warningWidth = 0.5f, lightningWidth = 0.9f, beamWidth = 0.3f;   // units
    float warningTime = 1, strikeTime = 0.4f;                             // s
    float beamFadeTime = 0.3f, lightFadeTime = 0.2f;                      // s
    CoroutineHandle strike;
    PROPERTIES(Component, warning, beam, lightning, damage, beamLength, warningWidth, lightningWidth, beamWidth,
               warningTime, strikeTime, beamFadeTime, lightFadeTime)
};
