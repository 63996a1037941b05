/*
 * Chooses where a poison canister is thrown and how its curve bends, and spins the canister in
 * flight. The throw itself is LobIntoZone, which Shoot runs on the canister.
 */
#include "game/battle/projectiles/toxic_box.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/data/static.h"
#include "platform/base/random.h"

namespace {
constexpr float driftSpeed = 2;      // units/s
constexpr float sideMargin = 1;      // units
constexpr float lobAngle = 15;       // degrees off the straight line
constexpr float lobBend = 0.3845f;   // distance of the control point, as a fraction of the throw's
}   // namespace

// Angles over 90 degrees lie to the ship's left and smaller ones to its right. At the left edge
// the range therefore starts at 60, and at the right edge it starts at 90, which keeps the point
// from falling beyond that edge.
Vec2 PointAboveShip(Vec2 thrower, float distance) {
    Random& random = Random::gameplay;
    const Vec2 ship = GameController::ShipPosition();
    int angle = 0;   // degrees
    if (ship.x <= Static::MinX() + sideMargin) angle = random.Int(60, 91);
    else if (ship.x >= Static::MaxX() - sideMargin) angle = random.Int(90, 131);
    else angle = thrower.x < 0 ? random.Int(91, 121) : random.Int(70, 90);
    return ship + FromAngle(static_cast<float>(angle)) * distance;
}

// For a throw of 10 units the control point is 3.845 units from the thrower, 15 degrees off the
// straight line.
Vec2 LobControlPoint(Vec2 from, Vec2 to) {
    return from + (to - from).Rotated(from.x < 0 ? -lobAngle : lobAngle) * lobBend;
}

// Drawn again whenever the canister is enabled, so a reused one gets a new spin.
void ToxicBox::OnEnable() { rotationSpeed = static_cast<float>(Random::gameplay.Int(4, 9)); }

void ToxicBox::Update() { GetNode()->SetLocalRotation(GetNode()->LocalRotation() + rotationSpeed * Time::Delta()); }

void ToxicBoxGravoxEliteBullet::Shoot(std::vector<Vec2> curve, ToxicZone* zone) {
    isDone = false;
    // The burn time of 0 leaves the length to the zone's effect. `isDone` is set by the callback
    // because the coroutine finishes by returning this node to the pool.
    StartCoroutine(LobIntoZone(GetNode(), std::move(curve), zone, driftSpeed, 0, [this] { isDone = true; }));
}

COMPONENT(ToxicBoxGravoxEliteBullet)
