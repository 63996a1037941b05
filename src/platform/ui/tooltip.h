#pragma once

#include "platform/scene/node.h"

namespace engine {

// A text bubble that points at a target. It stays on screen and closes on the next touch.
class Tooltip : public Component {
public:
    // Shows it above a canvas node, or below if it doesn't fit. With 0 seconds it stays until the next touch.
    void PointAt(const Node& target, float seconds = 0);
    void HideAfter(float seconds);
    void SetText(const std::string& text);

    void Update() override;

private:
    Node* plate = nullptr;
    Node* pointer = nullptr;
    double shownAt = 0, endsAt = 0;   // real time
    PROPERTIES(Component, plate, pointer)
};

}   // namespace engine
