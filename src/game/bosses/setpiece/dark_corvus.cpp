#include "game/battle/effects/camera_shake.h"
#include "game/battle/effects/play_effect.h"
#include "game/battle/effects/warning_line.h"
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/flare.h"
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/bosses/framework/bouncing_ball.h"
#include "game/bosses/setpiece/set_piece_behavior.h"
#include "platform/base/random.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float danceDelay = 1;   // s
constexpr float hopTime = 1;      // s from one waypoint to the next

constexpr float flightDelay = 0.5f, flightTime = 5;     // s
constexpr float courseLength = 8, courseWidth = 0.6f;   // units
constexpr float returnSpeed = 5;                        // units/s, after the last wall hit
constexpr float wallShake = 0.12f;                      // s

constexpr float vanishTime = 1;   // s
constexpr int strikes = 3;
constexpr float strikeDelay = 1, strikeWarningTime = 0.5f, strikeTime = 1;   // s
constexpr float strikeWarningWidth = 0.55f;                                  // units
constexpr float bladeEnd = -20;                                              // local x
constexpr int shadowAction = 2;                                              // animation index

constexpr float glideTime = 0.5f;   // s, home at the end of a phase
constexpr float stunTime = 1;       // s

}   // namespace

class BossDarkCorvus : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(BossDarkCorvus)

// Moved by its gun. The pool takes back those that leave the screen without ever being seen.
class DarkCorvusBullet : public BossBullet {
    PROPERTIES(BossBullet)
};
COMPONENT(DarkCorvusBullet)

// A blade that hurts only the ship, and flies on.
class DarkCorvusShuriken : public Flare {
public:
    void OnContactBegin(const Contact& contact) override { HitShip(*contact.other); }
    PROPERTIES(Flare)
};
COMPONENT(DarkCorvusShuriken)

// The dark copy of the Corvus. It dances between waypoints, ricochets around the screen like a saw, and turns into a
// shadow that jumps onto the ship and calls blades down on it.
class DarkCorvusBehavior : public SetPieceBehavior {
public:
    void SpawnBoss() override;
    void TakeDamage(float damage) override;
    void PhaseEnd() override;
    // Called when it has vanished: it stays a shadow until the strike is over.
    void StartAttack4Event() { baseEnemy->TriggerAction({.index = shadowAction, .looping = true}); }

    void Validate(Reader& reader) const override;
    void FixedUpdate() override;

private:
    struct ShurikenAttack {
        Node* initPosShuriken = nullptr;
        Node* shuriken = nullptr;   // flies along its parent's negative x axis
        WarningLine* lineWarning = nullptr;
        RECORD(initPosShuriken, shuriken, lineWarning)
    };

    void StartMoving() override;
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;
    Coroutine Stunned() override;

    Coroutine Attack1();   // the dance
    Coroutine Attack2();   // the bouncing flight
    Coroutine Attack4();   // the shuriken strike
    void Hop(Vec2 position, float rotation);
    void ShowCourse();
    void HideCourse();
    BouncingBall Flight() const { return {Position(), life.direction, speedMove, bossRadius, minBounceRad}; }
    void CheckHitWall();
    Coroutine StrikeOnce();
    Coroutine Materialize();

    void Shot();
    void Shot1();   // aimed
    void Shot2();   // a fan
    void SetHitBoxesActive(bool value);

    struct LifeState {
        Vec2 initPosition, direction;
        bool canMove = false, canRotate = false;
        bool hasBeenHit = false;
        int indexHit = 0;   // wall hits so far
    } life;

    Waypoints waypoints;
    Gun *GunAttack1 = nullptr, *GunAttack2 = nullptr, *GunAttack2r = nullptr;   // aimed, fan, fan after a strike
    Particles *midChargeEffect = nullptr, *sawChargeEffect = nullptr;

    float speedMove = 10;      // units/s
    float rotateSpeed = 220;   // degrees/s, clockwise
    float bossRadius = 0.7f;   // units from the screen's edge at which it bounces
    float minBounceRad = 25;   // degrees
    int maxHit = 6;            // wall hits that end a flight
    EffectName effectHitExplodeName = "DarkCorvusFxHit";
    std::vector<WarningLine*> courseWarnings;   // one for each leg
    Particles* flightEffect = nullptr;

    Node* rootAttackShuriken = nullptr;
    std::vector<ShurikenAttack> listShuriken;
    PROPERTIES(SetPieceBehavior, waypoints, GunAttack1, GunAttack2, GunAttack2r, midChargeEffect, sawChargeEffect,
               speedMove, rotateSpeed, bossRadius, minBounceRad, maxHit, effectHitExplodeName, courseWarnings,
               flightEffect, rootAttackShuriken, listShuriken)
};
COMPONENT(DarkCorvusBehavior)

