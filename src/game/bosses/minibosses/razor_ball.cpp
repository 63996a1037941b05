/*
 * Moves a spinning ball around the screen while it fires bursts from the guns around its body.
 * Fight directs it: one coroutine for movement and one for shooting run side by side until the
 * second stage, when both are stopped and started again with other values, after a break in which
 * the body swells. SetRadius keeps body and collider in step, and StartMove reads that radius as
 * it sets off. The spin is separate from the movement: FixedUpdate turns the body by
 * speedRotation, which a tween and Fight change.
 */
#include "game/battle/projectiles/aiming.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/bouncing_ball.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/miniboss_behavior.h"
#include "game/core/in_game_sound.h"
#include "platform/collision/collider.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float spinSpeed = 200, spinUpTime = 0.5f;   // degrees/s, s
constexpr int volleysPerBurst = 4;
constexpr float grownRadius = 1.44f;   // units; it starts at 1
// The swelling takes the first half; moving, shooting and the faster spin wait for the whole of
// it.
constexpr float growTime = 3;          // s
constexpr float angrySpin = 1.5f;      // times as fast

}   // namespace

class RazorBall : public MiniBoss {
    PROPERTIES(MiniBoss)
};
COMPONENT(RazorBall)

// A spinning saw that bounces around the screen and sprays shots. At half health it stops, grows and comes back faster.
class RazorBallBehavior : public MinibossBehavior {
public:
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override {
        BossScaling scaling("RazorBall", difficultScaling, difficulty);
        scaling.Read("ars_cooldown", aroundShootingCoolDown);
        scaling.Read("speedmove1", speedMove1);
        scaling.Read("speedmove2", speedMove2);
    }

    void StartNewPhase() override {
        StartPhase();
        TweenValue(this, 0, spinSpeed, spinUpTime, [this](float speed) { speedRotation = speed; });
        StartCoroutine(Fight());
    }

    void PhaseEnd() override {
        MinibossBehavior::PhaseEnd();
        // The phase may end during the tell, while the glow is on.
        gunGlow->SetActive(false);
    }

    void TakeDamage(float) override {}

    // An aimed shot from the eye and a halt of the spin, neither of which the fight uses.
    Coroutine StartCenterShooting(float coolDown) {
        for (;;) {
            fx_charge->Play();
            InGameSound::Instance()->MiniBossCharge();
            co_await Seconds{1.2f};
            centerGun->Fire();
            InGameSound::Instance()->MiniBossShootMedium();
            co_await Seconds{coolDown};
        }
    }
    void StopRotation() {
        TweenLocalRotationBy(objBody, -objBody->LocalRotation(), std::exchange(speedRotation, 0) * Time::step);
    }

    void OnSpawn() override {
        MinibossBehavior::OnSpawn();
        // Undoes the spin and growth of an earlier fight, which would otherwise carry over to the
        // next spawn.
        speedRotation = 0;
        SetRadius(1);
    }
    void FixedUpdate() override { objBody->SetLocalRotation(objBody->LocalRotation() - speedRotation * Time::step); }
    void LateUpdate() override { eye->SetWorldRotation(0); }

private:
    void StartMoving() override {}
    void ReportKill() override {}

    void SetRadius(float radius) {
        cirCollider->radius = radius;
        objBody->SetLocalScale({radius, radius});
    }

    Coroutine Fight() {
        CoroutineHandle move = StartCoroutine(StartMove(speedMove1, 2));
        CoroutineHandle shooting = StartCoroutine(StartAroundShooting(0.2f, 0.5f));
        co_await WaitForSecondStage(0.5f);
        // The old loops never end by themselves. Left running, the first would keep setting the
        // position against the new one, and the second would add its own bursts.
        move.Stop();
        shooting.Stop();
        gunGlow->SetActive(false);
        for (Node* trail : arrTrailRender) trail->SetActive(true);
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 1, .looping = true, .hasStartAnimation = true});
        InGameSound::Instance()->MiniBossCharge();
        TweenValue(this, 1, grownRadius, growTime / 2, [this](float radius) { SetRadius(radius); });
        // Both count their delay from here, so they begin as the wait below ends. By then the
        // radius has been at 1.44 for 1.5 s, and the ball bounces at its full size.
        StartCoroutine(StartMove(speedMove2, growTime));
        StartCoroutine(StartAroundShooting(0.3f, growTime));
        co_await Seconds{growTime};
        // From 200 to 300 degrees/s. The spin-up tween has ended by now, so it can't overwrite the
        // new speed.
        speedRotation *= angrySpin;
        SetHitBoxInVulnerable("hitBoxBody", false);
    }

    // It sets off in the ship's direction as seen from the center of the screen.
    Coroutine StartMove(float speed, float delay) {
        co_await Seconds{delay};
        // Position, direction and radius are read after the delay, not when the coroutine is
        // started.
        BouncingBall ball{.position = Position(),
                          .direction = DirectionToShip({}),
                          .speed = speed,
                          .radius = cirCollider->radius,
                          .minBounceAngle = minBounceRad};
        InGameSound::Instance()->MiniBossDive();
        for (;;) {
            co_await NextStep{};
            ball.Advance(Time::step);
            GetNode()->SetWorldPosition(ball.position);
        }
    }

    Coroutine StartAroundShooting(float delayBetween, float firstDelay) {
        // The tell is part of the pause, so the first volley comes firstDelay after the start.
        // With 0.5 s, and 0.2 s between volleys, they fire at 0.5, 0.7, 0.9 and 1.1 s; the pause
        // of 3 s counts from 1.3 s, so the next burst begins at 4.3 s.
        for (float pause = firstDelay;; pause = aroundShootingCoolDown) {
            co_await Seconds{pause - tellTime};
            gunGlow->SetActive(true);
            co_await Seconds{tellTime};
            gunGlow->SetActive(false);
            for (int volley = 0; volley < volleysPerBurst; ++volley) {
                for (Gun* gun : aroundGuns) gun->Fire();
                InGameSound::Instance()->MiniBossShootSmall();
                co_await Seconds{delayBetween};
            }
        }
    }

    float speedRotation = 0;   // degrees/s, clockwise

    Node *objBody = nullptr, *eye = nullptr, *gunGlow = nullptr;
    CircleCollider* cirCollider = nullptr;
    std::vector<Gun*> aroundGuns;
    Gun* centerGun = nullptr;
    Particles* fx_charge = nullptr;
    std::vector<Node*> arrTrailRender;
    float minBounceRad = 30;                // degrees
    float speedMove1 = 3, speedMove2 = 4;   // units/s
    float aroundShootingCoolDown = 3;       // s
    PROPERTIES(MinibossBehavior, objBody, eye, gunGlow, cirCollider, aroundGuns, centerGun, fx_charge, arrTrailRender,
               minBounceRad)
};
COMPONENT(RazorBallBehavior)
