#pragma once

#include "platform/collision/contacts.h"
#include "platform/graphics/beam.h"

// A beam that fires along its node's up direction and damages the first thing it hits, or locks on to a single target.
// Used by ships, drones, elites and bosses; the prefab sets what it can hit.
class LaserBeam : public Component {
public:
    using Sound = std::function<void()>;
    static constexpr float untilCancelled = -1;   // as a duration

    // With `hasWarning`, a warning line shows first and thins until the beam fires. The default sounds are the common
    // laser's.
    void ShootLaser(float damagePerSecond, float duration, bool hasWarning, float warningTime, Sound play = {},
                    Sound stop = {});
    void ShootLaser(float duration, bool hasWarning, float warningTime, Sound play = {}, Sound stop = {});
    // Hits an enemy or a bullet once and stays locked on it.
    void ShootAtTarget(Node* target, float damage, float duration, bool hasWarning, float warningTime);

    virtual void CancelLaser();
    // Also deactivates the node, one frame later.
    void CancelResizeLaser(float resizeTime = 0);

    // Ends the beam at the hit and applies damage.
    virtual void LaserHitObject(const Hit& hit, Vec2 startPoint, Vec2& endPoint);

    float Length() const { return laserLength; }

    float damagePerSecond = 0;
    bool shooting = false;

    void OnCreate() override;
    void OnDisable() override { CancelLaser(); }
    void LateUpdate() override;

protected:
    virtual Vec2 EndPoint() const;

    Optional<Beam*> lineRenderer;
    Optional<Beam*> laserWarningRenderer;   // null: no warning line
    Optional<Node*> glowEffect;             // at the start point
    Optional<Node*> hitEffect;              // at the end point
    LayerMask collideMask;
    float laserWidth = 1;    // half width, units
    float laserLength = 0;   // units; by default the screen's height

private:
    Coroutine Laser(float duration, bool hasWarning, float warningTime, Sound play);
    Coroutine LaserShootAtTarget(float damage, float duration, bool hasWarning, float warningTime);
    Coroutine Warn(float seconds);
    Coroutine Burn(float duration);
    Coroutine SetOffHitEffect();
    void Begin(Node* newTarget, Sound stop);
    void PositionLine(Beam& line, Vec2 end);
    void Show(bool on);
    void End();
    void StopSound();

    Optional<Node*> leftEdge, rightEdge;
    Ref<Node> target;
    bool isLocked = false;
    Vec2 lastEnd;   // kept for when the target is gone
    bool soundPlaying = false;
    Sound StopLaserSoundAction;
    float fullWarningWidth = 0;   // as in the prefab
    CoroutineHandle firing;
    PROPERTIES(Component, lineRenderer, laserWarningRenderer, glowEffect, hitEffect, collideMask, damagePerSecond,
               laserWidth, laserLength, leftEdge, rightEdge)
};