// Forwards the animation event to the behaviour.
class DarkCorvusAnimEvent : public Component {
    void Attack4() { GetNode()->GetInParents<DarkCorvusBehavior>()->StartAttack4Event(); }
    METHODS(Attack4)
    REQUIRED_EVENTS(Attack4)
    PROPERTIES(Component)
};
COMPONENT(DarkCorvusAnimEvent)

void DarkCorvusBehavior::Validate(Reader& reader) const {
    SetPieceBehavior::Validate(reader);
    waypoints.Validate(reader);
    if (std::ranges::any_of(phases, [](const MobPhase& phase) { return phase.hitBoxNames.size() < 2; }))
        reader.Error("every hit breaks a phase's first hit box, so each phase needs at least two");
}

void DarkCorvusBehavior::SpawnBoss() {
    SetPieceBehavior::SpawnBoss();
    life = {};
}

void DarkCorvusBehavior::StartMoving() {
    life.initPosition = Position();
    GunAttack2->target = GunAttack2r->target = nullptr;   // the fans point where the beak does
}

// Phases

Coroutine DarkCorvusBehavior::Phase1Action() {
    StartPhase();
    for (;;) {
        co_await Attack1();
        co_await Seconds{1};
    }
}

Coroutine DarkCorvusBehavior::Phase2Action() {
    co_await Stunned();
    StartPhase();
    co_await Seconds{1};
    sawChargeEffect->Play();
    for (;;) {
        co_await Attack2();
        co_await Seconds{1};
        co_await Attack1();
        co_await Seconds{2};
    }
}

Coroutine DarkCorvusBehavior::Phase3Action() {
    life.indexHit = 0;
    sawChargeEffect->Play();
    co_await Stunned();
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = shadowAction, .looping = true});
    co_await Seconds{1};
    baseEnemy->ExitActionLoop();
    StartPhase();
    co_await Seconds{1};
    for (;;) {
        co_await Attack4();
        co_await Seconds{0.5f};
        co_await Attack2();
        co_await Seconds{2};
    }
}

Coroutine DarkCorvusBehavior::Stunned() {
    BeginStun(0);
    bossMovement->PlayMovement();   // the glide home
    currentPhase->ShowDamagedParts(true);
    co_await Seconds{stunTime};
    baseEnemy->PlayAnimationState(AnimatorState::Idle);
}

// Attacks

Coroutine DarkCorvusBehavior::Attack1() {
    co_await Seconds{danceDelay};
    for (size_t index = 0; index < waypoints.Count(); ++index) {
        for (Vec2 waypoint : {waypoints.Left(index), waypoints.Right(index)}) {
            Hop(waypoint, Facing(DirectionToShip(Position())));
            co_await Seconds{hopTime};
        }
    }
    Hop(life.initPosition, 0);
    Shot2();
}

void DarkCorvusBehavior::Hop(Vec2 position, float rotation) {
    TweenWorldPosition(GetNode(), position, hopTime, {.ease = Ease::Linear, .onComplete = [this] { Shot(); }});
    TweenLocalRotation(GetNode(), rotation, hopTime);
}

// It sets off in the direction in which the ship lies from the screen's center.
Coroutine DarkCorvusBehavior::Attack2() {
    InGameSound::Instance()->MiniBossCharge();
    life.direction = GameController::ShipPosition().Normalized();
    for (float left = flightDelay; left > Time::frame / 2; left -= Time::Delta()) {
        ShowCourse();   // it may still be on its way home
        co_await NextFrame{};
    }
    InGameSound::Instance()->MiniBossDive();
    flightEffect->Play();
    life.canMove = life.canRotate = true;
    co_await Seconds{flightTime};
    life.canMove = life.canRotate = false;
    flightEffect->Stop();
    HideCourse();
}

// Draws the flight's next legs, since the boss is too fast to dodge on sight. It takes the same steps as the flight,
// so that each line turns exactly where the boss will.
void DarkCorvusBehavior::ShowCourse() {
    BouncingBall flight = Flight();
    float reach = courseLength;
    for (WarningLine* line : courseWarnings) {
        const BouncingBall start = flight;
        for (; reach > 0 && flight.direction == start.direction; reach -= speedMove * Time::step)
            flight.Advance(Time::step);
        if (flight.position == start.position) line->GetNode()->SetActive(false);
        else line->Show(start.position, flight.position, courseWidth);
    }
}

void DarkCorvusBehavior::HideCourse() {
    for (WarningLine* line : courseWarnings) line->GetNode()->SetActive(false);
}

