/*
 * Moves the camera by a new random offset each frame while time remains on the shake, which lives
 * on the main camera's node.
 */
#include "game/battle/effects/camera_shake.h"

#include "platform/base/random.h"
#include "platform/engine.h"
#include "platform/graphics/camera.h"

COMPONENT(CameraShake)

CameraShake* CameraShake::CreateSingleton() {
    Node* camera = Scene::Find("MainCamera");
    return (camera ? camera : Node::Create("MainCamera"))->Add<CameraShake>();
}

void CameraShake::Shake(float duration, float) { shakeDuration = duration; }

void CameraShake::OnDisable() {
    shakeDuration = 0;
    Camera::SetShake({});
}

void CameraShake::Update() {
    if (shakeDuration <= 0) return;
    float angle = Random::cosmetic.Float(0, 360);
    // The square root spreads the offsets evenly over the disc instead of crowding them at its
    // center.
    float distance = std::sqrt(Random::cosmetic.Float()) * shakeAmount;
    shakeDuration -= Time::Delta() * decreaseFactor;
    // The last step sets a zero offset, so the camera doesn't stay displaced.
    Camera::SetShake(shakeDuration > 0 ? Vec2{0, distance}.Rotated(angle) : Vec2{});
}
