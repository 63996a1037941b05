/*
 * Runs the attacks as separate endless loops that keep out of each other's way through the flags
 * in state. A dive clears canShot, which both gun loops poll and test again before firing; the
 * lasers set isLazerActive, which makes a dive skip its turn; isMoving lets only one movement run
 * at a time. BeginAttacks starts the loops with the phase's tuning, and phase 3 adds the lasers.
 * Dives and later phases return to posInit, the place where the behaviour started.
 */
#include "game/battle/effects/warning_line.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/mob_behavior.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"
#include "platform/graphics/particles.h"

namespace {

struct PhaseTuning {
    int spreadBullets;
    float minSpreadSpeed, maxSpreadSpeed;   // units/s
    int straightVolleys;
    float straightCoolDown;   // s
    float firstDive;          // s into the phase
};
// One row per phase, picked by currentPhaseIndex. attack1CoolDowns is read with the same index, so
// both need an entry for each phase.
constexpr PhaseTuning phaseTunings[] = {{20, 5, 7, 2, 7, 2}, {25, 6, 8.2f, 3, 3.6f, 1}, {25, 6, 8.2f, 4, 3, 3}};

constexpr float homingTime = 2;                           // s, back to its place after a stun
constexpr float windUpTime = 0.5f;                        // s before each shot
constexpr float gunPollTime = 0.1f;                       // s
constexpr float spreadAcceleration = -1;                  // units/s²
constexpr float laserWarning = 1, laserDuration = 1.5f;   // s
constexpr float laserHoldsSpread = 2;                     // s
constexpr float diveCoolDown = 8;                         // s, from the start of a dive
constexpr float shotHoldsDive = 1;                        // s
constexpr float silentReturnShare = 0.75f;                // of the way back from a dive, without shots
constexpr float settleTime = 0.05f;                       // s between two moves
constexpr float diveWarningWidth = 1.5f;                  // units
constexpr float diveWarningOverlap = 0.8f;                // s that the warning lasts into the dive

}   // namespace

class Olipedra : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(Olipedra)

// The centipede: spread shots, straight shots, twin lasers, and dives at the ship. No gun fires and no laser starts
// during a dive, and no dive starts while the lasers burn.
class OlipedraBehaviour : public MobBehavior {
public:
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override;
    void StartBehavior() override;

private:
    void StartMoving() override;
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;
    void BeginAttacks();

    Coroutine Attack1(PhaseTuning tuning, float coolDown);   // a spread shot
    Coroutine Attack2(PhaseTuning tuning);                   // straight shots
    Coroutine Attack3();                                     // lasers
    Coroutine Attack4();                                     // dives
    Coroutine WaitForGuns();
    Coroutine FireLasers();
    Coroutine DiveAt(Vec2 target);

    void StartSwing();
    void StopSwing();

    // Replaced as a whole when the behaviour starts and at the start of phases 2 and 3, so a new
    // flag needs a default that suits a boss at rest.
    struct PhaseState {
        bool canShot = true, isLazerActive = false;
        bool isDiveActive = false;   // on the way out
        bool isMoving = false;       // swinging, or on either leg of a dive
        // Starting at -1 s makes a fresh state count as "no recent shot": even at time 0 the
        // difference is 1, which is not below shotHoldsDive.
        double attack1CurrentTime = -shotHoldsDive, attack2CurrentTime = -shotHoldsDive;   // of the last shot, s
    } state;

    Gun* attackGunMiddle = nullptr;
    std::vector<Gun*> attackGuns;
    std::vector<LaserBeam*> lasers;
    WarningLine* diveWarning = nullptr;
    Particles *attack1Charge = nullptr, *particleSystemAttack1 = nullptr;
    std::vector<Particles*> particleSystemAttack2;

    Vec2 posInit;
    std::array<float, 3> attack1CoolDowns{2.4f, 2.1f, 1.8f};   // by phase, s
    float straightShotBulletSpeed = 10;                        // units/s
    float laserCoolDown = 5, diveTimeDive = 2;                 // s
    PROPERTIES(MobBehavior, attackGunMiddle, attackGuns, lasers, diveWarning, attack1Charge, particleSystemAttack1,
               particleSystemAttack2)
};
COMPONENT(OlipedraBehaviour)

void OlipedraBehaviour::SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) {
    BossScaling scaling("Olipedra", difficultScaling, difficulty);
    scaling.Read("spreadshot_cooldownp1", attack1CoolDowns[0]);
    scaling.Read("spreadshot_cooldownp2", attack1CoolDowns[1]);
    scaling.Read("spreadshot_cooldownp3", attack1CoolDowns[2]);
    scaling.Read("straightshot_speed", straightShotBulletSpeed);
    scaling.Read("laser_cooldown", laserCoolDown);
    scaling.Read("dive_timedive", diveTimeDive);
}

