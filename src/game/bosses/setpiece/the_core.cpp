/*
 * Runs a three-phase boss whose attacks are endless coroutines side by side. Each phase starts the
 * pod volleys and the spiral in the background and awaits its laser attack. The laser attacks
 * share one sequence: show the effects, call FireLasers, turn the whole node with TurnTo while the
 * beams burn, and call CancelLasers. The beams have no end of their own, so PhaseEnd cancels them
 * as well when a phase stops in the middle of an attack.
 */
#include "game/battle/effects/camera_shake.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/aiming.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/bosses/setpiece/set_piece_behavior.h"
#include "platform/base/random.h"
#include "platform/graphics/particles.h"

namespace {

constexpr size_t podCount = 2, gunsPerPod = 2, laserCount = 4;
constexpr float volleyCoolDown = 2;      // s
constexpr float spiralShift = 20;        // degrees per step
constexpr float glowTime = 1;            // s from the muzzle's glow to the next step
constexpr float aimTime = 1;             // s to turn to the ship, and back
constexpr float laserWarningTime = 1;    // s
constexpr float steadyTime = 1;          // s that a beam burns before its timed part
constexpr float beamTime = 1.5f;         // s
constexpr float swingAngle = 45;         // degrees
constexpr float swingTime = 2;           // s, each way
constexpr float laserShake = 0.3f;       // s
constexpr float stunTime = 2;            // s
constexpr float straightenTime = 0.2f;   // s

}   // namespace

class BossTheCore : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(BossTheCore)

// The effects of one laser gun.
struct FXGunTheCore {
    Node *fxGlow = nullptr, *fxChargeS = nullptr;
    Node* fxSweep = nullptr;   // marks the area that the beam will cross, drawn for a counter-clockwise swing

    // Clears all three effects whichever were on, so the callers needn't track what an attack has
    // shown.
    void OffAllEffect() const {
        for (Node* effect : {fxGlow, fxChargeS, fxSweep}) effect->SetActive(false);
    }
    RECORD(fxGlow, fxChargeS, fxSweep)
};

// A fortress that turns as a whole to sweep its lasers, while two spinning pods and a spiral gun fill the gaps.
class TheCoreBehavior : public SetPieceBehavior {
public:
    void SpawnBoss() override;
    void PhaseEnd() override;

    void Validate(Reader& reader) const override;
    void FixedUpdate() override;

private:
    void StartMoving() override;
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;
    Coroutine Stunned() override;

    Coroutine Attack1(size_t pods);      // volleys from the pods
    Coroutine Attack2(float coolDown);   // the spiral
    Coroutine Attack3(float coolDown);   // one aimed laser
    Coroutine Attack4(float coolDown);   // two lasers that swing
    Coroutine Attack5(float coolDown);   // four of them
    Coroutine SwingLasers(size_t count);

    void ShowEffect(Node* FXGunTheCore::*effect, size_t count, bool value = true);
    Coroutine FireLasers(size_t count);
    void CancelLasers();
    Tween TurnTo(float rotation, float seconds);

    std::vector<LaserBeam*> lasers;   // the first points down
    std::vector<FXGunTheCore> fxGunLaser;
    std::vector<Node*> chimpContainer;        // the pods
    float chimpRotateSpeed = 45;              // degrees/s
    std::vector<Gun*> linearLockOnShot;       // two on each pod
    std::vector<Particles*> chimpGunEffect;   // by gun
    Gun* gunSpiralShot = nullptr;
    Particles* GunSpiralEffect = nullptr;
    PROPERTIES(SetPieceBehavior, lasers, fxGunLaser, chimpContainer, chimpRotateSpeed, linearLockOnShot, chimpGunEffect,
               gunSpiralShot, GunSpiralEffect)
};
COMPONENT(TheCoreBehavior)

void TheCoreBehavior::Validate(Reader& reader) const {
    SetPieceBehavior::Validate(reader);
    // The attacks index these lists by fixed counts and don't check them again.
    if (lasers.size() != laserCount || fxGunLaser.size() != laserCount) reader.Error("needs four lasers with effects");
    if (linearLockOnShot.size() != podCount * gunsPerPod || chimpGunEffect.size() != linearLockOnShot.size())
        reader.Error("needs four pod guns with effects");
}

