#pragma once

#include "platform/scene/node.h"

// Forwards the animation events of the Animator on the same node to callbacks.
class EventAniCatcher : public Component {
public:
    std::function<void()> CallBackDoAction1, CallBackDoAction2, CallBackEndAni;

private:
    void Action1() { Notify(CallBackDoAction1); }
    void Action2() { Notify(CallBackDoAction2); }
    void EndAni() { Notify(CallBackEndAni); }
    static void Notify(const std::function<void()>& callback) {
        if (callback) callback();
    }

    METHODS(Action1, Action2, EndAni)
    PROPERTIES(Component)
};
