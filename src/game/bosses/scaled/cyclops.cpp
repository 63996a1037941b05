/*
 * Runs an eye boss whose phases start independent looping attacks: aimed shots and missiles first,
 * missiles and lasers next, and all three in the last phase. The phase coroutines end soon after
 * starting the attacks, which then run side by side. Hard mode puts an introduction before the
 * first phase and a shield transformation before the last. The lasers burn until told to stop, so
 * the laser attack and the end of a phase share one cancelling routine. Validation covers the guns
 * and lists that the attacks use without checking them.
 */
#include "game/battle/effects/play_effect.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/mob_behavior.h"
#include "game/bosses/scaled/volley_missile.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float missileInterval = 0.4f;                  // s
constexpr float aimTime = 0.55f, relaxTime = 0.35f;      // s, for a jet pack to turn out and back
constexpr float laserWarning = 1, laserDuration = 1;     // s
constexpr float shieldMoveTime = 1.5f;                   // s
constexpr float pupilReach = 0.14f, pupilSpeed = 0.8f;   // units, units/s

}   // namespace

class Cyclops : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(Cyclops)

// The eye boss: an aimed gun, volleys of curling missiles, and twin lasers on its jet packs. In the last phase of hard
// mode its side plates become shields.
class CyclopsBehavior : public MobBehavior {
public:
    void SpawnBoss() override;
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override;
    void PhaseEnd() override;
    void HitBoxBroken(Node* damagedPart, BossHitBox* hitBox) override;

    void Validate(Reader& reader) const override;
    void Update() override;

private:
    // What the boss has on its left and, mirrored, on its right.
    struct Side {
        Node* jetPack = nullptr;
        LaserBeam* laser = nullptr;
        BossHitBox* plate = nullptr;
        // Multiplies x offsets and angles so that one set of values serves both sides: a laser
        // step of 20 degrees becomes 20 on the left and -20 on the right.
        float mirror = 1;   // -1 on the right
        RECORD(jetPack, laser, plate, mirror)
    };

    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;
    Coroutine Phase1ActionHard() override;
    Coroutine Phase3ActionHard() override;
    Coroutine Stunned() override { return Stun(lastExplodeHitBox); }
    void StartLastPhase();

    Coroutine Attack1(Gun* gun);                           // aimed shots
    Coroutine Attack2(float coolDown, int missileCount);   // missiles
    Coroutine Attack3();                                   // lasers
    Coroutine FireLasers(float angle);
    void CancelLaser();

    std::vector<Side> sides;
    std::vector<Node*> volleyMissileSpawnPosition;   // each has a launch effect
    std::vector<float> rotations;                    // of the jet packs in each laser step, degrees inwards
    Vec2 shieldPosition;                             // of the left plate
    float shieldRotation = 0;                        // degrees
    Gun* lineGun = nullptr;
    Particles* gunCharge = nullptr;
    Node* pupil = nullptr;   // rests at its parent's origin

    // These speeds and delays aren't among the properties; the values here are the starting ones,
    // and SetBossScaling passes each to the scaling by key.
    float missileSeekingRotateSpeed = 30;                                    // degrees/s
    float attack1CoolDown = 2, attack3CoolDown = 4, laserStepDelay = 1.2f;   // s
    int lastExplodeHitBox = 0;   // selects the stun: 0 left of the center, 1 right
    PROPERTIES(MobBehavior, sides, volleyMissileSpawnPosition, rotations, shieldPosition, shieldRotation, lineGun,
               gunCharge, pupil)
};
COMPONENT(CyclopsBehavior)

void CyclopsBehavior::Validate(Reader& reader) const {
    MobBehavior::Validate(reader);
    // Phase1Action and StartLastPhase take the front of phaseGuns unchecked. Phases in between may
    // have no gun, because Phase2Action fires only missiles and lasers.
    if (!phases.empty() && (phases.front().phaseGuns.empty() || phases.back().phaseGuns.empty()))
        reader.Error("needs a gun in the first and the last phase");
    // Attack2 picks a launcher by the remainder of a division by the list's size, so an empty list
    // would divide by zero.
    if (volleyMissileSpawnPosition.empty() || rotations.empty()) reader.Error("needs a launcher and a laser step");
    for (const Node* launcher : volleyMissileSpawnPosition) {
        if (launcher && !launcher->GetInChildren<Particles>()) reader.Error("each launcher needs a launch effect");
    }
}

