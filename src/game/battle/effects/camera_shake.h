#pragma once

#include "game/core/singleton.h"
#include "platform/scene/node.h"

// Shakes the camera on heavy explosions.
class CameraShake : public TSingleton<CameraShake> {
public:
    static CameraShake* CreateSingleton();

    // Restarts the shake for `duration` seconds. `amount` is ignored.
    void Shake(float duration, float amount = 0);

    void OnDisable() override;
    void Update() override;

private:
    float shakeDuration = 0;     // s remaining
    float shakeAmount = 0.05f;   // units
    float decreaseFactor = 1;
    PROPERTIES(TSingleton, shakeAmount, decreaseFactor)
};
