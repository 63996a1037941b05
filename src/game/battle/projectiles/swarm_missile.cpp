/*
 * Each frame, picks a random point around the target, turns the node's up axis towards it at a
 * limited rate and flies on at constant speed. The missile destroys itself when its lifetime is
 * over, with or without a target.
 */
#include "game/battle/projectiles/trajectory.h"
#include "platform/base/random.h"

constexpr float lifeTime = 10, launchTime = 1;         // s
constexpr float rocketSpeed = 45;                      // units/s
constexpr float farDistance = 50, nearDistance = 10;   // units

// Homes in on its target with a wobble that shrinks as it gets closer.
class SwarmMissile : public Component {
    void Update() override;
    void Steer();

    Optional<Node*> target;
    float age = 0;                // s
    float rocketTurnSpeed = 50;   // degrees/s
    float randomOffset = 0;       // how far its aim strays, units
    PROPERTIES(Component, target)
};

void SwarmMissile::Update() {
    age += Time::Delta();
    if (target) Steer();
    if (age > lifeTime) GetNode()->Destroy();
}

void SwarmMissile::Steer() {
    Vec2 position = GetNode()->WorldPosition(), toTarget = target->WorldPosition() - position;
    // During the first second the offset is still 0, so the missile aims exactly at its target.
    // After that the aim strays by up to 100 units when far away and up to 5 when nearer. Between
    // 10 and 50 units the turn rate keeps its last value.
    if (age > launchTime) {
        bool isFar = toTarget.Length() > farDistance;
        randomOffset = isFar ? 100 : 5;
        if (isFar) rocketTurnSpeed = 90;
        else if (toTarget.Length() < nearDistance) rocketTurnSpeed = 180;
    }
    Vec2 wobble = FromAngle(Random::gameplay.Float(0, 360));
    wobble *= Random::gameplay.Float(0, randomOffset);
    Vec2 heading = TurnTowards(GetNode()->Up(), toTarget + wobble, rocketTurnSpeed * Time::Delta());
    // Rotation is measured from the +x axis but the missile flies along its up axis, hence the 90
    // degrees.
    GetNode()->SetWorldRotation(heading.Angle() - 90);
    GetNode()->SetWorldPosition(position + heading * rocketSpeed * Time::Delta());
}

COMPONENT(SwarmMissile)   // dormant
