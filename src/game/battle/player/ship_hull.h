#pragma once

#include "platform/scene/node.h"

// Lets a ship's drawing answer to its flight: it leans into each turn, its fins steer, its flames grow with the speed,
// its blades fold back in a dash, and its guns recoil. The guns' points stand outside of the body, so that shots fly
// straight all the same.
class ShipHull : public Component {
public:
    void Recoil() { kick = 1; }

    void Created() override;
    void Enabled() override;
    void LateFrame() override;

private:
    using Pair = std::array<Node*, 2>;   // left and right; none where the drawing lacks them
    Pair FindPair(const std::string& name) const;
    void Pose();

    // Names of pairs in the drawing: "fin" stands for fin-left and fin-right.
    std::string steering = "fin", folding = "blade";
    float longestFlame = 1.4f;   // at full speed, times the drawing's

    Node *body = nullptr, *engine = nullptr, *guns = nullptr;
    Pair fins{}, blades{};
    Vec2 before;                            // where it was in the last frame
    float lean = 0, thrust = 0, kick = 0;   // -1 to 1, 0 to 1, 1 to 0
    AUTHORED(Component, steering, folding, longestFlame)
};
