#pragma once

#include "game/battle/enemies/base_enemy.h"

enum class EliteHitSound { None, Light, Armored };

// What creeps and elites share: they bob once they are visible, and they aim, charge, fire and turn back.
class ArmedEnemy : public BaseEnemy {
public:
    bool isFree() const override { return BaseEnemy::isFree() && !shooting; }
    void TakeDamage(float damage) override;
    // Also ends its attacks and turns it upright.
    void Die(bool killed) override;

    void OnCreate() override;
    void OnDisable() override;
    void OnBecameVisible() override;

protected:
    // Shows the charge glow and animation; false plays the shoot animation.
    void ShowCharge(bool value);
    // Charges with the elite sounds; the caller then fires.
    Coroutine Charge(float seconds);
    // The same, after turning to the ship.
    Coroutine Aim(float seconds);
    // Rotates upright, then resumes bobbing.
    Tween TurnBack();
    // Aims, charges for a second, fires one large bullet along the muzzle's down vector and turns back.
    Coroutine HeavyShot(Node* muzzle, float speed);

    Optional<Node*> charging;                       // glows before a shot
    bool shooting = false;                          // an attack of its own is under way, so the wave gives it no orders
    EliteHitSound hitSound = EliteHitSound::None;   // in addition to the common one
    PROPERTIES(BaseEnemy, charging, hitSound)
};
