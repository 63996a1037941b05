/*
 * Directs a boss that shoots while it flies and later breaks off to dive. Phase1 is the scheduler:
 * at fixed intervals it reads the flags in life and starts a dive or a burst as a coroutine of its
 * own, while homing missiles run in a separate loop. An attack clears its flag when it starts and
 * sets it again after its cooldown, so canShoot and canDive work as locks. CheckChangeStatus first
 * unlocks the dives in the second stage. A dive takes over the node's movement, crosses the screen
 * several times and returns to basePos, where the flight starts again.
 */
#include "game/battle/effects/warning_line.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/heat_seeking_missile.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/miniboss_behavior.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float decisionInterval = 2;   // s between choosing attacks
constexpr int burstShots = 6, pulsesPerShot = 4;
constexpr float burstCoolDown = 0.1f, missileCoolDown = 4, diveCoolDown = 10;   // s

constexpr int divesPerSeries = 4, bombsPerDive = 5;
constexpr float diveReach = 15;   // units from the center of the screen
constexpr float bombRadius = 2;   // units
constexpr Vec2 divePoints[] = {{0, 10.55f}, {-3.73f, 10.42f}, {-6.24f, 9.55f}, {3.64f, 10.47f}, {5.95f, 9.23f}};

}   // namespace

class SuperDiver : public MiniBoss {
    PROPERTIES(MiniBoss)
};
COMPONENT(SuperDiver)

// Circles while it fires aimed bursts and pairs of homing missiles. Once damaged, it also dives across the screen and
// leaves a trail of bombs.
class SuperDiverBehavior : public MinibossBehavior {
public:
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override {
        BossScaling scaling("SuperDiver", difficultScaling, difficulty);
        scaling.Read("as_bulletspeed", mGun->bulletSpeed);
        scaling.Read("as_cooldown", mGunCoolDown);
        scaling.Read("tm_speed", tmSpeed);
        scaling.Read("tm_rotate", tmRotate);
        scaling.Read("dive_divetime", diveTime);
        scaling.Read("aoe_delay", aoeExplodeDelay);
    }

    void StartNewPhase() override {
        life = {};
        // Taken before StartPhase can set the boss in motion; a series of dives ends here, so the
        // flight restarts from the same place.
        life.basePos = Position();
        StartPhase();
        StartCoroutine(Phase1());
        StartCoroutine(CheckChangeStatus());
    }

    void PhaseEnd() override {
        MinibossBehavior::PhaseEnd();
        particleCharge->SetActive(false);
    }

private:
    void StartMoving() override { MoveFlight(); }

    Coroutine Phase1() {
        co_await Seconds{1};
        StartCoroutine(ShootHomingMissiles());
        for (;;) {
            // A dive waits for a running burst, but in hard mode a burst may start during a dive.
            if (life.canDive && !life.isShooting) StartCoroutine(AttackDive());
            const bool isFree = !life.isDiving || GameController::Instance()->isHardMode();
            if (life.canShoot && isFree) StartCoroutine(AttackLockBullet());
            co_await Seconds{decisionInterval};
        }
    }

    Coroutine CheckChangeStatus() {
        co_await WaitForSecondStage();
        // Cuts a running burst short after its current shot, so that the first dive needn't wait
        // for the rest.
        life.shotsLeft = 0;
        life.canDive = true;
    }

    Coroutine AttackLockBullet() {
        life.canShoot = false;
        life.isShooting = true;
        life.shotsLeft = burstShots;
        // Tell and pulses together take mGunCoolDown, so at 1.5 s six shots last 9 s. canShoot
        // returns at 9.1 s, and Phase1, which looks every 2 s, can start the next burst 10 s after
        // this one began.
        while (life.shotsLeft-- > 0) {
            if (!life.isDiving) co_await Announce(1);
            else co_await Seconds{tellTime};   // the dive's clip keeps playing
            mGun->Fire();
            InGameSound::Instance()->MiniBossShootMedium();
            for (int pulse = 0; pulse < pulsesPerShot; ++pulse) {
                particleGun->Play();
                co_await Seconds{(mGunCoolDown - tellTime) / pulsesPerShot};
            }
        }
        life.isShooting = false;
        co_await Seconds{burstCoolDown};
        life.canShoot = true;
    }

    Coroutine ShootHomingMissiles() {
        for (;;) {
            co_await Until{[this] { return !life.isDiving && baseEnemy->inScreen; }};
            missileCharge->Play();
            co_await Seconds{tellTime};
            const auto spread = static_cast<float>(Random::gameplay.Int(25, 45));
            for (float angle : {spread, -spread}) LaunchMissile(angle);
            InGameSound::Instance()->RocketLaunch();
            co_await Seconds{missileCoolDown - tellTime};
        }
    }

