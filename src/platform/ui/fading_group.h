#pragma once

#include "platform/graphics/group.h"

namespace engine {

// Fades a subtree as a whole and controls whether it receives touches.
class FadingGroup : public Group {
public:
    bool interactable = true;    // false: presses are ignored
    bool blocksTouches = true;   // false: touches pass through

    PROPERTIES(Group, interactable, blocksTouches)
};

Tween FadeTo(FadingGroup* group, float alpha, float seconds);   // in real time

}   // namespace engine
