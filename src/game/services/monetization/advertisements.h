#pragma once

#include <functional>

#include "game/core/singleton.h"

// Interstitial ads. Not implemented yet, so the callback runs on the next frame.
class Advertisements : public TSingleton<Advertisements> {
public:
    // Calls `closed` once the ad is closed, or if no ad was shown.
    void ShowInterstitial(std::function<void()> closed) { StartCoroutine(CallNextFrame(std::move(closed))); }

private:
    Coroutine CallNextFrame(std::function<void()> closed) {
        co_await NextFrame();
        if (closed) closed();
    }
    PROPERTIES(TSingleton<Advertisements>)
};
