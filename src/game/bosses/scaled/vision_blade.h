#pragma once

#include "game/battle/effects/warning_line.h"
#include "game/battle/projectiles/bullet.h"
#include "platform/collision/collider.h"
#include "platform/graphics/trail.h"

// Vision's sword: falls from the boss's hand, then twice more from above the ship, and flies back. Hits don't stop it.
class VisionBlade : public Bullet {
public:
    // Called when it is back in the hand after a throw.
    std::function<void()> onCatch;

    // Starts to glow, over `time` seconds.
    void BladePrepairtoThrow(float time);
    // `speed` is in units/s.
    void Throw(float speed);
    // Ends a charge or a throw early.
    void TurnBack();
    bool IsReady() const { return bladeReady; }

    void HitEnemy(BaseEnemy*) override {}

    void OnSpawn() override;
    void FixedUpdate() override {}

private:
    Coroutine Fall(float speed);
    void JumpAboveScreen(float x);
    Coroutine ReturnToHand(float seconds);
    void Settle(float fadeTime);
    void Glowing(bool on, float time);

    Node* holder = nullptr;
    Visual* mySprite = nullptr;       // transparent while it rests in the hand
    Visual* parentSprite = nullptr;   // the holder's drawing of it
    Node *bladeTrail = nullptr, *bladeHeadHeat = nullptr;
    Trail* trail = nullptr;
    Collider* edge = nullptr;   // enabled while it falls
    WarningLine* warning = nullptr;

    bool bladeReady = true, isInHand = true;
    Tween glow;
    PROPERTIES(Bullet, holder, mySprite, parentSprite, bladeTrail, bladeHeadHeat, trail, edge, warning)
};
