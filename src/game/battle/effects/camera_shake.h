#pragma once

#include "platform/scene/node.h"

// Shakes the picture of the world when something heavy breaks.
class CameraShake : public Component {
public:
    // That of the current scene, made when there is none.
    static CameraShake& Instance();

    // Anew, for so many seconds; always as strongly.
    void Shake(float duration, float amount = 0);

    void Created() override { instance = this; }
    void Disabled() override;
    void Frame() override;

private:
    static inline Ref<CameraShake> instance;
    float shakeDuration = 0;     // s, left
    float shakeAmount = 0.05f;   // units
    float decreaseFactor = 1;
    AUTHORED(Component, shakeAmount, decreaseFactor)
};
