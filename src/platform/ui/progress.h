#pragma once

#include "platform/scene/tween.h"

namespace engine {

// A bar that fills from the left.
class Progress : public Component {
public:
    float Share() const { return share; }
    void Set(float value);                             // 0..1
    Tween MoveTo(float value, float seconds = 0.6f);   // in real time

    void Created() override { Lay(); }
    void LateFrame() override { Lay(); }

private:
    void Lay();

    float share = 0;
    Node* fill = nullptr;   // its Layout must be anchored left
    float inset = 4;        // on each side of the fill
    float least = 16;       // a narrower fill would distort its nine-slice
    AUTHORED(Component, share, fill, inset, least)
};

}   // namespace engine
