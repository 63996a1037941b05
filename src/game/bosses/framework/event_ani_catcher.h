#pragma once

#include "platform/scene/node.h"

// Stands beside an animator and passes the events of its clips on to whoever owns it.
class EventAniCatcher : public Component {
public:
    std::function<void()> CallBackDoAction1, CallBackDoAction2, CallBackEndAni;

private:
    void Action1() { Tell(CallBackDoAction1); }
    void Action2() { Tell(CallBackDoAction2); }
    void EndAni() { Tell(CallBackEndAni); }
    static void Tell(const std::function<void()>& owner) {
        if (owner) owner();
    }

    CALLED(Action1, Action2, EndAni)
    AUTHORED(Component)
};
