#include "game/battle/effects/warning_line.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/miniboss_behavior.h"
#include "game/core/in_game_sound.h"
#include "platform/base/random.h"
#include "platform/graphics/particles.h"

namespace {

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

// Flies along a looping path and fires short aimed volleys or fans. At low health it also drops bombs around the ship.
class SuperShooterBehavior : public MinibossBehavior {
public:
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override;
    void StartNewPhase() override;

    void OnSpawn() override;

private:
    void StartMoving() override { MoveFlight(); }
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
COMPONENT(SuperShooterBehavior)

void SuperShooterBehavior::OnSpawn() {
    MinibossBehavior::OnSpawn();
    life = {};
}

void SuperShooterBehavior::SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) {
    BossScaling scaling("SuperShooter", difficultScaling, difficulty);
    scaling.Read("lls_bulletaccel", mGun->acceleration);
    scaling.Read("bs_bulletaccel", bundleGun->acceleration);
    scaling.Read("bs_nextlinedelay", bundleGun->lineDelay);
    scaling.Read("bs_betweenangle", bundleGun->angleBetween);
    scaling.Read("ae_amount", aoeExplosionCount);
    scaling.Read("ae_cooldown", aoeExplosionCooldown);
}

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

// Enables the bomb attack once health is low. If one starts before the next check, it enables another, so that several
// may overlap.
Coroutine SuperShooterBehavior::CheckChangeStatus() {
    co_await WaitForSecondStage();
    do {
        life.canAttackAoe = true;
        co_await Seconds{healthCheckInterval};
    } while (!life.canAttackAoe);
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
