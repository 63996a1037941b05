#pragma once

#include "game/core/references.h"
#include "platform/scene/node.h"

enum class GunPattern {
    AimedLine,        // one by one at the target
    AimedFan,         // side by side
    AimedSpreadFan,   // a fan with slower outer bullets
    AimedScatter,     // random angle and speed around the target
    Scatter,          // the same around the gun's own direction
    Ring,
    MultiSpiral   // arms that rotate with each bullet; one arm gives a plain spiral
};

// What a gun fires. Code may change these at any time; the prefab's values return with each spawn.
struct GunSettings {
    GunPattern pattern = GunPattern::AimedLine;
    BulletName bulletName = "BossBullet";

    int bulletCount = 1;       // per line; per arm in a spiral
    int lineCount = 1;         // per shot
    float bulletDelay = 0;     // s between sequential bullets
    float lineDelay = 0.2f;    // s
    float angleBetween = 10;   // degrees, in a fan
    float spread = 40;         // degrees, of a scatter
    int arms = 1;
    float baseAngle = 0;    // degrees added to the whole pattern
    float shiftAngle = 0;   // degrees added per spiral step or ring

    float barrel = 0;   // muzzle distance from the node, units

    float bulletSpeed = 3;                          // units/s
    float outerSpeed = 0.6f;                        // fraction of bulletSpeed at the ends of a spread fan
    float randomSpeedMin = 2, randomSpeedMax = 4;   // units/s, of a scatter
    float acceleration = 0;                         // units/s²
    float minSpeed = 1, maxSpeed = 12;              // limits of the acceleration, units/s
};

// The bullet emitter of bosses, minibosses, elites and set pieces. It fires along its down
// vector or at its target, and aims once per line. Fired bullets keep flying after it is stopped or destroyed.
//
//     "Gun": { "pattern": "AimedFan", "bulletCount": 5, "angleBetween": 12, "lineCount": 3, "lineDelay": 0.25 }
class Gun : public Component, public GunSettings {
public:
    // Starts a shot, unless one is in progress.
    virtual void Fire();
    virtual void Stop();
    void FinishShot() { isShooting = isBusy = false; }

    bool isShooting = false;   // until the last bullet is fired
    bool isBusy = false;       // set by GroupShooter from the warning line to the end of the shot

    Ref<Node> target;   // if null, fires along its down vector

    void Validate(Reader& reader) const override;
    void OnCreate() override { prefabSettings = *this; }
    void OnSpawn() override { static_cast<GunSettings&>(*this) = prefabSettings; }
    void OnDisable() override { Stop(); }

private:
    Coroutine Shoot();
    float Aim() const;   // degrees
    float AngleOf(int directionIndex, int directionCount, int step) const;
    float SpeedOf(int directionIndex, int directionCount) const;
    void Emit(float angle, float speed, float timeOverdue) const;

    GunSettings prefabSettings;
    PROPERTIES(Component, pattern, bulletName, bulletCount, lineCount, bulletDelay, lineDelay, angleBetween, spread,
               arms, baseAngle, shiftAngle, barrel, bulletSpeed, outerSpeed, randomSpeedMin, randomSpeedMax,
               acceleration, minSpeed, maxSpeed)
};
