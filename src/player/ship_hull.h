#pragma once

#include "platform/scene/node.h"

// Lets a ship's drawing answer to its flight: it leans into each turn, its fins steer, its flames grow with the speed,
// its blades fold back in a dash, and its guns recoil. The guns' points stand outside of the body, so that shots fly
// straight all the same.
class ShipHull : public Component {
public:
    void Recoil() { kick = 1; }

    void Enabled() override;
    void LateFrame() override;

private:
    void Pose();

    Node* body = nullptr;   // leans
    Node* engine = nullptr;
    Node* guns = nullptr;   // move back with each volley
    std::vector<Node*> fins;
    Node *leftBlade = nullptr, *rightBlade = nullptr;
    float recoil = 0.03f;   // units

    Vec2 before;                            // where it was in the last frame
    float lean = 0, thrust = 0, kick = 0;   // -1 to 1, 0 to 1, 1 to 0
    AUTHORED(Component, body, engine, guns, fins, leftBlade, rightBlade, recoil)
};
