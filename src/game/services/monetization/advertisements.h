#pragma once

#include <functional>

#include "game/core/singleton.h"

// Advertisements between two screens. There are none yet, so what follows them comes with the next frame.
class Advertisements : public TSingleton<Advertisements> {
public:
    // What is to be done when it has been closed, or when none was shown.
    void ShowInterstitial(std::function<void()> closed) { Start(GoOn(std::move(closed))); }

private:
    Routine GoOn(std::function<void()> closed) {
        co_await NextFrame();
        if (closed) closed();
    }
    AUTHORED(TSingleton<Advertisements>)
};
