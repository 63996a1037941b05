#pragma once

#include "platform/graphics/text.h"

// Blocks the screen while waiting for a response, with a timeout.
class WaitingBox : public Component {
public:
    static WaitingBox* Setup();

    void ShowWaiting(const std::string& msg = {});                        // times out after 20 s
    void ShowWaiting(float time, std::function<void()> onTimeout = {});   // s
    void ShowWaitingWithoutIcon();                                        // invisible; only blocks input
    void HideWaiting();
    void TimeOut(float time);

private:
    void Open(const std::string& msg);
    Coroutine Wait(float time);

    static inline Ref<WaitingBox> instance;
    std::function<void()> action;
    Node* plate = nullptr;
    Visual* background = nullptr;
    Text* msgText = nullptr;
    Tween typing;
    CoroutineHandle _waitDispose;
    PROPERTIES(Component, plate, background, msgText)
};
