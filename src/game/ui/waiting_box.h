#pragma once

#include "platform/graphics/text.h"

// Covers the screen while an answer is awaited, and gives up by itself.
class WaitingBox : public Component {
public:
    static WaitingBox* Setup();

    void ShowWaiting(const std::string& msg = {});                       // at most 20 s
    void ShowWaiting(float time, std::function<void()> whenOver = {});   // s; called when the time has run out
    void ShowWaitingWithoutIcon();                                       // only keeps fingers away
    void HideWaiting();
    void TimeOut(float time);

private:
    void Open(const std::string& msg);
    Routine Wait(float time);

    static inline Ref<WaitingBox> instance;
    std::function<void()> action;
    Visual *icon = nullptr, *background = nullptr;
    Text* msgText = nullptr;
    Tween typing;
    Running _waitDispose;
    AUTHORED(Component, icon, background, msgText)
};