void OlipedraBehaviour::StartBehavior() {
    state = {};
    // Taken before the base class starts anything, while the boss still stands in its place.
    posInit = Position();
    MobBehavior::StartBehavior();
}

void OlipedraBehaviour::StartMoving() {
    StartSwing();
    baseEnemy->Bob(true, false);
}

// Two moves at once would make the boss jump.
void OlipedraBehaviour::StartSwing() {
    // exchange sets the flag and returns its old value, so a call during a swing or a dive does
    // nothing.
    if (!std::exchange(state.isMoving, true)) bossMovement->StartMovement(BossMovementType::Swing);
}

void OlipedraBehaviour::StopSwing() {
    bossMovement->StopMovement();
    state.isMoving = false;
}

Coroutine OlipedraBehaviour::Phase1Action() {
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 2});
    co_await FinishEntry();
    BeginAttacks();
}

// The last phase may have ended in mid-dive.
Coroutine OlipedraBehaviour::Phase2Action() {
    bossMovement->StopMovement();
    // A dive cut off by the end of the phase would leave canShot false, and WaitForGuns would then
    // never return.
    state = {};
    co_await Stunned();
    // The swing begins only when the boss is back, because both would set its position.
    co_await TweenWorldPosition(GetNode(), posInit, homingTime);
    StartSwing();
    BeginAttacks();
}

Coroutine OlipedraBehaviour::Phase3Action() {
    // Does the whole opening, including BeginAttacks, which reads the current index and so picks
    // the third row. The first lasers follow at once and burn out after 2.5 s, before the first
    // dive at 3 s.
    co_await Phase2Action();
    StartCoroutine(Attack3());
}

void OlipedraBehaviour::BeginAttacks() {
    const auto phase = static_cast<size_t>(currentPhaseIndex);
    const PhaseTuning& tuning = phaseTunings[phase];
    StartPhase();
    StartCoroutine(Attack1(tuning, attack1CoolDowns[phase]));
    StartCoroutine(DelayAction(1, Attack2(tuning)));
    StartCoroutine(DelayAction(tuning.firstDive, Attack4()));
}

Coroutine OlipedraBehaviour::WaitForGuns() {
    while (!state.canShot) co_await Seconds{gunPollTime};
}

Coroutine OlipedraBehaviour::Attack1(PhaseTuning tuning, float coolDown) {
    attackGunMiddle->acceleration = spreadAcceleration;
    // An even fan, such as the 20 bullets of phase 1, has a gap on its axis already. One of 25 has
    // a bullet there and is turned by half the angle between two bullets.
    attackGunMiddle->bulletCount = tuning.spreadBullets;
    // The middle of the fan is too fast to dodge, so a gap is aimed at the ship rather than a bullet.
    attackGunMiddle->baseAngle = tuning.spreadBullets % 2 == 0 ? 0 : attackGunMiddle->angleBetween / 2;
    for (;;) {
        co_await WaitForGuns();
        // Drawn once per shot, so all bullets of a fan share one speed.
        attackGunMiddle->bulletSpeed = Random::gameplay.Float(tuning.minSpreadSpeed, tuning.maxSpreadSpeed);
        co_await Charge(attack1Charge);
        // Attack4 compares this time with the clock to hold back a dive.
        state.attack1CurrentTime = Time::Now();
        // With the lasers on, the shot is put off and charged again so that the second charge ends
        // 2 s from here: an effect of 0.5 s starts after 1.5 s.
        if (state.isLazerActive)
            co_await DelayAction(laserHoldsSpread - attack1Charge->duration, Charge(attack1Charge));
        // A dive may have begun during the charge. The shot is then dropped, not postponed, and
        // the cool-down runs as usual.
        if (state.canShot) {
            particleSystemAttack1->Play();
            attackGunMiddle->Fire();
            InGameSound::Instance()->BossBulletMedium();
        }
        co_await Seconds{0.2f + coolDown};
    }
}

