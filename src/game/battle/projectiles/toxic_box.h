#pragma once

#include "platform/scene/node.h"

class ToxicZone;

// A random point at that distance above the ship, for a toxic zone to drift down from. It is on the thrower's side of the
// screen, or towards the middle if the ship is near an edge.
Vec2 PointAboveShip(Vec2 thrower, float distance);
// The control point of a canister's curve, which bends away from the middle of the screen.
Vec2 LobControlPoint(Vec2 from, Vec2 to);

// A canister of poison, which tumbles slowly in flight.
class ToxicBox : public Component {
public:
    void OnEnable() override;
    void Update() override;

private:
    float rotationSpeed = 0;   // degrees/s
    PROPERTIES(Component)
};

// The GravoxElite's canister. The elite moves it itself and doesn't use `Shoot`.
class ToxicBoxGravoxEliteBullet : public ToxicBox {
public:
    // Follows the curve and sets off the zone at its end, for as long as the zone's own blast lasts.
    void Shoot(std::vector<Vec2> curve, ToxicZone* zone);
    bool IsDone() const { return isDone; }

    void OnSpawn() override { isDone = true; }

private:
    bool isDone = true;   // no throw is under way
    PROPERTIES(ToxicBox)
};
