#pragma once

#include "game/core/singleton.h"

// Lies over the screen while the game waits for a server's answer.
class CreateLoading : public CreateInstance<CreateLoading> {
public:
    void Init() { Open(); }
    // Closes by itself after so many seconds, and tells that nobody has answered.
    void InitTimeOut(float seconds);
    void Close();

private:
    class LoadingInGameController* Open();
};

// The overlay's own clock.
class LoadingInGameController : public Component {
public:
    void SetTimeOut(float seconds) { countTime = seconds; }
    void Frame() override;

private:
    float countTime = -1;   // s; not above 0: it waits for ever
    AUTHORED(Component)
};