    void LaunchMissile(float angle) {
        auto* missile = dynamic_cast<HeatSeekingMissile*>(Pooling::Instance().SpawnBullet("HomingMissile"));
        // The cast gives null for a failed spawn as well as for a bullet of another type.
        if (!missile) return;
        missile->GetNode()->SetWorldPosition(Position());
        missile->SetSpeed(tmSpeed);
        missile->SetRotateSpeed(tmRotate);
        missile->ShootAtShip(DirectionToShip(Position()).Rotated(angle));
        GameController::Instance()->AddEnemyBullet(missile);
    }

    Coroutine AttackDive() {
        life.canDive = false;
        life.isDiving = true;
        // Five points are added and four taken per series, so the list can't run empty: it starts
        // a series with 5, then 6, then 7.
        life.startPoints.insert(life.startPoints.end(), std::begin(divePoints), std::end(divePoints));
        // A tween still running on the node would move or turn it against the dive.
        Tweens::StopAll(*GetNode());
        co_await TweenLocalRotation(GetNode(), Facing(ToShip()), 0.3f);
        particleCharge->SetActive(true);
        InGameSound::Instance()->MiniBossCharge();
        co_await Seconds{0.75f};
        baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 1, .looping = true, .hasStartAnimation = true});
        for (int dive = 0; dive < divesPerSeries; ++dive) {
            co_await Dive();
            // The next dive starts from here. After the last one, it is where the return to
            // basePos begins.
            GetNode()->SetWorldPosition(TakeStartPoint(dive == 0));
            GetNode()->SetLocalRotation(0);
        }
        baseEnemy->ExitActionLoop();
        co_await MoveToBasePos();
        // Bursts and missiles may resume now; only the next dive waits for the cooldown.
        life.isDiving = false;
        co_await Seconds{diveCoolDown};
        life.canDive = true;
    }

    Coroutine Dive() {
        // The direction is seen from the boss, but the distance is measured from the center of the
        // screen: from (0, 10) with the ship at (0, -5), the target is (0, -15). It is fixed
        // before the warning, so the dive keeps to the line shown even if the ship moves.
        const Vec2 target = DirectionToShip(Position()) * diveReach;
        TweenLocalRotation(GetNode(), Facing(target - Position()), 0.2f);
        InGameSound::Instance()->MiniBossDive();
        aoeWarning->Warn(Position(), target, 0.6f, 0.75f);
        co_await Seconds{0.75f};
        particleCharge->SetActive(true);
        StartCoroutine(RandomAOEExplode());
        co_await TweenWorldPosition(GetNode(), target, diveTime);
        particleCharge->SetActive(false);
    }

    Vec2 TakeStartPoint(bool oldest) {
        std::vector<Vec2>& points = life.startPoints;
        // The first point of a series is the front one, left over from the series before if there
        // was one; the others are random.
        const auto chosen = points.begin() + (oldest ? 0 : Random::gameplay.Int(0, static_cast<int>(points.size())));
        // Copied first, since erasing invalidates the iterator.
        const Vec2 point = *chosen;
        points.erase(chosen);
        return point;
    }

    Coroutine RandomAOEExplode() {
        // The bombs appear 0.2, 0.28, 0.36, 0.44 and 0.52 s into the dive. Each point is picked
        // before its wait, around a position that the boss has left by the time the bomb appears.
        for (int bomb = 0; bomb < bombsPerDive; ++bomb) {
            const std::vector<Vec2> ring = FivePointRing(Position(), bombRadius);
            const Vec2 point = Random::gameplay.Pick(ring);
            co_await Seconds{bomb == 0 ? 0.2f : 0.08f};
            CreateBoomBullet(point, aoeExplodeDelay);
        }
    }

    Coroutine MoveToBasePos() {
        GetNode()->SetLocalRotation(Facing(life.basePos - Position()));
        co_await TweenWorldPosition(GetNode(), life.basePos, 1);
        // Upright at once for the flight, but not to the eye.
        Node* body = animator->GetNode();
        body->SetLocalRotation(GetNode()->LocalRotation());
        GetNode()->SetLocalRotation(0);
        TweenLocalRotation(body, 0, 0.2f);
        StartMoving();
    }

    // StartNewPhase replaces the whole struct, so a field added here is reset to its default as
    // well.
    struct LifeState {
        bool canShoot = true, isShooting = false, canDive = false, isDiving = false;
        int shotsLeft = 0;
        Vec2 basePos;
        std::vector<Vec2> startPoints;   // above the screen, still unused
    } life;

    Gun* mGun = nullptr;
    Particles *particleGun = nullptr, *missileCharge = nullptr;
    Node* particleCharge = nullptr;
    WarningLine* aoeWarning = nullptr;
    float mGunCoolDown = 1.5f, diveTime = 2, aoeExplodeDelay = 1.25f;   // s
    float tmSpeed = 6, tmRotate = 50;                                   // of the missiles: units/s, degrees/s
    PROPERTIES(MinibossBehavior, mGun, particleGun, missileCharge, particleCharge, aoeWarning)
};
COMPONENT(SuperDiverBehavior)
