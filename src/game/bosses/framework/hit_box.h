#pragma once

#include "game/battle/enemies/base_enemy.h"
#include "platform/graphics/visual.h"

// Once broken, an Invunerable part still blocks bullets and a Vunerable part lets them through.
enum class HitBoxType { Invunerable, Vunerable };

// A hittable part of a boss or miniboss. It blocks bullets while solid, and takes damage during its phase. It owns all
// colliders on its node and descendants.
class HitBox : public BaseEnemy {
public:
    HitBox() { maxFlashAlpha = 0.5f; }

    HitBoxType hitBoxType = HitBoxType::Vunerable;
    Optional<Node*> vulnerablePart;      // selects the DamagedPart shown when it breaks
    std::vector<Visual*> hitRenderers;   // these flash on each hit
    bool isBroken = false;
    bool invulnerable = true;
    bool alwaysOn = false;   // solid from the beginning

    virtual bool CanBeHurt() const { return !isBroken && !invulnerable; }
    // For strikes that aim at a boss as a whole, such as lightning: damages its nearest part that can be hurt, if any.
    static void DamageNearest(const BaseEnemy& body, float damage);

    void HitFlash() override;

    void OnCreate() override;
    void OnBecameVisible() override {}   // the boss controls whether it can be hit
    void OnBecameInvisible() override {}

protected:
    void Arm();   // makes it solid, unbroken and invulnerable
    void Break();
    void SetSolid(bool value);

private:
    Tween flash;
    PROPERTIES(BaseEnemy, hitBoxType, vulnerablePart, hitRenderers, alwaysOn)
};