void DarkCorvusBehavior::FixedUpdate() {
    Node* node = GetNode();
    if (life.canRotate) node->SetLocalRotation(node->LocalRotation() - rotateSpeed * Time::step);
    if (!life.canMove) return;
    BouncingBall flight = Flight();
    const bool hasHitWall = flight.Advance(Time::step);
    node->SetWorldPosition(flight.position);
    life.direction = flight.direction;
    ShowCourse();
    if (hasHitWall) CheckHitWall();
}

void DarkCorvusBehavior::CheckHitWall() {
    PlayEffect(effectHitExplodeName, Position());
    CameraShake::Instance().Shake(wallShake);
    Shot1();
    if (++life.indexHit < maxHit) return;
    life.canMove = false;
    life.indexHit = 0;
    HideCourse();
    TweenWorldPosition(GetNode(), life.initPosition, TweenDuration::FromSpeed(returnSpeed),
                       {.onComplete = [this] { CheckHitWall(); }});
}

Coroutine DarkCorvusBehavior::Attack4() {
    rootAttackShuriken->SetActive(true);
    GetNode()->SetLocalRotation(0);
    baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 1});
    InGameSound::Instance()->CorvusSpawnClone();
    SetHitBoxesActive(false);
    co_await Seconds{vanishTime};
    for (int strike = 0; strike < strikes; ++strike) {
        co_await Seconds{strikeDelay};
        co_await StrikeOnce();
    }
    Hop(life.initPosition, 0);
    rootAttackShuriken->SetActive(false);
    baseEnemy->TriggerAction({.index = shadowAction, .hasFinishAnimation = true, .hasStartAnimation = true});
    StartCoroutine(Materialize());
}

// It sets off from next to the ship, so it stays harmless until it is home.
Coroutine DarkCorvusBehavior::Materialize() {
    co_await Seconds{hopTime};
    SetHitBoxesActive(true);
}

Coroutine DarkCorvusBehavior::StrikeOnce() {
    bossMovement->StopMovement();   // it may still be gliding home
    GetNode()->SetWorldPosition(GameController::ShipPosition());
    InGameSound::Instance()->MiniBossTargetBomb();
    for (const auto& [start, blade, warning] : listShuriken) {
        blade->SetWorldPosition(start->WorldPosition());
        warning->Show(start->WorldPosition(), Position(), strikeWarningWidth);
    }
    co_await Seconds{strikeWarningTime};
    InGameSound::Instance()->BossClawThrough();
    // The lanes fade only as the shadow fires, so that the player doesn't fly back into it.
    sawChargeEffect->Play();
    for (const auto& [start, blade, warning] : listShuriken) {
        warning->Warn(start->WorldPosition(), Position(), strikeWarningWidth, strikeTime);
        blade->SetActive(true);
        TweenLocalX(blade, bladeEnd, strikeTime, {.ease = Ease::Linear});
    }
    co_await Seconds{strikeTime};
    for (const ShurikenAttack& attack : listShuriken) attack.shuriken->SetActive(false);
    GunAttack2r->Fire();
    InGameSound::Instance()->BossBulletMedium();
}

void DarkCorvusBehavior::Shot() { currentPhaseIndex > 0 && Random::gameplay.Chance(0.5f) ? Shot2() : Shot1(); }

void DarkCorvusBehavior::Shot1() {
    midChargeEffect->Play();
    GunAttack1->Fire();
    InGameSound::Instance()->MiniBossShootSmall();
}

void DarkCorvusBehavior::Shot2() {
    GunAttack2->Fire();
    InGameSound::Instance()->BossBulletMedium();
}

// Damage

// The first hit of the fight counts twice, and any hit breaks the phase's first hit box.
void DarkCorvusBehavior::TakeDamage(float damage) {
    SetPieceBehavior::TakeDamage(damage);
    if (!std::exchange(life.hasBeenHit, true) && currentPhaseIndex == 0)
        UIInGame::Instance()->SetBossHealth(0, currentPhase->TakeDamage(damage));
    BossHitBox* decoy = hitboxes.at(currentPhase->hitBoxNames.front());
    if (!decoy->isBroken) decoy->HitBoxExplode();
}

void DarkCorvusBehavior::PhaseEnd() {
    SetPieceBehavior::PhaseEnd();
    life.canMove = life.canRotate = false;
    bossMovement->StopMovement();
    TweenWorldPosition(GetNode(), life.initPosition, glideTime);
    GetNode()->SetLocalRotation(0);
    rootAttackShuriken->SetActive(false);
    SetHitBoxesActive(true);
}

void DarkCorvusBehavior::SetHitBoxesActive(bool value) {
    for (const auto& [_, box] : hitboxes) box->GetNode()->SetActive(value);
}
