#pragma once

#include "platform/scene/node.h"

// Forwards the animation events of the Animator on the same node to callbacks.
class EventAniCatcher : public Component {
public:
    std::function<void()> CallBackDoAction1, CallBackDoAction2, CallBackEndAni;

private:
    void Action1() { Tell(CallBackDoAction1); }
    void Action2() { Tell(CallBackDoAction2); }
    void EndAni() { Tell(CallBackEndAni); }
    static void Tell(const std::function<void()>& callback) {
        if (callback) callback();
    }

    CALLED(Action1, Action2, EndAni)
    AUTHORED(Component)
};