void CyclopsBehavior::SpawnBoss() {
    MobBehavior::SpawnBoss();
    // Hard mode turns the plates into shields in its last phase, so each spawn starts by making
    // them ordinary again.
    for (const Side& side : sides) side.plate->SetShield(false);
}

void CyclopsBehavior::SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) {
    BossScaling scaling("Cyclops", difficultScaling, difficulty);
    scaling.Read("attack1_cooldown", attack1CoolDown);
    scaling.Read("attack1_bulletspeed", lineGun->bulletSpeed);
    scaling.Read("attack2_seekingspeed", missileSeekingRotateSpeed);
    scaling.Read("attack3_cooldown", attack3CoolDown);
    scaling.Read("attack3_stepdelay", laserStepDelay);
}

// The eye follows the ship.
void CyclopsBehavior::Update() {
    const Vec2 toShip = (GameController::ShipPosition() - pupil->WorldPosition()).Normalized();
    // The pupil stays within 0.14 units of its rest position and drifts back to it on death. At
    // 0.8 units/s, going from the center to the rim takes 0.175 s. The world direction is used as
    // a local offset, which relies on the pupil's parent being unrotated.
    const Vec2 gaze = dead ? Vec2{} : toShip * pupilReach;
    pupil->SetLocalPosition(MoveTowards(pupil->LocalPosition(), gaze, pupilSpeed * Time::Delta()));
}

Coroutine CyclopsBehavior::Phase1Action() {
    StartPhase();
    StartCoroutine(Attack1(currentPhase->phaseGuns.front()));
    StartCoroutine(Attack2(3.5f, 4));
    // Nothing above is awaited, so this statement is what makes the function a coroutine. The
    // attacks carry on after it returns.
    co_return;
}

Coroutine CyclopsBehavior::Phase2Action() {
    co_await Stunned();
    StartPhase();
    baseEnemy->Bob(false, true);
    StartCoroutine(Attack2(2.5f, 6));
    StartCoroutine(Attack3());
}

Coroutine CyclopsBehavior::Phase3Action() {
    co_await Stunned();
    StartLastPhase();
}

// Common end of both modes' last phase. The caller must have awaited the stun already, because the
// attacks start at once.
void CyclopsBehavior::StartLastPhase() {
    StartPhase();
    baseEnemy->Bob(false, true);
    StartCoroutine(Attack1(currentPhase->phaseGuns.front()));
    StartCoroutine(Attack2(5, 6));
    StartCoroutine(Attack3());
}

// Adds 2.6 s of introduction, then hands over to the normal first phase, so changes to that
// phase's attacks apply to both modes.
Coroutine CyclopsBehavior::Phase1ActionHard() {
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 2});
    Roar();
    co_await Seconds{0.1f};
    ShowHardModeParts(true);
    co_await Seconds{2.5f};
    co_await Phase1Action();
}

Coroutine CyclopsBehavior::Phase3ActionHard() {
    // Set before the stun, so the plates already count as shields while the boss is stunned and
    // while they move into place.
    for (const Side& side : sides) side.plate->SetShield(true);
    co_await Stunned();
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 3});
    Roar();
    for (const Side& side : sides) {
        Node* plate = side.plate->GetNode();
        // Only the left plate's pose is stored. A position of (-2, 1) with a rotation of 30
        // becomes (2, 1) with -30 on the right.
        TweenLocalPosition(plate, shieldPosition * Vec2{side.mirror, 1}, shieldMoveTime, {.ease = Ease::InOutBack});
        TweenLocalRotation(plate, shieldRotation * side.mirror, shieldMoveTime, {.ease = Ease::InOutBack});
    }
    animator->Set("Flying", true);   // takes over when the action's clip ends
    co_await Seconds{shieldMoveTime};
    StartLastPhase();
}

