/*
 * Runs the boss's attacks as coroutines, the sword ones timed by events from their clips. The
 * skewer and the dive's stabs share one course: Aim turns a hand with the ship, a warning line
 * shows the path while the hand keeps still, the sword strikes, and PullBack leaves the clip's
 * loop. The whole boss has a single awaited event, so waits have to follow one another. The swords
 * move on their own once started, and the attacks either poll them or count the seconds.
 */
#include "game/battle/effects/camera_shake.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/aiming.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/bosses/setpiece/angel.h"

namespace {

constexpr float outwardLimit = 10;       // degrees that a hand can aim away from the body
constexpr float warningWidth = 0.7f;     // units
constexpr float warningOverlap = 0.3f;   // s for which a warning stays while the blade is on its way
constexpr float strikeShake = 0.15f;     // s

constexpr float skewerTurnSpeed = 250;   // degrees/s
constexpr float skewerSpeed = 32;        // units/s
constexpr float skewerSpacing = 0.55f;   // units

constexpr float diveDelay = 1, diveTime = 1;                   // s
constexpr float diveMaxX = 2, diveY = -1.5f;                   // units
constexpr float diveLaserWarning = 0.25f, diveLaserTime = 6;   // s
constexpr int stabCount = 5;
constexpr float stabTurnSpeed = 500;   // degrees/s
constexpr AngelSword::Blade stabBlade{8};
constexpr float stabTime = 0.2f, stabHoldTime = 0.2f;   // s

// With the default spacing of 0.55 units, the cross slash reaches 15 * 0.55 = 8.25 units from the
// hand and the single slash 12 * 0.55 = 6.6.
constexpr AngelSword::Blade crossBlade{15}, slashBlade{12};
constexpr float slashTime = 0.2f, retractTime = 0.1f;   // s

// The warning and the beam add up to 1.5 s, so the attack's 1.75 s outlast them before the lasers
// are cancelled.
constexpr float twinLaserWarning = 0.5f, twinLaserTime = 1, twinLaserAttackTime = 1.75f;   // s
constexpr float spiralCoolDown = 1.5f;                                                     // s

}   // namespace

// The cross slash and the twin lasers always come as a pair.
Coroutine BossAngelBehavior::ChooseSwordAttack(SwordAttack attack) {
    switch (attack) {
        case SwordAttack::SingleSlash: co_await Attack1(); break;
        case SwordAttack::Skewer: co_await Attack3(); break;
        case SwordAttack::Dive: co_await Attack4(); break;
        case SwordAttack::CrossSlash:
            co_await Attack2();
            co_await Attack6();
            break;
        case SwordAttack::TwinLasers:
            co_await Attack6();
            co_await Attack2();
            break;
    }
}

Coroutine BossAngelBehavior::Attack1() {
    const bool isRight = Random::gameplay.Chance(0.5f);
    AngelSword* sword = ArmOf(isRight).sword;
    baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = isRight ? 2 : 3});
    co_await WaitFor(AnimEvent::DrawSingleSlash);
    sword->DrawSword(slashTime, slashBlade);
    // The draw counts as attacking until the tip is in its slot, so the blade is at full length
    // before it goes back.
    co_await Until{[sword] { return !sword->IsAttacking(); }};
    sword->UndrawSword(slashTime, restingBlade);
    co_await WaitFor(AnimEvent::EndSingleSlash);
}

Coroutine BossAngelBehavior::Attack2() {
    baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 1});
    InGameSound::Instance()->MiniBossCharge();
    co_await WaitFor(AnimEvent::DrawCrossSlash);
    DrawSwords(slashTime, crossBlade);
    co_await WaitFor(AnimEvent::WithDrawCrossSlash);
    UndrawSwords(retractTime);
    co_await WaitFor(AnimEvent::EndCrossSlash);
}

Coroutine BossAngelBehavior::Attack3() {
    // The path is planned from the sword's pose and shown before the strike, so the boss must not
    // drift in between.
    HoldStill(true);
    const bool isRight = Random::gameplay.Chance(0.5f);
    const Arm& arm = ArmOf(isRight);
    co_await Aim(isRight, isRight ? 2 : 3, skewerTurnSpeed);
    // Planned only once the aim is over, and fixed from here on: the ship has aimLockTime to leave
    // the path. The thrust gets this same path, so it goes where the lines were drawn.
    const SwordPath path = arm.sword->PlanImpale(GameController::ShipPosition(), skewerSpacing);
    auto warning = warnings.begin();
    for (const SwordSegment& leg : path.Segments()) {
        // A leg no longer than one link gets no line and uses none up. Once the lines run out,
        // further legs go unmarked.
        const bool staysOutside = leg.segmentLength <= skewerSpacing;
        if (staysOutside || warning == warnings.end()) continue;
        (*warning++)->Warn(leg.startPoint, leg.EndPoint(), warningWidth, aimLockTime + warningOverlap);
    }
    co_await Seconds{aimLockTime};
    arm.sword->Impale(path, skewerSpeed, skewerSpacing);
    InGameSound::Instance()->BossClawThrough();
    CameraShake::Instance().Shake(strikeShake);
    // This covers the thrust out, the hold, the retreat and the rest after it.
    co_await Until{[sword = arm.sword] { return !sword->IsAttacking(); }};
    co_await PullBack(arm.hand);
    HoldStill(false);
}

