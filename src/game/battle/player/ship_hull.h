#pragma once

#include "platform/scene/node.h"

// Animates a ship's parts from its motion: the body banks, fins steer, flames grow with speed, blades fold back and
// guns recoil. The muzzles are not children of the body, so shots still fly straight.
class ShipHull : public Component {
public:
    void Recoil() { kick = 1; }

    void OnCreate() override;
    void OnEnable() override;
    void LateUpdate() override;

private:
    using Pair = std::array<Node*, 2>;   // left and right; null if the drawing has no such part
    Pair FindPair(const std::string& name) const;
    void Pose();

    // Names of part pairs in the drawing: "fin" means fin-left and fin-right.
    std::string steering = "fin", folding = "blade";
    float longestFlame = 1.4f;   // flame scale at full thrust

    Node *body = nullptr, *engine = nullptr, *guns = nullptr;
    Pair fins{}, blades{};
    Vec2 previousPosition;                  // world space
    float lean = 0, thrust = 0, kick = 0;   // -1 to 1, 0 to 1, 1 to 0
    PROPERTIES(Component, steering, folding, longestFlame)
};
