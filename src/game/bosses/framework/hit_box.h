#pragma once

#include "game/battle/enemies/base_enemy.h"
#include "platform/graphics/visual.h"

// What becomes of a broken part: one stays solid and takes up shots, the other lets everything pass.
enum class HitBoxType { Invunerable, Vunerable };

// A part of a boss or miniboss that is hit in place of the whole. It takes up shots as long as it is solid, and is hurt
// by them while its phase is on. All colliders on its node and below it are its own.
class HitBox : public BaseEnemy {
public:
    HitBox() { maxFlashAlpha = 0.5f; }

    HitBoxType hitBoxType = HitBoxType::Vunerable;
    Node* vulnerablePart = nullptr;      // the part that it stands for, when damaged looks are chosen
    std::vector<Visual*> hitRenderers;   // what lights up with each hit
    bool isBroken = false;
    bool invulnerable = true;
    bool alwaysOn = false;   // solid from the beginning

    void HitFlash() override;

    void Created() override;
    void BecameVisible() override {}   // the whole decides whether it can be hit
    void BecameInvisible() override {}

protected:
    void Arm();   // solid, whole and not to be hurt yet
    void Break();
    void SetSolid(bool value);

private:
    Tween flash;
    AUTHORED(BaseEnemy, hitBoxType, vulnerablePart, hitRenderers, alwaysOn)
};