void TheCoreBehavior::SpawnBoss() {
    SetPieceBehavior::SpawnBoss();
    // At 20 degrees per step, the spiral comes full circle after 18 steps.
    gunSpiralShot->shiftAngle = spiralShift;
}

void TheCoreBehavior::FixedUpdate() {
    // At the default 45 degrees per second a pod turns by 90 degrees between two volleys, which
    // are 2 s apart.
    for (Node* pod : chimpContainer) pod->SetLocalRotation(pod->LocalRotation() + chimpRotateSpeed * Time::step);
}

void TheCoreBehavior::StartMoving() { baseEnemy->Bob(true, false); }

// Phases

Coroutine TheCoreBehavior::Phase1Action() {
    // Also undoes the aiming that the third phase gives to the last two guns.
    for (Gun* gun : linearLockOnShot) gun->target = nullptr;   // their aim turns with their pod
    StartPhase();
    // Only the first pod fires in this phase; the second one joins in the next.
    StartCoroutine(Attack1(1));
    StartCoroutine(Attack2(3.5f));
    co_await Attack3(3.5f);
}

Coroutine TheCoreBehavior::Phase2Action() {
    co_await Stunned();
    StartPhase();
    StartCoroutine(Attack1(podCount));
    StartCoroutine(Attack2(4));
    co_await Attack4(4);
}

Coroutine TheCoreBehavior::Phase3Action() {
    // Only the second pod's guns aim at the ship. The first pod's go on firing wherever their
    // pod's spin points them.
    linearLockOnShot[2]->target = linearLockOnShot[3]->target = GameController::Instance()->ShipTransform();
    co_await Stunned();
    bossMovement->StartMovement(BossMovementType::MoveToMiddle);
    StartPhase();
    StartCoroutine(Attack1(podCount));
    StartCoroutine(Attack2(4));
    co_await Attack5(4);
}

Coroutine TheCoreBehavior::Stunned() {
    BeginStun(currentPhaseIndex - 1);
    co_await Seconds{stunTime};
    baseEnemy->PlayAnimationState(AnimatorState::Idle);
    // The phase may have ended in the middle of a turn, so the body can still be tilted. The turn
    // isn't awaited and runs on into the new phase's first moments.
    TurnTo(0, straightenTime);
}

void TheCoreBehavior::PhaseEnd() {
    SetPieceBehavior::PhaseEnd();
    // Ends the move to the middle that the third phase starts, and the next line ends the bobbing
    // from StartMoving.
    bossMovement->StopMovement();
    baseEnemy->Bob(false, false);
    CancelLasers();
}

// Attacks. They overlap freely, and each loops until its phase ends.

Coroutine TheCoreBehavior::Attack1(size_t pods) {
    for (;;) {
        // One pod means guns 0 and 1, two pods mean guns 0 to 3. Effects have the same index as
        // their gun.
        for (size_t index = 0; index < pods * gunsPerPod; ++index) {
            linearLockOnShot[index]->Fire();
            chimpGunEffect[index]->Play();
        }
        InGameSound::Instance()->BossBulletMedium();
        co_await Seconds{volleyCoolDown};
    }
}

Coroutine TheCoreBehavior::Attack2(float coolDown) {
    for (;;) {
        gunSpiralShot->Fire();
        GunSpiralEffect->Play();
        InGameSound::Instance()->BossBulletHell();
        co_await Seconds{coolDown};
    }
}

Coroutine TheCoreBehavior::Attack3(float coolDown) {
    for (;;) {
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 0, .looping = true, .hasFinishAnimation = true});
        ShowEffect(&FXGunTheCore::fxGlow, 1);
        co_await Seconds{glowTime};
        // The ship's position is read once, as the turn begins. The turn and the laser's warning
        // then leave it 1 + 1 = 2 s to get away.
        co_await TurnTo(Facing(DirectionToShip(Position())), aimTime);
        co_await FireLasers(1);
        // The beam has already burned for steadyTime inside FireLasers, so it lasts 1 + 1.5 = 2.5
        // s in all.
        co_await Seconds{beamTime};
        CancelLasers();
        // Not awaited: it takes 1 s of the cooldown, which has to be longer than that, or the next
        // aiming would start during the way back.
        TurnTo(0, aimTime);
        co_await Seconds{coolDown};
    }
}

