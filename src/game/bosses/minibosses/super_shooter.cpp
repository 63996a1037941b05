#include "game/bosses/minibosses/super_shooter.h"

#include "game/battle/modes/game_controller.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/warning_line.h"
#include "game/core/in_game_sound.h"
#include "game/session/quests/quest_data_collection.h"
#include "platform/base/random.h"
#include "platform/graphics/particles.h"

namespace {

constexpr const char* flightPath = "MinibossFlightPath";
constexpr float lapTime = 6;   // s

constexpr float chargeTime = 0.4f;   // s that the barrels glow before firing
constexpr int volleyShots = 3;
constexpr float volleyPause = 0.15f;   // s
constexpr float gunCoolDown = 2;       // s

constexpr float damagedThreshold = 0.6f;   // health fraction at which the bombs start
constexpr float healthCheckInterval = 2;   // s
constexpr int bombsPerRound = 5, bombsOnRing = 4;
constexpr float ringRadius = 3;
constexpr float bombPause = 0.3f, bombDelay = 1.5f;   // s
constexpr float warningWidth = 0.15f, warningTime = 0.5f;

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
    damageVisuals->SetActive(false);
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

void SuperShooterBehavior::StartBehavior() {
    mGun->target = bundleGun->target = GameController::Instance()->ShipTransform();
    MinibossBehavior::StartBehavior();
    MoveFlight(flightPath, lapTime);
}

void SuperShooterBehavior::StartNewPhase() {
    if (currentPhaseIndex > 0) return;
    life.phase1 = StartCoroutine(Phase1());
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
    do {
        if (HealthFraction() <= damagedThreshold) {
            if (!damageVisuals->IsActive()) ShowDamage();
            life.canAttackAoe = true;
        }
        co_await Seconds{healthCheckInterval};
    } while (!life.canAttackAoe);
}

void SuperShooterBehavior::ShowDamage() {
    damageVisuals->SetActive(true);
    ShowEffect("BossExplode_Object", damageVisuals->WorldPosition());
    InGameSound::Instance()->BossPartExplode();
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
    for (; bombs > 0; bombs -= bombsPerRound) {
        for (Vec2 position : ChooseTargets(std::min(bombs, bombsPerRound))) {
            aoeWarning->Warn(aoeWarning->GetNode()->WorldPosition(), position, warningWidth, warningTime);
            CreateBoomBullet(position, bombDelay);
            co_await Seconds{bombPause};
        }
    }
    co_await Seconds{coolDown};
    life.canAttackAoe = true;
}

// Picks points on a ring around the ship first, then the ship's own position.
std::vector<Vec2> SuperShooterBehavior::ChooseTargets(int count) {
    Vec2 ship = GameController::Instance()->ShipTransform()->WorldPosition();
    std::vector<Vec2> targets = FivePointRing(ship, ringRadius);
    Random::gameplay.Shuffle(targets);
    targets.resize(static_cast<size_t>(std::min(count, bombsOnRing)));
    targets.resize(static_cast<size_t>(count), ship);
    return targets;
}

void SuperShooterBehavior::PhaseEnd() {
    MinibossBehavior::PhaseEnd();
    life.phase1.Stop();
    life.canAttackAoe = life.canAttackBundle = life.canAttackLockBullet = false;
}

void SuperShooterBehavior::BossDie() {
    MinibossBehavior::BossDie();
    StopCoroutines();
    Tweens::StopAll(*GetNode());
    StartCoroutine(DeadAnimation());
    QuestDataCollection::Instance().KillMiniBoss();
}

void SuperShooterBehavior::TakeDamage(float damage) {
    MinibossBehavior::TakeDamage(damage);
    InGameSound::Instance()->MiniBossGetHit();
}
