#pragma once

#include "platform/scene/tween.h"

namespace engine {

// A short message that slides down from the header and disappears after a while.
class Toast : public Component {
public:
    float duration = 2.5f;          // s of real time
    bool destroyWhenDone = false;   // otherwise the node is deactivated

    // Slides it out early. Returns false if it is already leaving.
    bool Dismiss() { return !std::exchange(isLeaving, true); }

    void OnEnable() override { StartCoroutine(Show()); }

private:
    Coroutine Show();

    bool isLeaving = false;
    PROPERTIES(Component, duration, destroyWhenDone)
};

}   // namespace engine