Coroutine TheCoreBehavior::Attack4(float coolDown) {
    for (;;) {
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 1, .looping = true, .hasFinishAnimation = true});
        co_await SwingLasers(2);
        co_await Seconds{coolDown};
    }
}

Coroutine TheCoreBehavior::Attack5(float coolDown) {
    for (;;) {
        baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 0, .looping = true, .hasFinishAnimation = true});
        // Lights the charge one glowTime earlier than in Attack4, where FireLasers is the first to
        // show it.
        ShowEffect(&FXGunTheCore::fxChargeS, laserCount);
        co_await SwingLasers(laserCount);
        co_await Seconds{coolDown};
    }
}

// The side is shown from the start, since the ship can't cross a burning beam.
Coroutine TheCoreBehavior::SwingLasers(size_t count) {
    const float side = Random::gameplay.Chance(0.5f) ? 1 : -1;
    // The mark is drawn for a counter-clockwise swing, which is a positive rotation, so a scale of
    // -1 in x mirrors it for the other side. All four are set, even when only two will be shown.
    for (const FXGunTheCore& effects : fxGunLaser) effects.fxSweep->SetLocalScale({side, 1});
    ShowEffect(&FXGunTheCore::fxSweep, count);
    ShowEffect(&FXGunTheCore::fxGlow, count);
    co_await Seconds{glowTime};
    co_await FireLasers(count);
    // The warning goes once the beams burn and the swing itself begins.
    ShowEffect(&FXGunTheCore::fxSweep, count, false);
    co_await TurnTo(side * swingAngle, swingTime);
    // Started without waiting, so that the beams can outlast it: the way back takes 2 s, and the
    // wait below is 1 + 1.5 = 2.5 s. They burn for another 0.5 s in the upright position before
    // they are cancelled.
    TurnTo(0, swingTime);
    co_await Seconds{steadyTime + beamTime};
    CancelLasers();
}

void TheCoreBehavior::ShowEffect(Node* FXGunTheCore::*effect, size_t count, bool value) {
    // The member pointer picks which effect to switch. The count must not exceed the four entries
    // that Validate demands.
    for (size_t index = 0; index < count; ++index) (fxGunLaser[index].*effect)->SetActive(value);
}

Coroutine TheCoreBehavior::FireLasers(size_t count) {
    ShowEffect(&FXGunTheCore::fxChargeS, count);
    InGameSound::Instance()->MiniBossCharge();
    // The lasers are started together and not awaited, since they burn until they are cancelled.
    // This coroutine returns with the beams still on, and the caller has to end them with
    // CancelLasers.
    for (size_t index = 0; index < count; ++index)
        FireLaser(lasers[index], laserWarningTime, LaserBeam::untilCancelled, &InGameSound::BossLaser);
    co_await Seconds{laserWarningTime};
    // The shake waits for the end of the warning, when the beams break out.
    CameraShake::Instance().Shake(laserShake);
    co_await Seconds{steadyTime};
}

void TheCoreBehavior::CancelLasers() {
    for (LaserBeam* laser : lasers) laser->CancelLaser();
    for (const FXGunTheCore& effects : fxGunLaser) effects.OffAllEffect();
    // Attack3 and Attack4 loop an Attack clip and Attack5 an Action clip. Leaving both loops lets
    // every caller, PhaseEnd included, use this without knowing which one is running.
    baseEnemy->ExitAttackLoop();
    baseEnemy->ExitActionLoop();
}

Tween TheCoreBehavior::TurnTo(float rotation, float seconds) {
    // A caller that awaits the returned tween waits for the turn; one that drops it lets the turn
    // run alongside its next steps.
    return TweenLocalRotation(GetNode(), rotation, seconds, {.ease = Ease::InOutSine});
}
