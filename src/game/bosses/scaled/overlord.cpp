/*
 * Runs the flight and the mouth's fans freely, while the other three attacks share one turn. Each
 * of them loops through WaitForTurn, its attack and EndTurn, with isTurnTaken as the lock. The two
 * bomb attacks also halt the flight, and LaunchBombs sends one bomb along each warning line.
 * BeginAttacks frees the turn and starts what the phases have in common; PhaseEnd stops the flight
 * and restores the clips if an attack was cut off.
 */
#include "game/battle/effects/warning_line.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/mob_behavior.h"
#include "game/bosses/scaled/overlord_bullet.h"
#include "game/core/in_game_sound.h"
#include "platform/base/random.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float minLapTime = 5, maxLapTime = 7;   // s
constexpr float turnPollTime = 0.2f;              // s

constexpr int volleyCount = 3;
constexpr float volleyTell = 0.35f, volleyInterval = 0.2f;   // s
constexpr float volleySpeed = 6;                             // units/s

constexpr float salvoWarning = 1, salvoRecovery = 1;   // s
constexpr float ringWarning = 0.85f;                   // s
constexpr int ringSize = 20;
constexpr float bombCoolDown = 5;        // s
constexpr float onlyOnce = 2000;         // s, as a cool-down
constexpr float warningWidth = 0.4f;     // units
constexpr float warningOverlap = 0.6f;   // s that a warning lasts into the flight
constexpr float warningLength = 9;       // units

}   // namespace

class Overlord : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(Overlord)

// The serpent king: flies a figure of eight while its mouth fires fans. Its other attacks take turns: volleys from the
// serpents, a salvo of bombs along warning lines, and a ring of bombs from its crown.
class OverlordBehaviour : public MobBehavior {
public:
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override;
    void PhaseEnd() override;

    void Validate(Reader& reader) const override;
    void OnCreate() override;

private:
    void StartMoving() override {}   // each phase starts the flight
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;
    void BeginAttacks(float attack1CoolDown, float attack2Delay);

    Coroutine Attack1(float coolDown);   // the mouth
    Coroutine Attack2(float coolDown);   // the serpents
    Coroutine Attack3(float coolDown);   // a salvo of bombs
    Coroutine Attack4(float coolDown);   // a ring of bombs
    Coroutine WaitForTurn();
    Coroutine EndTurn(float coolDown, float maxExtraWait);
    Coroutine LaunchBombs(std::vector<WarningLine*> lines, float warningTime, float speed);

    // Expects no flight under way: the handle keeps only the newest one, and StopMoveFlight could
    // not reach an older one.
    void StartMoveFlight() { flight = StartCoroutine(MoveFlight()); }
    void StopMoveFlight();
    Coroutine MoveFlight();

    ClipSet DefaultAnimations, Attack3Animations;
    std::vector<Vec2> flightPath;   // one lap, in world space
    Gun* attackGunMiddle = nullptr;
    std::vector<Gun*> sideGuns;
    Node* gunHead = nullptr;
    // A bomb starts at its line's node and flies along that node's down vector.
    std::vector<WarningLine*> lineRendererWarning, ringWarnings;
    Particles *attack1Charge = nullptr, *particleSystemAttack1 = nullptr, *particleSystemAttack4 = nullptr;
    std::vector<Particles*> particleSystemAttack2, particleSystemAttack3;

    std::array<float, 3> attack2CoolDowns{3.5f, 3, 2.5f};     // by phase, s
    float attack3BulletSpeed = 10, attack4BulletSpeed = 10;   // units/s
    bool isTurnTaken = false;
    CoroutineHandle flight;
    PROPERTIES(MobBehavior, DefaultAnimations, Attack3Animations, flightPath, attackGunMiddle, sideGuns, gunHead,
               lineRendererWarning, attack1Charge, particleSystemAttack1, particleSystemAttack2, particleSystemAttack3,
               particleSystemAttack4)
};
COMPONENT(OverlordBehaviour)

void OverlordBehaviour::Validate(Reader& reader) const {
    MobBehavior::Validate(reader);
    // A lap needs at least two points to move between.
    if (flightPath.size() < 2) reader.Error("needs a flight path");
}

