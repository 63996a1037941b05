/*
 * Runs a tank miniboss as a set of timed coroutines. A loop wakes at a fixed interval and starts
 * the attacks that are free to run, judging by the handles and flags in `life`. CheckChangeStatus
 * lets this loop run without the laser first, then replaces it with one that may use it once the
 * second stage is reached. The laser turns a pivot, warns, burns and sweeps; meanwhile it holds
 * back volleys but not bombs. The body is a separate component, whose shield only changes how
 * contacts are handled.
 */
#include "game/battle/effects/warning_line.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/bullet.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/miniboss_behavior.h"
#include "game/core/in_game_sound.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float decisionInterval = 2.5f;   // s between choosing attacks
constexpr int volleyShots = 6, bombs = 5;
constexpr size_t aimedBomb = 1;                                       // the second falls on the ship
constexpr float shotInterval = 1.1f, volleyCoolDown = 0.1f;           // s
constexpr float laserAimTime = 1, laserTime = 2, laserCoolDown = 7;   // s
constexpr float firstSweepSpeed = 35, sweepAngle = 45;                // degrees/s, degrees

}   // namespace

// While its shield is up, shots that touch its body are used up harmlessly.
class SuperTank : public MiniBoss {
public:
    void UseShield() { useShield = true; }
    void EndUseShield() { useShield = false; }

    void OnContactBegin(const Contact& contact) override {
        // With the shield up the base handler is skipped altogether, so contacts with anything but
        // a bullet are ignored.
        if (!useShield) return MiniBoss::OnContactBegin(contact);
        if (auto* bullet = contact.other->Get<Bullet>()) bullet->HitEnemy(this);
    }

private:
    bool useShield = false;
    METHODS(UseShield, EndUseShield)
    PROPERTIES(MiniBoss)
};
COMPONENT(SuperTank)

// Fires slow aimed volleys and drops bombs around the ship. Once damaged, it adds a laser that sweeps towards the side to
// which the ship has fled.
class SuperTankBehavior : public MinibossBehavior {
public:
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override {
        BossScaling scaling("SuperTank", difficultScaling, difficulty);
        // A missing entry leaves the field as it was, so defaults such as the 10 s between bomb
        // runs serve as fallbacks.
        scaling.Read("as_bulletspeed", mGun->bulletSpeed);
        scaling.Read("laser_rotationaccel", laserRotationAccel);
        scaling.Read("aoe_cooldown", coolDownAttackAoe);
    }

    void StartNewPhase() override {
        life = {};
        StartPhase();
        // The inner call starts the first loop, and its handle goes to the coroutine that will
        // later stop it.
        StartCoroutine(CheckChangeStatus(StartCoroutine(ChooseAttacks(1))));
    }

    void LateUpdate() override {
        for (Node* part : turretParts) part->SetLocalRotation(spGun->LocalRotation());
    }

private:
    void StartMoving() override { MoveFlight(); }

    Coroutine CheckChangeStatus(CoroutineHandle firstStage) {
        co_await Seconds{2};
        co_await WaitForSecondStage();
        // This stops the deciding loop. The handles of the attacks are kept in `life`, so the next
        // loop can tell whether a volley or bomb run is still going before it starts another.
        firstStage.Stop();
        // Set before the new loop starts, whose zero delay makes the laser its first choice.
        life.canFireLaser = true;
        co_await ChooseAttacks(0);
    }

    Coroutine ChooseAttacks(float delay) {
        if (delay > 0) co_await Seconds{delay};
        for (;;) {
            CheckLaerShooting();
            // Attacks start only on a tick of this loop. If the tell lasts tellTime, a volley
            // takes 6 * 1.1 + 0.1 = 6.7 s, so one begun at 0 s is followed by the next at 7.5 s.
            if (!life.volley.IsRunning() && !life.isFiringLaser) life.volley = StartCoroutine(AttackLockBullet());
            if (!life.bombing.IsRunning()) life.bombing = StartCoroutine(AttackAoe());
            co_await Seconds{decisionInterval};
        }
    }

