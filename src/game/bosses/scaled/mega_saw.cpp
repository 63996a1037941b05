/*
 * Drives a boss whose phases each wait for OpenPhase and then start two or three attack loops side
 * by side. The loops have no exit and no shared turn, so shots of different attacks may overlap.
 * Phase 1 has guns and blasts, phase 2 saws, guns and rockets, phase 3 saws, rockets and blasts.
 * The cool-downs read in SetBossScaling are handed to a loop when its phase starts, while the saw
 * speed is read anew at each throw.
 */
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/heat_seeking_missile.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/muzzle.h"
#include "game/bosses/scaled/transforming_boss.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"

namespace {

constexpr float chargeTime = 0.5f;            // s, of a gun or a rocket
constexpr float rocketPause = 0.25f;          // s
constexpr float blastSpeed = 2;               // units/s
constexpr int throwClip = 1, revUpClip = 2;   // attack indices

}   // namespace

// A rocket that steers for as long as it is on the screen.
class DiveMissile : public HomingMissile {
public:
    // Goes straight to Bullet's step, past HomingMissile's own, and only while nonTarget is set;
    // otherwise this step does nothing.
    void FixedUpdate() override {
        if (nonTarget) Bullet::FixedUpdate();
    }
    PROPERTIES(HomingMissile)
};

class MegaSaw : public Boss {
    PROPERTIES(Boss)
};

// The sawmill boss: sprays sparks from its arms and drops orbs that burst into spirals; later it throws bouncing blades
// and launches rockets. Its attacks don't wait for each other.
class MegaSawBehavior : public TransformingBossBehavior {
public:
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override;

    void Validate(Reader& reader) const override;

private:
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;

    Coroutine Attack1(float coolDown);   // saws
    Coroutine Attack2(float coolDown);   // charged guns
    Coroutine Attack3(float coolDown);   // rockets
    Coroutine Attack4(float coolDown);   // energy blasts
    Coroutine ShootCharged(std::vector<size_t> gunIndices);

    Node* sawShootPoint = nullptr;
    std::vector<Gun*> randomShots;   // each has a Muzzle below it
    std::vector<Muzzle*> rocketShootPoints;
    std::vector<Particles*> attack2ChargeEffects, attack3ChargeEffects;   // by gun, by rocket
    std::vector<Particles*> energyBlastShootPoints;                       // the charge effect at each

    float sawSpeed = 5;                           // units/s
    float sawCoolDownP2 = 4, sawCoolDownP3 = 3;   // s
    float ebCoolDownP1 = 3, ebCoolDownP3 = 2;     // s
    PROPERTIES(TransformingBossBehavior, sawShootPoint, randomShots, rocketShootPoints, attack2ChargeEffects,
               attack3ChargeEffects, energyBlastShootPoints)
};

COMPONENT(DiveMissile)
COMPONENT(MegaSaw)
COMPONENT(MegaSawBehavior)

// The fight

void MegaSawBehavior::Validate(Reader& reader) const {
    TransformingBossBehavior::Validate(reader);
    // Attack2 names guns 0 and 1 directly, and Attack3 uses a rocket point's index for its charge
    // effect too, so the lists must match in length and order.
    if (randomShots.size() != 2 || attack2ChargeEffects.size() != 2) reader.Error("needs two guns with charge effects");
    if (rocketShootPoints.size() != 4 || attack3ChargeEffects.size() != 4)
        reader.Error("needs four rocket launch points with charge effects");
    // Attack4 picks one at random, which needs a list that isn't empty.
    if (energyBlastShootPoints.empty()) reader.Error("needs a point for energy blasts");
}

void MegaSawBehavior::SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) {
    BossScaling scaling("MegaSaw", difficultScaling, difficulty);
    scaling.Read("saw_cooldownP2", sawCoolDownP2);
    scaling.Read("saw_cooldownP3", sawCoolDownP3);
    scaling.Read("saw_speed", sawSpeed);
    scaling.Read("eb_cooldownp1", ebCoolDownP1);
    scaling.Read("eb_cooldownp3", ebCoolDownP3);
}

// The attacks are started, not awaited: this coroutine ends at once and leaves them running.
Coroutine MegaSawBehavior::Phase1Action() {
    co_await OpenPhase();
    StartCoroutine(Attack2(2));
    StartCoroutine(Attack4(ebCoolDownP1));
}

