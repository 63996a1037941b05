#include "game/battle/player/ship_hull.h"

#include "platform/base/random.h"

constexpr float fullLean = 9, fullThrust = 10;   // units/s, at which it leans and burns as much as it can
constexpr float leanTurn = 5, finTurn = 8;       // degrees
constexpr float narrowing = 0.14f;               // of its width, as it rolls
constexpr float bladeFold = 10;                  // degrees
constexpr float shortestFlame = 0.8f;            // as it stands still
constexpr float flicker = 0.05f;
constexpr float answer = 12;      // how quickly it follows the flight, 1/s
constexpr float recoil = 0.03f;   // units
constexpr float recovery = 14;    // of the guns, 1/s

void ShipHull::Created() {
    body = GetNode()->FindBelow("Body");
    engine = body->Child("engine");
    guns = body->Child("guns");
    fins = FindPair(steering);
    blades = FindPair(folding);
}

ShipHull::Pair ShipHull::FindPair(const std::string& name) const {
    return {body->Child(name + "-left"), body->Child(name + "-right")};
}

void ShipHull::Enabled() {
    before = body->Position();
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
    float flame = Mix(shortestFlame, longestFlame, thrust) * Random::looks.Fraction(1 - flicker, 1 + flicker);
    if (engine) engine->SetScale({1, flame});
    if (guns) guns->SetPlace({0, -recoil * kick});
    for (Node* fin : fins) {
        if (fin) fin->SetTurn(lean * finTurn);
    }
    if (blades[0]) blades[0]->SetTurn(bladeFold * thrust);
    if (blades[1]) blades[1]->SetTurn(-bladeFold * thrust);
}

COMPONENT(ShipHull)
