#pragma once

#include "platform/scene/node.h"

enum class GunPattern {
    AimedLine,        // one after the other at the target
    AimedFan,         // side by side
    AimedSpreadFan,   // the same, the outer ones slower
    AimedScatter,     // anywhere around the target, each at its own speed
    Scatter,          // anywhere around the gun's own direction
    Ring,
    MultiSpiral   // in arms that turn from bullet to bullet; with one arm a plain spiral
};

// The emitter of bosses, minibosses, elites and set pieces, found by the name of its node. It fires along its downward
// axis or at its target, and each line of a shot takes its aim once. Bullets fly on when it is stopped or gone.
//
//     "Gun": { "pattern": "AimedFan", "bulletCount": 5, "angleBetween": 12, "lineCount": 3, "lineDelay": 0.25 }
class Gun : public Component {
public:
    // Begins a shot; does nothing while one is under way.
    virtual void Fire();
    void Stop();
    void FinishShot() { isShooting = isBusy = false; }

    bool isShooting = false;   // until the last bullet is out
    bool isBusy = false;       // also while it waits behind a group's warning line

    GunPattern pattern = GunPattern::AimedLine;
    Ref<Node> target;   // none: its own direction
    std::string bulletName = "BossBullet";

    int bulletCount = 1;       // of a line; in a spiral of each arm
    int lineCount = 1;         // of a shot
    float bulletDelay = 0;     // s, between bullets that leave one after the other
    float lineDelay = 0.2f;    // s
    float angleBetween = 10;   // degrees, in a fan
    float spread = 40;         // degrees, of a scatter
    int arms = 1;
    float baseAngle = 0;    // degrees, by which all is turned
    float shiftAngle = 0;   // degrees, by which each bullet of a spiral or each ring is turned from the one before

    float barrel = 0;   // units, from the node to where bullets leave it

    float bulletSpeed = 3;                          // units/s
    float outerSpeed = 0.6f;                        // share of it, at the ends of a spread fan
    float randomSpeedMin = 2, randomSpeedMax = 4;   // units/s, of a scatter
    float acceleration = 0;                         // units/s²
    float minSpeed = 1, maxSpeed = 12;              // units/s, to which that brings them

    void Disabled() override { Stop(); }

private:
    Routine Shoot();
    float Aim() const;   // degrees
    float AngleOf(int way, int ways, int step) const;
    float SpeedOf(int way, int ways) const;
    void Emit(float angle, float speed, float late) const;

    AUTHORED(Component, pattern, bulletName, bulletCount, lineCount, bulletDelay, lineDelay, angleBetween, spread, arms,
             baseAngle, shiftAngle, barrel, bulletSpeed, outerSpeed, randomSpeedMin, randomSpeedMax, acceleration,
             minSpeed, maxSpeed)
};