    // Fires the laser if it is ready, cutting a volley short.
    void CheckLaerShooting() {
        if (!life.canFireLaser || dead) return;
        life.volley.Stop();
        StartCoroutine(AttackLazer());
    }

    Coroutine AttackLockBullet() {
        for (int shot = 0; shot < volleyShots; ++shot) {
            co_await Announce(1);
            InGameSound::Instance()->MiniBossShootMedium();
            mGun->Fire();
            paticalGun->Play();
            // The tell counts as part of the interval, so tellTime has to stay below shotInterval.
            co_await Seconds{shotInterval - tellTime};
        }
        co_await Seconds{volleyCoolDown};
    }

    Coroutine AttackAoe() {
        co_await DropBombs(bombs, aoeWarning, aimedBomb);
        co_await Seconds{coolDownAttackAoe};
    }

    Coroutine AttackLazer() {
        life.canFireLaser = false;
        life.isFiringLaser = true;
        InGameSound::Instance()->MiniBossCharge();
        // The direction is taken once, as the turn begins, so the beam points to where the ship
        // was laserAimTime earlier.
        co_await RotateTo(spGun, Facing(ToShip()), laserAimTime);
        baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 1, .looping = true, .hasFinishAnimation = true});
        FireLaser(lazerGun, laserAimTime, laserTime, &InGameSound::MiniBossLaser);
        // Sampled after the turn, so the side of the sweep depends on how the ship moves during
        // the warning.
        const Vec2 aimedPoint = GameController::ShipPosition();
        co_await Seconds{laserAimTime};
        co_await ForwardLazerFollowShip(aimedPoint);
        baseEnemy->ExitActionLoop();
        // Volleys may resume from here on, while the laser stays barred for its cool-down.
        life.isFiringLaser = false;
        co_await Seconds{laserCoolDown};
        life.canFireLaser = true;
    }

    Coroutine ForwardLazerFollowShip(Vec2 aimedPoint) {
        const Vec2 aim = aimedPoint - Position();
        // With the aim at -90 degrees and the ship now at -80, the difference is 10 and the sweep
        // turns by positive angles. A ship that hasn't moved gives 0, which also counts as
        // positive.
        const float side = WrapAngle(ToShip().Angle() - aim.Angle()) < 0 ? -1 : 1;
        // Even without acceleration, 45 degrees at 35 degrees/s take about 1.3 s, which is within
        // the 2 s of laserTime. The beam is then cancelled early.
        for (float speed = firstSweepSpeed, swept = 0; swept < sweepAngle;) {
            speed += laserRotationAccel * Time::Delta() / Time::frame;   // not while paused
            swept += speed * Time::Delta();
            spGun->SetLocalRotation(spGun->LocalRotation() + side * speed * Time::Delta());
            co_await NextFrame{};
        }
        lazerGun->CancelLaser();
        co_await Seconds{0.2f};
        // Not awaited, so the boss leaves its firing animation while the pivot is still turning
        // back.
        RotateTo(spGun, 0, 0.3f);
    }

    struct LifeState {
        bool canFireLaser = false, isFiringLaser = false;
        CoroutineHandle volley, bombing;   // each includes its cool-down
    } life;

    Gun* mGun = nullptr;
    Particles* paticalGun = nullptr;
    LaserBeam* lazerGun = nullptr;
    Node* spGun = nullptr;            // the pivot that aims the beam
    std::vector<Node*> turretParts;   // these turn with it
    WarningLine* aoeWarning = nullptr;
    float coolDownAttackAoe = 10;   // s
    float laserRotationAccel = 1;   // degrees/s, gained in each frame
    METHODS(CheckLaerShooting)
    PROPERTIES(MinibossBehavior, mGun, paticalGun, lazerGun, spGun, turretParts, aoeWarning)
};
COMPONENT(SuperTankBehavior)