void OverlordBehaviour::OnCreate() {
    MobBehavior::OnCreate();
    for (int index = 0; index < ringSize; ++index) {
        Node* line = Instantiate("Prefabs/Effects/WarningLine", gunHead);
        line->SetActive(false);
        // Spreads the lines over the full circle in steps of 360 / 20 = 18 degrees: index 0 is at
        // 180, index 5 at 90, index 19 at -162. As children of gunHead they move and turn with it.
        line->SetLocalRotation(180 - 360.0f * static_cast<float>(index) / ringSize);
        ringWarnings.push_back(line->Get<WarningLine>());
    }
}

void OverlordBehaviour::SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) {
    // The name used for the scaling is "Balos", which a search for the class name won't find.
    BossScaling scaling("Balos", difficultScaling, difficulty);
    // Written straight into the gun, and the angle below depends on it, so this read must come
    // first. With 6 bullets 10 degrees apart the fan turns by 5, with 7 it stays as it is.
    scaling.Read("attack1_bulletamount", attackGunMiddle->bulletCount);
    // The gap in the middle of an even fan would spare a ship that stands still.
    attackGunMiddle->baseAngle = attackGunMiddle->bulletCount % 2 == 0 ? attackGunMiddle->angleBetween / 2 : 0;
    scaling.Read("attack2_cooldownP1", attack2CoolDowns[0]);
    scaling.Read("attack2_cooldownP2", attack2CoolDowns[1]);
    scaling.Read("attack2_cooldownP3", attack2CoolDowns[2]);
    scaling.Read("attack3_bulletspeed", attack3BulletSpeed);
    scaling.Read("attack4_bulletspeed", attack4BulletSpeed);
}

Coroutine OverlordBehaviour::Phase1Action() {
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 1});
    co_await FinishEntry();
    BeginAttacks(6, 2);
}

Coroutine OverlordBehaviour::Phase2Action() {
    co_await Stunned();
    // The serpents start after 1 s and need 0.75 s, so their first turn is over before the salvo
    // asks for its own at 2.5 s.
    BeginAttacks(5.5f, 1);
    StartCoroutine(DelayAction(2.5f, Attack3(bombCoolDown)));
    // onlyOnce makes the loop wait 2000 s after its first ring, so the phase gets a single one
    // unless it lasts that long.
    StartCoroutine(DelayAction(Random::gameplay.Float(6, 8), Attack4(onlyOnce)));
}

Coroutine OverlordBehaviour::Phase3Action() {
    co_await Stunned();
    BeginAttacks(5, 1);
    StartCoroutine(DelayAction(2.5f, Attack3(bombCoolDown)));
    StartCoroutine(DelayAction(5.5f, Attack4(bombCoolDown)));
}

// What every phase has.
void OverlordBehaviour::BeginAttacks(float attack1CoolDown, float attack2Delay) {
    // A phase that ended during an attack leaves the turn taken, and WaitForTurn would then wait
    // forever.
    isTurnTaken = false;
    StartMoveFlight();
    StartPhase();
    StartCoroutine(Attack1(attack1CoolDown));
    StartCoroutine(DelayAction(attack2Delay, Attack2(attack2CoolDowns[static_cast<size_t>(currentPhaseIndex)])));
}

Coroutine OverlordBehaviour::Attack1(float coolDown) {
    for (;;) {
        co_await Charge(attack1Charge);
        particleSystemAttack1->Play();
        InGameSound::Instance()->BossBulletHell();
        attackGunMiddle->Fire();
        // The charge counts as part of the cool-down: with 6 s and a charge of 1 s the wait is 5
        // s, and the fans come 6 s apart. The cool-down has to be longer than the charge.
        co_await Seconds{coolDown - attack1Charge->duration};
    }
}

Coroutine OverlordBehaviour::Attack2(float coolDown) {
    // Set once, as the speed is the same in every phase.
    for (Gun* gun : sideGuns) gun->bulletSpeed = volleySpeed;
    for (;;) {
        co_await WaitForTurn();
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 1, .looping = true, .hasStartAnimation = true});
        for (int volley = 0; volley < volleyCount; ++volley) {
            // The first volley comes after 0.35 s, the others 0.2 s apart, so the three take 0.75
            // s.
            co_await Seconds{volley == 0 ? volleyTell : volleyInterval};
            for (Particles* flash : particleSystemAttack2) flash->Play();
            for (Gun* gun : sideGuns) gun->Fire();
            InGameSound::Instance()->MiniBossShootSmall();
        }
        // The attack clip loops and has to be replaced once the volleys are done.
        baseEnemy->PlayAnimationState(AnimatorState::Idle);
        co_await EndTurn(coolDown, 2);
    }
}

