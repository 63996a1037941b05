#pragma once

#include "game/battle/effects/warning_line.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/miniboss_behavior.h"
#include "platform/graphics/particles.h"

// Flies along a looping path and fires short aimed volleys or fans. At low health it also drops bombs around the ship.
class SuperShooterBehavior : public MinibossBehavior {
public:
    void SetMiniBossScaling(const DifficultScaling& difficultScaling, float difficulty) override;
    void StartNewPhase() override;

    void OnSpawn() override;

private:
    void StartMoving() override;
    Coroutine Phase1();
    Coroutine CheckChangeStatus();
    Coroutine AttackLockBullet(int shots, float coolDown);
    Coroutine AttackBundleBullet(float coolDown);
    Coroutine AttackAoe(int bombs, float coolDown);

    struct LifeState {
        bool canAttackBundle = true, canAttackLockBullet = true, canAttackAoe = false;
    } life;

    WarningLine* aoeWarning = nullptr;
    Gun *mGun = nullptr, *bundleGun = nullptr;
    Particles* particalShootGun = nullptr;   // muzzle flash of both guns
    float delayAttackBetween = 2.5f;         // s
    int aoeExplosionCount = 5;
    float aoeExplosionCooldown = 10;   // s
    PROPERTIES(MinibossBehavior, mGun, bundleGun, aoeWarning, particalShootGun, delayAttackBetween)
};
