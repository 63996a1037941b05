/*
 * Derives lean and thrust from how far the body moved since the last frame, smooths them and poses
 * the parts. It needs no input from the flight code, so touch movement and tweens animate the ship
 * alike. Recoil sets a kick that fades in LateUpdate.
 */
#include "game/battle/player/ship_hull.h"

#include "platform/base/random.h"

constexpr float fullLean = 9, fullThrust = 10;   // speeds of maximum lean and thrust, units/s
constexpr float leanAngle = 5, finAngle = 8;     // degrees
constexpr float narrowing = 0.14f;               // fraction of the width lost at full lean
constexpr float bladeFold = 10;                  // degrees
constexpr float shortestFlame = 0.8f;            // flame scale at zero thrust
constexpr float flicker = 0.05f;
constexpr float responseRate = 12;   // smoothing of lean and thrust, 1/s
constexpr float recoil = 0.03f;      // units
constexpr float recoveryRate = 14;   // from recoil, 1/s

void ShipHull::OnCreate() {
    body = GetNode()->FindDescendant("Body");
    engine = body->Child("engine");
    guns = body->Child("guns");
    fins = FindPair(steering);
    blades = FindPair(folding);
}

ShipHull::Pair ShipHull::FindPair(const std::string& name) const {
    return {body->Child(name + "-left"), body->Child(name + "-right")};
}

void ShipHull::OnEnable() {
    // Without this, a ship enabled at a new place would show one frame of huge speed.
    previousPosition = body->WorldPosition();
    lean = thrust = kick = 0;
}

void ShipHull::LateUpdate() {
    // Avoids dividing by zero while time stands still.
    if (Time::Delta() == 0) return;
    Vec2 position = body->WorldPosition(), velocity = (position - previousPosition) / Time::Delta();
    previousPosition = position;
    // About 0.2 at 60 frames per second. The limit of 1 keeps a long frame from overshooting.
    float t = std::min(responseRate * Time::Delta(), 1.0f);
    lean = Lerp(lean, std::clamp(velocity.x / fullLean, -1.0f, 1.0f), t);
    // A resting ship has thrust 0.3, and 7 units/s upwards gives the full 1.
    thrust = Lerp(thrust, std::clamp(0.3f + velocity.y / fullThrust, 0.0f, 1.0f), t);
    kick = std::max(kick - recoveryRate * Time::Delta(), 0.0f);
    Pose();
}

void ShipHull::Pose() {
    body->SetLocalRotation(-lean * leanAngle);
    body->SetLocalScale({1 - std::abs(lean) * narrowing, 1});
    float flame = Lerp(shortestFlame, longestFlame, thrust) * Random::cosmetic.Float(1 - flicker, 1 + flicker);
    if (engine) engine->SetLocalScale({1, flame});
    if (guns) guns->SetLocalPosition({0, -recoil * kick});
    for (Node* fin : fins) {
        if (fin) fin->SetLocalRotation(lean * finAngle);
    }
    if (blades[0]) blades[0]->SetLocalRotation(bladeFold * thrust);
    if (blades[1]) blades[1]->SetLocalRotation(-bladeFold * thrust);
}

COMPONENT(ShipHull)
