#pragma once

#include "platform/scene/node.h"

namespace engine {

// A light plate that says something about the thing it points at. It stays inside the screen, its pointer on the thing,
// and goes at the next touch.
class Tooltip : public Component {
public:
    // Above a node of the canvas, or below it where there is no room above. 0 seconds: until a touch.
    void PointAt(const Node& target, float seconds = 0);
    void Say(const std::string& text);

    void Frame() override;

private:
    Node* plate = nullptr;
    Node* pointer = nullptr;
    float shownAt = 0, endsAt = 0;   // real time
    AUTHORED(Component, plate, pointer)
};

}   // namespace engine
