#pragma once

#include "platform/scene/node.h"

// Shakes the camera on heavy explosions.
class CameraShake : public Component {
public:
    // Returns the current scene's instance, creating it if needed.
    static CameraShake& Instance();

    // Restarts the shake for `duration` seconds. `amount` is ignored.
    void Shake(float duration, float amount = 0);

    void OnCreate() override { instance = this; }
    void OnDisable() override;
    void Update() override;

private:
    static inline Ref<CameraShake> instance;
    float shakeDuration = 0;     // s remaining
    float shakeAmount = 0.05f;   // units
    float decreaseFactor = 1;
    PROPERTIES(Component, shakeAmount, decreaseFactor)
};
