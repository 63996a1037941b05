#pragma once

#include "platform/scene/component.h"

namespace engine {

// The scheduler behind Component::CallLater and CallRepeatedly.
class DelayedCalls {
public:
    static void Add(Component& component, std::string method, std::function<void()> function, float delay,
                    float interval);
    static void Cancel(Component& component, std::string_view method);
    static void CancelAll(Component& component);

    // Called once per frame.
    static void CallDue();
};

}   // namespace engine