Coroutine BossAngelBehavior::Attack4() {
    HoldStill(true);
    // Read after the pause, so that the dive ends by returning to the place where the movement was
    // halted.
    const Vec2 origin = Position();
    // Only x follows the ship, and only within the limits: a ship at x = 3.4 gives a dive to (2,
    // -1.5).
    const Vec2 divePoint{std::clamp(GameController::ShipPosition().x, -diveMaxX, diveMaxX), diveY};
    for (const Arm* arm : {&left, &right})
        FireLaser(arm->lazerAttack4, diveLaserWarning, diveLaserTime, &InGameSound::MiniBossLaser);
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 3});
    warnings.front()->Warn(origin, divePoint, 2 * warningWidth, diveDelay);
    co_await Seconds{diveDelay};
    InGameSound::Instance()->MiniBossDive();
    co_await TweenWorldPosition(GetNode(), divePoint, diveTime);
    bool isRight = Random::gameplay.Chance(0.5f);
    // The sides take turns, so with five stabs the side drawn first strikes three times and the
    // other twice.
    for (int stab = 0; stab < stabCount; ++stab, isRight = !isRight) co_await Stab(isRight);
    co_await TweenWorldPosition(GetNode(), origin, diveTime);
    for (const Arm* arm : {&left, &right}) arm->lazerAttack4->CancelLaser();
    HoldStill(false);
}

Coroutine BossAngelBehavior::Stab(bool isRight) {
    const Arm& arm = ArmOf(isRight);
    co_await Aim(isRight, isRight ? 4 : 5, stabTurnSpeed);
    const Node& sword = *arm.sword->GetNode();
    // One spacing beyond the tip's slot: the tip stops at 8 * 0.55 = 4.4 units, and the line runs
    // to 9 * 0.55 = 4.95.
    const Vec2 tip = sword.ToWorld({0, -stabBlade.spacing * (stabBlade.pieceCount + 1)});
    warnings.front()->Warn(sword.WorldPosition(), tip, warningWidth, aimLockTime + warningOverlap);
    co_await Seconds{aimLockTime};
    arm.sword->DrawSword(stabTime, stabBlade);
    InGameSound::Instance()->BossClawThrough();
    CameraShake::Instance().Shake(strikeShake);
    // Counted from the start of the draw, so the blade stays out for about stabHoldTime.
    co_await Seconds{stabTime + stabHoldTime};
    arm.sword->UndrawSword(retractTime, restingBlade);
    co_await PullBack(arm.hand);
}

// Never returns by itself; whoever runs it has to stop it.
Coroutine BossAngelBehavior::Attack5() {
    for (;;) {
        spiralShot1->Fire();
        spiralShot2->Fire();
        {
            // Lives only in this block, so that the sound ends with the volleys and not after the
            // cooldown.
            LoopingSound sound(&InGameSound::BossBulletSmall);
            co_await Until{[this] { return !spiralShot1->isShooting && !spiralShot2->isShooting; }};
        }
        co_await Seconds{spiralCoolDown};
    }
}

Coroutine BossAngelBehavior::Attack6() {
    for (const Arm* arm : {&left, &right})
        FireLaser(arm->lazerAttack6, twinLaserWarning, twinLaserTime, &InGameSound::MiniBossLaser);
    co_await Seconds{twinLaserAttackTime};
    for (const Arm* arm : {&left, &right}) arm->lazerAttack6->CancelLaser();
}

// Winds up, with the hand following the ship until the clip ends the aim.
Coroutine BossAngelBehavior::Aim(bool isRight, int animIndex, float turnSpeed) {
    Node* hand = ArmOf(isRight).hand;
    // PullBack doesn't wait for its turn back, which may still be running and would fight the aim.
    Tweens::StopAll(*hand);
    baseEnemy->PlayAnimationState(AnimatorState::Attack,
                                  {.index = animIndex, .looping = true, .hasFinishAnimation = true});
    // Polls the event instead of using WaitFor, because the hand has to turn in every frame of the
    // wait.
    for (awaited = AnimEvent::EndOfStab; awaited != AnimEvent::None;) {
        // The hand's rotation is set relative to its parent, so the parent's world rotation comes
        // off the wanted one.
        const float wanted = Facing(DirectionToShip(hand->WorldPosition())) - hand->Parent()->WorldRotation();
        const float angle = MoveTowards(WrapAngle(hand->LocalRotation()), WrapAngle(wanted), turnSpeed * Time::Delta());
        // Limits each hand on one side only. At 250 degrees/s and a frame of 0.02 s, a right hand
        // at 8 degrees that wants 40 would step to 13, and is held at 10.
        hand->SetLocalRotation(isRight ? std::min(angle, outwardLimit) : std::max(angle, -outwardLimit));
        co_await NextFrame{};
    }
    InGameSound::Instance()->MiniBossTargetBomb();
}

// Must follow every Aim, whose clip loops until it is told to leave. It returns as soon as the
// hand starts to turn back.
Coroutine BossAngelBehavior::PullBack(Node* hand) {
    baseEnemy->ExitAttackLoop();
    co_await WaitFor(AnimEvent::EndOfPullBack);
    RotateTo(hand, 0, relaxTime);
}

void BossAngelBehavior::HoldStill(bool value) {
    value ? bossMovement->PauseMovement() : bossMovement->PlayMovement();
    baseEnemy->Bob(!value, true);
}
