#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/heat_seeking_missile.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/muzzle.h"
#include "game/bosses/scaled/transforming_boss.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"

namespace {

constexpr float chargeTime = 1;   // s, before a fan
constexpr int laserVolleys = 3;
constexpr float burnTime = 0.25f;        // s, of a laser volley
constexpr float relaxTime = 0.4f;        // s, for the lasers to point down again
constexpr float eggInterval = 0.2f;      // s
constexpr float eggFloor = 0.5f;         // units below the screen
constexpr float rocketInterval = 0.5f;   // s

}   // namespace

// Thrown up out of the screen, it falls back through it faster than a bullet flies.
class BulletRoachEgg : public BossBullet {
public:
    // `speed` is the upward speed; sideways it drifts at `direction.x` units/s.
    void Setup(Vec2 direction, float speed, float damage) override {
        this->damage = damage;
        velocity = {direction.x, speed};
        fallSpeed = std::max(speed, maxSpeed);
        rotateSpeed = static_cast<float>(Random::gameplay.Int(120, 180) * (direction.x < 0 ? 1 : -1));
    }

    void FixedUpdate() override {
        Node* egg = GetNode();
        egg->SetWorldPosition(egg->WorldPosition() + velocity * Time::step);
        egg->SetLocalRotation(egg->LocalRotation() + rotateSpeed * Time::step);
        velocity.y = std::max(velocity.y - acceleration * Time::step, -fallSpeed);
        if (egg->WorldPosition().y < Static::MinY() - eggFloor) GameController::Instance()->RemoveEnemyBullet(this);
    }
    void OnBecameInvisible() override {}

private:
    float acceleration = 6;   // units/s², downwards
    float maxSpeed = 10;      // units/s; it falls no slower than it was thrown
    Vec2 velocity;
    float fallSpeed = 0, rotateSpeed = 0;   // units/s, degrees/s
    PROPERTIES(BossBullet, acceleration, maxSpeed)
};

class RoachRocket : public HomingMissile {
    PROPERTIES(HomingMissile)
};

class BossRoach : public Boss {
    PROPERTIES(Boss)
};

// The cockroach boss: spits fans and crosses two lasers on the ship, later rains eggs, and at last adds homing rockets.
// Its attacks don't wait for each other.
class RoachBehavior : public TransformingBossBehavior {
public:
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override;
    void PhaseEnd() override;

    void Validate(Reader& reader) const override;

private:
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;

    Coroutine Attack1(float coolDown);                    // fans
    Coroutine Attack2(float coolDown);                    // lasers
    Coroutine Attack3(float coolDown, int fragCount);     // eggs
    Coroutine Attack4(float coolDown, int rocketCount);   // rockets
    Coroutine ShootLasers(Vec2 target);
    void RelaxLasers();

    Gun* nwayLockOnShot = nullptr;
    Muzzle* fanMuzzle = nullptr;
    Particles* attack1Charge = nullptr;
    Animator* mouth = nullptr;                                       // moves the jaws while the body's clip goes on
    std::vector<LaserBeam*> lasers;                                  // each is the child of a turret
    std::vector<Muzzle*> fragSpawnLocations, rocketSpawnLocations;   // left, right

    std::array<float, 3> attack1CoolDowns{3, 3, 3};                      // s, by phase
    float twinlaserWarningTime = 0.5f, twinlaserVolleyCooldown = 0.5f;   // s
    int fragrainBulletAmount = 20;
    float rocketRotateSpeed = 50;   // degrees/s
    PROPERTIES(TransformingBossBehavior, nwayLockOnShot, fanMuzzle, attack1Charge, mouth, lasers, fragSpawnLocations,
               rocketSpawnLocations)
};

COMPONENT(BulletRoachEgg)
COMPONENT(RoachRocket)
COMPONENT(BossRoach)
COMPONENT(RoachBehavior)

// The fight

void RoachBehavior::Validate(Reader& reader) const {
    TransformingBossBehavior::Validate(reader);
    if (fragSpawnLocations.size() != 2 || rocketSpawnLocations.size() != 2)
        reader.Error("needs two launch points in each list");
}

void RoachBehavior::SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) {
    BossScaling scaling("Roach", difficultScaling, difficulty);
    scaling.Read("spreadbullet_cooldownP1", attack1CoolDowns[0]);
    scaling.Read("spreadbullet_cooldownP2", attack1CoolDowns[1]);
    scaling.Read("spreadbullet_cooldownP3", attack1CoolDowns[2]);
    scaling.Read("twinlaser_warningtime", twinlaserWarningTime);
    scaling.Read("twinlaser_volleycooldown", twinlaserVolleyCooldown);
    scaling.Read("fragrain_bulletamount", fragrainBulletAmount);
    scaling.Read("rocket_rotatespeed", rocketRotateSpeed);
}

