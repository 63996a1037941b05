#pragma once

#include "platform/graphics/group.h"

namespace engine {

// A panel that fades as one thing, and whether fingers find what is on it.
class FadingGroup : public Group {
public:
    bool interactable = true;   // off: presses on it do nothing
    bool touchable = true;      // off: fingers reach through it to what lies behind

    AUTHORED(Group, interactable, touchable)
};

Tween FadeTo(FadingGroup* group, float alpha, float seconds);   // in real time

}   // namespace engine
