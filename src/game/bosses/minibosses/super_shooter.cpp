#include "game/bosses/minibosses/super_shooter.h"

#include "game/battle/effects/warning_line.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/core/in_game_sound.h"
#include "platform/base/random.h"
#include "platform/graphics/particles.h"

namespace {

constexpr const char* flightPath = "MinibossFlightPath";
constexpr float lapTime = 6;   // s

constexpr float chargeTime = 0.4f;   // s that the barrels glow before firing
constexpr int volleyShots = 3;
constexpr float volleyPause = 0.15f;   // s
// In s. A gun is chosen when its barrels start to glow, so it must be ready that much before it fires.
constexpr float gunCoolDown = 2 - chargeTime;

}   // namespace

// Its body ignores collisions.
class SuperShooter : public MiniBoss {
public:
    void OnContactBegin(const Contact&) override {}
    PROPERTIES(MiniBoss)
};
COMPONENT(SuperShooter)
COMPONENT(SuperShooterBehavior)

void SuperShooterBehavior::OnSpawn() {
    MinibossBehavior::OnSpawn();
    life = {};
}

void SuperShooterBehavior::SetMiniBossScaling(const DifficultScaling& difficultScaling, float difficulty) {
    BossScaling scaling("SuperShooter", difficultScaling, difficulty);
    scaling.Read("lls_bulletaccel", mGun->acceleration);
    scaling.Read("bs_bulletaccel", bundleGun->acceleration);
    scaling.Read("bs_nextlinedelay", bundleGun->lineDelay);
    scaling.Read("bs_betweenangle", bundleGun->angleBetween);
    scaling.Read("ae_amount", aoeExplosionCount);
    scaling.Read("ae_cooldown", aoeExplosionCooldown);
}

void SuperShooterBehavior::StartMoving() { MoveFlight(flightPath, lapTime); }

void SuperShooterBehavior::StartNewPhase() {
    if (currentPhaseIndex > 0) return;
    StartCoroutine(Phase1());
    StartCoroutine(CheckChangeStatus());
}

Coroutine SuperShooterBehavior::Phase1() {
    StartPhase();
    co_await Seconds{1};
    for (;;) {
        bool canChoose = life.canAttackBundle && life.canAttackLockBullet;
        bool useBundle = canChoose ? Random::gameplay.Chance(0.5f) : life.canAttackBundle;
        bool canShoot = life.canAttackBundle || life.canAttackLockBullet;
        if (canShoot) baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = useBundle ? 2 : 1});
        co_await Seconds{chargeTime};
        if (canShoot && useBundle) StartCoroutine(AttackBundleBullet(gunCoolDown));
        else if (canShoot) StartCoroutine(AttackLockBullet(volleyShots, gunCoolDown));
        if (life.canAttackAoe) StartCoroutine(AttackAoe(aoeExplosionCount, aoeExplosionCooldown));
        co_await Seconds{delayAttackBetween - chargeTime};
    }
}

// Enables the bomb attack once health is low.
Coroutine SuperShooterBehavior::CheckChangeStatus() {
    co_await WaitForSecondStage();
    life.canAttackAoe = true;
}

Coroutine SuperShooterBehavior::AttackLockBullet(int shots, float coolDown) {
    life.canAttackLockBullet = false;
    for (int shot = 0; shot < shots; ++shot) {
        mGun->Fire();
        particalShootGun->Play();
        InGameSound::Instance()->MiniBossShootSmall();
        co_await Seconds{volleyPause};
    }
    co_await Seconds{coolDown};
    life.canAttackLockBullet = true;
}

Coroutine SuperShooterBehavior::AttackBundleBullet(float coolDown) {
    life.canAttackBundle = false;
    bundleGun->Fire();
    particalShootGun->Play();
    InGameSound::Instance()->MiniBossShootMedium();
    co_await Seconds{coolDown};
    life.canAttackBundle = true;
}

Coroutine SuperShooterBehavior::AttackAoe(int bombs, float coolDown) {
    life.canAttackAoe = false;
    co_await DropBombs(bombs, aoeWarning);
    co_await Seconds{coolDown};
    life.canAttackAoe = true;
}
