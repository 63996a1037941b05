#include "game/battle/effects/camera_shake.h"

#include "platform/base/random.h"
#include "platform/engine.h"
#include "platform/graphics/camera.h"

COMPONENT(CameraShake)

CameraShake& CameraShake::Instance() {
    if (!instance) {
        Node* camera = Stage::Find("MainCamera");
        (camera ? camera : Node::Make("MainCamera"))->Add<CameraShake>();
    }
    return *instance;
}

void CameraShake::Shake(float duration, float) { shakeDuration = duration; }

void CameraShake::Disabled() {
    shakeDuration = 0;
    Camera::SetShake({});
}

void CameraShake::Frame() {
    if (shakeDuration <= 0) return;
    float angle = Random::looks.Fraction(0, 360);
    float distance = std::sqrt(Random::looks.Fraction()) * shakeAmount;
    shakeDuration -= Time::Delta() * decreaseFactor;
    Camera::SetShake(shakeDuration > 0 ? Vec2{0, distance}.Turned(angle) : Vec2{});
}