Coroutine MegaSawBehavior::Phase2Action() {
    co_await OpenPhase();
    StartCoroutine(Attack1(sawCoolDownP2));
    StartCoroutine(Attack2(5));
    StartCoroutine(Attack3(2));
}

Coroutine MegaSawBehavior::Phase3Action() {
    co_await OpenPhase();
    StartCoroutine(Attack1(sawCoolDownP3));
    StartCoroutine(Attack3(2));
    StartCoroutine(Attack4(ebCoolDownP3));
}

// Attacks

// The transformation announces the first throw of a phase.
Coroutine MegaSawBehavior::Attack1(float coolDown) {
    // The clip's length is looked up by name, here "Attack2". It must be the clip that revUpClip
    // plays, or the rev-up would not end on the throw.
    const float revUpTime = animator->Length("Attack" + std::to_string(revUpClip));
    for (;;) {
        const Vec2 from = sawShootPoint->WorldPosition();
        SpawnBossBullet<Bullet>("BouncingSaw", from)->Setup(DirectionToShip(from), sawSpeed, enemyShotDamage);
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = throwClip});
        InGameSound::Instance()->BossClawThrough();
        // The two waits add up to the cool-down: with 4 s and a rev-up of 1 s, the clip starts
        // after 3 s and the next saw flies at 4 s. The cool-down has to be longer than the clip.
        co_await Seconds{coolDown - revUpTime};
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = revUpClip});
        InGameSound::Instance()->MiniBossCharge();
        co_await Seconds{revUpTime};
    }
}

Coroutine MegaSawBehavior::Attack2(float coolDown) {
    // Gun 0, gun 1, then both; turn 3 gives 3 % 3 = 0 and starts over.
    const std::vector<size_t> rotation[] = {{0}, {1}, {0, 1}};
    for (size_t turn = 0;; ++turn) {
        // Awaited to the end of the burst, so the cool-down counts from the last shot and a gun is
        // never charged while it still fires.
        co_await ShootCharged(rotation[turn % std::size(rotation)]);
        co_await Seconds{coolDown};
    }
}

// The indices are taken by value, so the list lives in the coroutine's own frame and outlasts its
// waits.
Coroutine MegaSawBehavior::ShootCharged(std::vector<size_t> gunIndices) {
    for (size_t index : gunIndices) attack2ChargeEffects[index]->Play();
    co_await Seconds{chargeTime};
    for (size_t index : gunIndices) {
        attack2ChargeEffects[index]->Stop();
        randomShots[index]->Fire();
        randomShots[index]->GetNode()->GetInChildren<Muzzle>()->Flash();
    }
    // A local of the coroutine, so it lives until the wait below has seen both guns fall silent.
    LoopingSound sound(&InGameSound::BossBulletSmall);
    co_await Until{[this] { return std::ranges::none_of(randomShots, GunIsShooting); }};
}

Coroutine MegaSawBehavior::Attack3(float coolDown) {
    for (;;) {
        // The rockets go one after another. Each takes 0.5 s of charge and 0.25 s of pause, so
        // four take 3 s, and with a cool-down of 2 s a new round begins every 5 s.
        for (size_t index = 0; index < rocketShootPoints.size(); ++index) {
            attack3ChargeEffects[index]->Play();
            co_await Seconds{chargeTime};
            attack3ChargeEffects[index]->Stop();
            // Flash supplies the spawn position as well, which ties the rocket to the muzzle that
            // lights up.
            SpawnBossBullet<DiveMissile>("MegaSawMissile", rocketShootPoints[index]->Flash())->ShootAtShip({0, -1});
            InGameSound::Instance()->RocketLaunch();
            co_await Seconds{rocketPause};
        }
        co_await Seconds{coolDown};
    }
}

Coroutine MegaSawBehavior::Attack4(float coolDown) {
    for (;;) {
        // The same point may come up twice in a row.
        Particles* charge = Random::gameplay.Pick(energyBlastShootPoints);
        co_await Charge(charge);
        // The position is read after the charge, so the orb appears where the effect is now, even
        // if the boss has moved meanwhile.
        SpawnBossBullet<Bullet>("MegaSawBlastBullet", charge->GetNode()->WorldPosition())
            ->Setup({0, -1}, blastSpeed, enemyShotDamage);
        InGameSound::Instance()->BossBulletMedium();
        co_await Seconds{coolDown};
    }
}