Coroutine OverlordBehaviour::Attack3(float coolDown) {
    for (;;) {
        co_await WaitForTurn();
        // The lines are drawn now, but the bombs start from the nodes' positions a second later.
        // If the boss flew on, they would miss their lines.
        StopMoveFlight();
        // Swapped before the clip is played, so that the attack is taken from this set.
        UseClips(Attack3Animations);
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 2});
        for (Particles* charge : particleSystemAttack3) charge->Play();
        co_await LaunchBombs(lineRendererWarning, salvoWarning, attack3BulletSpeed);
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 4});
        for (Particles* flash : particleSystemAttack2) flash->Play();
        // The turn is kept and the boss stays in place during the recovery. A salvo thus holds the
        // turn for 1 + 1 = 2 s, and only then do the usual clips and the flight return.
        co_await Seconds{salvoRecovery};
        UseClips(DefaultAnimations);
        StartMoveFlight();
        co_await EndTurn(coolDown, 3);
    }
}

Coroutine OverlordBehaviour::Attack4(float coolDown) {
    for (;;) {
        co_await WaitForTurn();
        StopMoveFlight();
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 3});
        particleSystemAttack4->Play();
        // Unlike the salvo this has no recovery: the flight resumes as soon as the bombs are out,
        // 0.85 s after the warning began.
        co_await LaunchBombs(ringWarnings, ringWarning, attack4BulletSpeed);
        StartMoveFlight();
        co_await EndTurn(coolDown, 3);
    }
}

// There is no queue. Whichever attack polls first after the turn is freed gets it, however long
// another has waited.
Coroutine OverlordBehaviour::WaitForTurn() {
    while (isTurnTaken) co_await Seconds{turnPollTime};
    // No wait lies between the last test and this line, so two attacks can't both take the turn.
    isTurnTaken = true;
}

Coroutine OverlordBehaviour::EndTurn(float coolDown, float maxExtraWait) {
    // Freed before the cool-down, so the other attacks can use the time. For the serpents in phase
    // 1 the wait is 3.5 s plus up to 2 s.
    isTurnTaken = false;
    co_await Seconds{coolDown + Random::gameplay.Float(0, maxExtraWait)};
}

Coroutine OverlordBehaviour::LaunchBombs(std::vector<WarningLine*> lines, float warningTime, float speed) {
    InGameSound::Instance()->MiniBossCharge();
    for (WarningLine* line : lines) {
        const Vec2 from = line->GetNode()->WorldPosition();
        // The line outlasts the launch by 0.6 s, in which a bomb at 10 units/s covers 6 of its 9
        // units. The salvo's lines last 1.6 s, the ring's 1.45 s.
        line->Warn(from, from - line->GetNode()->Up() * warningLength, warningWidth, warningTime + warningOverlap);
    }
    co_await Seconds{warningTime};
    InGameSound::Instance()->BossBulletMedium();
    // One record shared by all bombs of this launch. Its size is set before the first bomb
    // receives it, and shared ownership lets it outlive this coroutine.
    const auto volley = std::make_shared<OverlordBullet::Volley>();
    volley->size = static_cast<int>(lines.size());
    for (const WarningLine* line : lines) {
        const Node& muzzle = *line->GetNode();
        SpawnBossBullet<OverlordBullet>("OverlordBullet", muzzle.WorldPosition())
            ->SetMoveBullet(-muzzle.Up(), speed, volley);
    }
}

Coroutine OverlordBehaviour::MoveFlight() {
    for (;;) {
        const float lapTime = Random::gameplay.Float(minLapTime, maxLapTime);
        // Each lap draws its own duration. Linear easing keeps the boss from slowing down at the
        // point where one lap joins the next.
        co_await TweenPath(GetNode(), flightPath, lapTime, {}, {.ease = Ease::Linear});
    }
}

void OverlordBehaviour::StopMoveFlight() {
    // The loop goes first, so that it can't begin another lap.
    flight.Stop();
    bossMovement->StopMovement();
}

void OverlordBehaviour::PhaseEnd() {
    MobBehavior::PhaseEnd();
    // The phase may end in mid-flight or in the middle of a salvo, with the salvo's clips still in
    // use.
    StopMoveFlight();
    UseClips(DefaultAnimations);
}