Coroutine RoachBehavior::Phase1Action() {
    co_await OpenPhase();
    StartCoroutine(Attack1(attack1CoolDowns[0]));
    StartCoroutine(Attack2(2));
}

Coroutine RoachBehavior::Phase2Action() {
    co_await OpenPhase();
    co_await Seconds{1};
    StartCoroutine(Attack1(attack1CoolDowns[1]));
    StartCoroutine(Attack2(3));
    StartCoroutine(Attack3(4, fragrainBulletAmount));
}

Coroutine RoachBehavior::Phase3Action() {
    co_await OpenPhase();
    co_await Seconds{1};
    StartCoroutine(Attack1(attack1CoolDowns[2]));
    StartCoroutine(Attack2(3));
    StartCoroutine(Attack3(5, fragrainBulletAmount));
    StartCoroutine(Attack4(2, 6));
}

void RoachBehavior::PhaseEnd() {
    TransformingBossBehavior::PhaseEnd();
    mouth->Play("Idle");
    RelaxLasers();
}

// Attacks

Coroutine RoachBehavior::Attack1(float coolDown) {
    for (;;) {
        mouth->Play("Spit");
        attack1Charge->Play();
        co_await Seconds{chargeTime};
        nwayLockOnShot->Fire();
        fanMuzzle->Flash();
        InGameSound::Instance()->BossBulletMedium();
        co_await Seconds{coolDown};
    }
}

Coroutine RoachBehavior::Attack2(float coolDown) {
    for (;;) {
        co_await Seconds{coolDown};
        for (int volley = 0; volley < laserVolleys; ++volley) {
            co_await ShootLasers(GameController::ShipPosition());
            co_await Seconds{twinlaserVolleyCooldown};
        }
        RelaxLasers();
    }
}

// The beams stay crossed on `target` while the boss swings.
Coroutine RoachBehavior::ShootLasers(Vec2 target) {
    for (LaserBeam* laser : lasers) laser->ShootLaser(LaserBeam::untilCancelled, true, twinlaserWarningTime);
    for (float left = twinlaserWarningTime + burnTime; left > 0; left -= Time::Delta()) {
        for (LaserBeam* laser : lasers) Static::LookAtDirection2DPlus90(*laser->GetNode()->Parent(), target);
        co_await NextFrame{};
    }
    for (LaserBeam* laser : lasers) laser->CancelLaser();
}

void RoachBehavior::RelaxLasers() {
    for (LaserBeam* laser : lasers) RotateToHour(laser->GetNode()->Parent(), 6, relaxTime);
}

Coroutine RoachBehavior::Attack3(float coolDown, int fragCount) {
    Random& random = Random::gameplay;
    for (;;) {
        co_await Seconds{coolDown};
        baseEnemy->PlayAnimationState(
            AnimatorState::Attack,
            {.index = 1, .looping = true, .hasFinishAnimation = true, .hasStartAnimation = true});
        bool isLeft = random.Chance(0.5f);
        for (int egg = 0; egg < fragCount; ++egg, isLeft = !isLeft) {
            const auto outwards = static_cast<float>(random.Int(-20, 90));   // degrees
            const float speed = static_cast<float>(random.Int(70, 90)) / 10;
            SpawnBossBullet<BulletRoachEgg>("RoachEgg", fragSpawnLocations[isLeft ? 0 : 1]->Flash())
                ->Setup(Vec2{0, 1}.Rotated(isLeft ? outwards : -outwards), speed, enemyShotDamage);
            InGameSound::Instance()->EnemyShoot();
            co_await Seconds{eggInterval};
        }
        baseEnemy->ExitAttackLoop();
    }
}

Coroutine RoachBehavior::Attack4(float coolDown, int rocketCount) {
    for (;;) {
        co_await Seconds{coolDown};
        bool isLeft = Random::gameplay.Chance(0.5f);
        for (int index = 0; index < rocketCount; ++index, isLeft = !isLeft) {
            auto* rocket = SpawnBossBullet<RoachRocket>("RoachRocket", rocketSpawnLocations[isLeft ? 0 : 1]->Flash());
            rocket->SetRotateSpeed(rocketRotateSpeed);
            rocket->ShootAtShip({0, -1});
            InGameSound::Instance()->RocketLaunch();
            co_await Seconds{rocketInterval};
        }
    }
}
