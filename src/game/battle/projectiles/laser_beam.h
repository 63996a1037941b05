#pragma once

#include "platform/collision/contacts.h"
#include "platform/graphics/beam.h"

// A straight beam along its node's up direction, cut off at the first thing in its way, which it burns; or one that
// holds on to a single target. Ships, drones, elites and bosses fire it; what it can hit is set by its template.
class LaserBeam : public Component {
public:
    using Sound = std::function<void()>;
    static constexpr float untilCancelled = -1;   // as a duration

    // A warning line comes first, if wanted, and thins until the beam fires. Without sounds it has the common laser's.
    void ShootLaser(float damagePerSecond, float duration, bool hasWarning, float warningTime, Sound play = {},
                    Sound stop = {});
    void ShootLaser(float duration, bool hasWarning, float warningTime, Sound play = {}, Sound stop = {});
    // Strikes an enemy or a shot once and stays on it.
    void ShootAtTarget(Node* target, float damage, float duration, bool hasWarning, float warningTime);

    void CancelLaser();
    // Its node too is switched off, one frame later.
    void CancelResizeLaser(float resizeTime = 0);

    // Cuts the beam off there and does its harm.
    virtual void LaserHitObject(const Hit& hit, Vec2 startPoint, Vec2& endPoint);

    float damagePerSecond = 0;
    bool shooting = false;

    void Created() override;
    void Disabled() override { CancelLaser(); }
    void LateFrame() override;

protected:
    Beam* lineRenderer = nullptr;
    Beam* laserWarningRenderer = nullptr;   // none: it never warns
    Node* glowEffect = nullptr;             // where it begins
    Node* hitEffect = nullptr;              // where it ends
    Layers collideMask;
    float laserWidth = 1;    // units, from its middle to the edges
    float laserLength = 0;   // units: all the screen

private:
    Routine Laser(float duration, bool hasWarning, float warningTime, Sound play);
    Routine LaserShootAtTarget(float damage, float duration, bool hasWarning, float warningTime);
    Routine Warn(float seconds);
    Routine Burn(float duration);
    Routine SetOffHitEffect();
    void Begin(Node* at, Sound stop);
    Vec2 End() const;
    void Lay(Beam& line, Vec2 end);
    void Show(bool on);
    void Silence();

    Node *leftEdge = nullptr, *rightEdge = nullptr;
    Ref<Node> target;
    bool isLocked = false;
    Vec2 lastEnd;   // of a beam whose target has gone
    bool sounds = false;
    Sound StopLaserSoundAction;
    Running firing;
    AUTHORED(Component, lineRenderer, laserWarningRenderer, glowEffect, hitEffect, collideMask, damagePerSecond,
             laserWidth, leftEdge, rightEdge)
};
