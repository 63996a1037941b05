/*
 * Moves a drone after its ship and fires at fixed intervals. SetupDrone loads the damage, interval
 * and model for an evolve step. SetMoving starts a slow arrival, and Limit ends it by raising the
 * speed limit, confining the drone to the screen and permitting shots. Firing also needs
 * StartShoot. DroneDie and ToInfinityAndBeyond take the drone out of this cycle again.
 */
#include "game/battle/player/drones/base_drone.h"

#include "game/battle/effects/burst.h"
#include "game/battle/effects/play_effect.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"

constexpr float edgeMargin = 0.5f;                    // minimum distance from the screen edges, units
constexpr float arrivalTime = 1.1f;                   // s to fly up to the ship
constexpr float arrivalSpeed = 7, normalSpeed = 25;   // speed limits, units/s

void BaseDrone::SetupDrone(int evolve, int level) {
    const DroneData* record = GameData::Instance()->drones.Find(droneName);
    if (!record) return LogError("No data for drone " + GetNode()->name);
    droneLevel = level;
    droneEvolve = evolve;
    // Step 1 uses index 0, so a step below 1 or beyond the table is out of range.
    const DroneBaseDamage& base = record->droneBaseDamages[static_cast<size_t>(evolve - 1)];
    float upgrade = Formula::GetDroneUpgradeModifier(level);
    mainBaseDamage = mainDamage = upgrade * base.mainBaseDamage;
    secondaryBaseDamage = secondaryDamage = upgrade * base.secondaryBaseDamage;
    baseAttackSpeed = attackSpeed = base.attackSpeed;

    for (size_t index = 0; index < forms.size(); ++index)
        forms[index].drone->SetActive(static_cast<int>(index) == evolve - 1);
    gun->SetLocalPosition({0, forms[static_cast<size_t>(evolve - 1)].muzzle});
    if (!shootEffect) shootEffect = AttachEffect(shootEffectName, gun)->Get<Burst>();
}

Node* BaseDrone::ChargeGlow() const {
    return forms[static_cast<size_t>(droneEvolve - 1)].drone->FindDescendant("charge");
}

// Multiplies the base values, so calls don't accumulate: 2 followed by 1.5 gives 1.5 times the
// damage, not 3.
void BaseDrone::SetDroneDamage(float multiply) {
    mainDamage = mainBaseDamage * multiply;
    secondaryDamage = secondaryBaseDamage * multiply;
}

// Uses the offset, so SetSide must come first.
void BaseDrone::SpawnDrone() { GetNode()->SetWorldPosition({2 * offset.x, Static::MinY() - 3}); }

void BaseDrone::SetMoving(bool moveable) {
    this->moveable = moveable;
    // An inactive drone has no arrival to wait for and gets its final limits at once.
    if (!GetNode()->IsActiveInHierarchy()) return Limit();
    droneMaxSpeed = arrivalSpeed;
    CallLater("Limit", arrivalTime);
}

void BaseDrone::Limit() {
    droneMaxSpeed = normalSpeed;
    limiting = true;
}

// Follows the ship: faster when farther away, and turning gradually.
void BaseDrone::MoveDrone() {
    if (!motherShip || !moveable) return;
    Vec2 position = GetNode()->WorldPosition(), toTarget = motherShip->WorldPosition() + offset - position;
    // Averaging the two unit vectors halves the angle to the target each frame.
    moveDirection = (moveDirection + toTarget.Normalized()).Normalized();
    // At 0.5 units the speed is 3.75, at 1 unit 15; at 2 units the formula gives 60, which is
    // capped.
    float speed = std::min(15 * toTarget.SquaredLength(), droneMaxSpeed);
    position += moveDirection * speed * Time::Delta();
    // Clamping before arrival would pull the drone from below the screen straight to its edge.
    if (limiting) {
        Vec2 limit{Static::MaxX() - edgeMargin, Static::MaxY() - edgeMargin};
        position = {std::clamp(position.x, -limit.x, limit.x), std::clamp(position.y, -limit.y, limit.y)};
    }
    GetNode()->SetWorldPosition(position);
}

void BaseDrone::FixedUpdate() {
    if (!shootable || !limiting) return;
    attackCoolDown -= Time::step;
    if (attackCoolDown >= 0) return;
    Shoot();
    attackCoolDown = attackSpeed;
}

void BaseDrone::DroneDie() {
    shootable = moveable = false;
    // The controller calls this on inactive drones too, and those must not explode.
    if (!GetNode()->IsActive()) return;
    GetNode()->SetActive(false);
    PlayEffect(droneExplodeName, GetNode()->WorldPosition(), 2);
}

void BaseDrone::ToInfinityAndBeyond(float y, float speed) {
    // Otherwise MoveDrone would overwrite the tweened position. Clearing limiting also stops the
    // firing.
    moveable = limiting = false;
    TweenWorldPosition(GetNode(), {GetNode()->WorldPosition().x, y}, TweenDuration::FromSpeed(speed));
}
