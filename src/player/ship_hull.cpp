#include "player/ship_hull.h"

#include "platform/random.h"

constexpr float fullLean = 9, fullThrust = 10;   // units/s, at which it leans and burns as much as it can
constexpr float leanTurn = 5, finTurn = 8;       // degrees
constexpr float narrowing = 0.14f;               // of its width, as it rolls
constexpr float bladeFold = 10;                  // degrees
constexpr Vec2 flames{0.8f, 1.4f};               // their length standing and at full speed
constexpr float flicker = 0.05f;
constexpr float answer = 12;     // how quickly it follows the flight, 1/s
constexpr float recovery = 14;   // of the guns, 1/s

void ShipHull::Enabled() {
    before = GetNode()->Position();
    lean = thrust = kick = 0;
}

void ShipHull::LateFrame() {
    if (Time::Delta() == 0) return;
    Vec2 place = body->Position(), speed = (place - before) / Time::Delta();
    before = place;
    float share = std::min(answer * Time::Delta(), 1.0f);
    lean = Mix(lean, std::clamp(speed.x / fullLean, -1.0f, 1.0f), share);
    thrust = Mix(thrust, std::clamp(0.3f + speed.y / fullThrust, 0.0f, 1.0f), share);
    kick = std::max(kick - recovery * Time::Delta(), 0.0f);
    Pose();
}

void ShipHull::Pose() {
    body->SetTurn(-lean * leanTurn);
    body->SetScale({1 - std::abs(lean) * narrowing, 1});
    for (Node* fin : fins) fin->SetTurn(lean * finTurn);
    float length = Mix(flames.x, flames.y, thrust) * Random::looks.Fraction(1 - flicker, 1 + flicker);
    engine->SetScale({1, length});
    if (guns) guns->SetPlace({0, -recoil * kick});
    if (leftBlade) leftBlade->SetTurn(bladeFold * thrust);
    if (rightBlade) rightBlade->SetTurn(-bladeFold * thrust);
}

COMPONENT(ShipHull)