Coroutine CyclopsBehavior::Attack1(Gun* gun) {
    for (;;) {
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 1});
        co_await Charge(gunCharge);
        PlayWholeEffect("MiniBossGunShoot", gun->GetNode()->WorldPosition());
        InGameSound::Instance()->BossBulletMedium();
        co_await Shoot(gun);
        // The charge's duration is taken out of the cooldown: with a cooldown of 2 s and a charge
        // of 0.5 s, 1.5 s are left to wait. The cooldown therefore has to be longer than the
        // charge.
        co_await Seconds{attack1CoolDown - gunCharge->duration};
    }
}

Coroutine CyclopsBehavior::Attack2(float coolDown, int missileCount) {
    co_await NextFrame{};
    // The count carries over between volleys, so launchers keep taking turns: with three launchers
    // and four missiles, the first volley uses 0, 1, 2, 0 and the next one starts at 1.
    for (size_t launched = 0;;) {
        for (int index = 0; index < missileCount; ++index) {
            // Waits only between missiles, so a volley of four spans 1.2 s, and the cooldown
            // counts from its last missile.
            if (index > 0) co_await Seconds{missileInterval};
            Node* launcher = volleyMissileSpawnPosition[launched++ % volleyMissileSpawnPosition.size()];
            launcher->GetInChildren<Particles>()->Play();
            auto* missile = Pooling::Instance()
                                .SpawnObject("VolleyMissile", launcher->WorldPosition(), true, "Bullets/")
                                ->Get<VolleyMissile>();
            missile->seekingRotateSpeed = missileSeekingRotateSpeed;
            missile->Shoot(*launcher, GameController::Instance()->ShipTransform());
        }
        co_await Seconds{coolDown};
    }
}

Coroutine CyclopsBehavior::Attack3() {
    for (;;) {
        for (size_t step = 0; step < rotations.size(); ++step) {
            if (step > 0) co_await Seconds{laserStepDelay};
            // The boss stands still from the turning of the jet packs until they are back, and
            // moves again during the delay between steps.
            bossMovement->PauseMovement();
            co_await FireLasers(rotations[step]);
            bossMovement->PlayMovement();
        }
        co_await Seconds{attack3CoolDown};
    }
}

// One step takes 2.9 s: 0.55 to turn out, 1 of warning, 1 of beam and 0.35 to turn back.
Coroutine CyclopsBehavior::FireLasers(float angle) {
    for (const Side& side : sides) RotateTo(side.jetPack, angle * side.mirror, aimTime);
    InGameSound::Instance()->MiniBossCharge();
    co_await Seconds{aimTime};
    for (const Side& side : sides)
        FireLaser(side.laser, laserWarning, LaserBeam::untilCancelled, &InGameSound::BossLaser);
    // The beams were started without an end, so this wait alone sets how long they burn, with the
    // warning included.
    co_await Seconds{laserWarning + laserDuration};
    CancelLaser();
    co_await Seconds{relaxTime};
}

void CyclopsBehavior::CancelLaser() {
    for (const Side& side : sides) {
        side.laser->CancelLaser();
        RotateTo(side.jetPack, 0, relaxTime);
    }
}

void CyclopsBehavior::HitBoxBroken(Node* damagedPart, BossHitBox* hitBox) {
    // Stored before the base class handles the break, so that a stun started from there already
    // sees the right side. An x of exactly 0 counts as right.
    lastExplodeHitBox = hitBox->GetNode()->WorldPosition().x < 0 ? 0 : 1;
    MobBehavior::HitBoxBroken(damagedPart, hitBox);
}

void CyclopsBehavior::PhaseEnd() {
    MobBehavior::PhaseEnd();
    // A phase can end while FireLasers is waiting, before it reaches its own cancel. Without this
    // call the beams would stay lit and the jet packs turned out. It also runs when no laser is
    // firing, as after the first phase.
    CancelLaser();
}
