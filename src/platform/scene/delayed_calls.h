#pragma once

#include "platform/scene/component.h"

namespace engine {

// What components have asked to be called later.
class DelayedCalls {
public:
    static void Add(Component& component, std::string operation, std::function<void()> function, float delay,
                    float every);
    static void Cancel(Component& component, std::string_view operation);
    static void CancelAll(Component& component);

    // Called by the frame.
    static void CallDue();
};

}   // namespace engine