Coroutine OlipedraBehaviour::Attack2(PhaseTuning tuning) {
    for (Gun* gun : attackGuns) gun->bulletSpeed = straightShotBulletSpeed;
    for (;;) {
        co_await WaitForGuns();
        for (int volley = 0; volley < tuning.straightVolleys; ++volley) {
            // Leaves the lasers' looping clip alone. The volley itself is still fired, as only
            // canShot decides that below.
            if (state.canShot && !state.isLazerActive)
                baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 1});
            // A volley takes 0.5 + 0.05 s, so the four of phase 3 take 2.2 s, and with the
            // cool-down of 3 s a round lasts 5.2 s.
            co_await Seconds{windUpTime};
            state.attack2CurrentTime = Time::Now();
            // Tested for each volley: a dive that starts in mid-round silences the rest, but they
            // still count and take their time.
            if (state.canShot) {
                for (Particles* flash : particleSystemAttack2) flash->Play();
                for (Gun* gun : attackGuns) gun->Fire();
                InGameSound::Instance()->BossBulletMedium();
            }
            co_await Seconds{0.05f};
        }
        co_await Seconds{tuning.straightCoolDown};
    }
}

Coroutine OlipedraBehaviour::Attack3() {
    for (;;) {
        // isDiveActive covers the way out only, so lasers may start on the way back. A skipped
        // turn waits for the full cool-down. FireLasers isn't awaited, so the cool-down runs from
        // start to start and must exceed the 2.5 s the lasers need.
        if (!state.isDiveActive) StartCoroutine(FireLasers());
        co_await Seconds{laserCoolDown};
    }
}

Coroutine OlipedraBehaviour::FireLasers() {
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 1, .looping = true, .hasFinishAnimation = true});
    // Set from the warning on, so that no dive starts between the warning and the beam.
    state.isLazerActive = true;
    for (LaserBeam* laser : lasers) FireLaser(laser, laserWarning, laserDuration, &InGameSound::MiniBossLaser);
    co_await Seconds{laserWarning + laserDuration};
    state.isLazerActive = false;
    baseEnemy->ExitActionLoop();
    // On a dive's way back isMoving is still true, and the call has no effect.
    StartSwing();   // in case the lasers made it skip a dive
}

// Targets the ship's position, but first lets the latest shots get ahead.
Coroutine OlipedraBehaviour::Attack4() {
    for (;;) {
        // The boss must stand still before the warning is drawn, since the line starts at its
        // current position.
        StopSwing();
        co_await Seconds{settleTime};
        InGameSound::Instance()->MiniBossDive();
        // Fixed before the delay, so the ship can leave the spot while the warning shows.
        const Vec2 target = GameController::ShipPosition();
        float delay = 0;
        // Each recent shot adds a full second, not the rest of one: a fan 0.3 s ago and a volley
        // 1.5 s ago give 1 s, two recent shots give 2 s.
        for (double shotTime : {state.attack1CurrentTime, state.attack2CurrentTime}) {
            if (Time::Now() - shotTime < shotHoldsDive) delay += shotHoldsDive;
        }
        // Used up to twice per dive. With a delay of 1 s the line is set for 1.8 s, then set again
        // for 0.8 s as the dive starts; it is switched off in between so the second call finds it
        // inactive.
        auto warn = [this, target](float seconds) {
            diveWarning->GetNode()->SetActive(false);
            diveWarning->Warn(Position(), target, diveWarningWidth, seconds + diveWarningOverlap);
        };
        if (delay > 0) {
            if (!state.isLazerActive) warn(delay);
            co_await Seconds{delay};
        }
        // Asked again because the lasers may have started during the delay. A skipped dive waits
        // for the full cool-down.
        if (!state.isLazerActive) {
            warn(0);
            StartCoroutine(DiveAt(target));
        }
        // The dive runs on its own during this wait. Out, back and settling take 2 + 2 + 0.05 s by
        // default; a longer diveTimeDive must still fit into the 8 s.
        co_await Seconds{diveCoolDown};
    }
}

Coroutine OlipedraBehaviour::DiveAt(Vec2 target) {
    // Needed although Attack4 has stopped the swing: lasers that ended during the delay may have
    // started it again. It also clears isMoving, so the flags are set after it.
    StopSwing();
    state.canShot = false;
    state.isDiveActive = state.isMoving = true;
    animator->Set("Flying", true);
    co_await TweenWorldPosition(GetNode(), target, diveTimeDive, {.ease = Ease::InOutQuad});
    animator->Set("Flying", false);
    state.isDiveActive = false;
    // The tween is held, not awaited, so the guns can be freed on the way. With 2 s per leg they
    // open 1.5 s into the return, 3.5 s after the dive began, and the boss arrives 0.5 s later.
    const Tween wayBack = TweenWorldPosition(GetNode(), posInit, diveTimeDive, {.ease = Ease::InOutQuad});
    co_await Seconds{diveTimeDive * silentReturnShare};
    state.canShot = true;
    co_await wayBack;
    co_await Seconds{settleTime};
    // StartSwing ignores the call while this is true.
    state.isMoving = false;
    StartSwing();
}
