#pragma once

#include "game/battle/effects/warning_line.h"
#include "game/bosses/setpiece/angel_sword.h"
#include "game/bosses/setpiece/set_piece_behavior.h"

// The campaign's last boss: a knight with two chain swords and lasers in its wing tips. Its clips time the sword
// attacks, through the events that AngelAnimEvent forwards.
class BossAngelBehavior : public SetPieceBehavior {
public:
    enum class AnimEvent {
        None,
        ChangePhase,
        DrawCrossSlash,
        WithDrawCrossSlash,
        EndCrossSlash,
        DrawSingleSlash,
        EndSingleSlash,
        EndOfStab,
        EndOfPullBack
    };
    // Ends the wait for that event, if there is one.
    void Raise(AnimEvent event);

    void SpawnBoss() override;
    void PhaseEnd() override;
    void BossDie() override;

private:
    enum class SwordAttack { SingleSlash = 1, CrossSlash, Skewer, Dive, TwinLasers = 6 };
    struct Arm {
        Node* hand = nullptr;   // points along its down vector
        AngelSword* sword = nullptr;
        LaserBeam *lazerAttack4 = nullptr, *lazerAttack6 = nullptr;
        RECORD(hand, sword, lazerAttack4, lazerAttack6)
    };

    // angel.cpp
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;
    Coroutine ToPhase1();
    Coroutine ToPhase2();   // a second transformation, which no phase uses
    Coroutine Stunned() override;
    Coroutine Fight(std::vector<SwordAttack> attacks, std::optional<SwordAttack> opening = {});
    Coroutine WaitFor(AnimEvent event);
    void DrawSwords(float duration, AngelSword::Blade blade);
    void UndrawSwords(float duration);

    // angel_attacks.cpp
    Coroutine ChooseSwordAttack(SwordAttack attack);
    Coroutine Attack1();   // a single slash, which no phase uses
    Coroutine Attack2();   // the cross slash
    Coroutine Attack3();   // the skewer
    Coroutine Attack4();   // the dive
    Coroutine Attack5();   // spiral volleys
    Coroutine Attack6();   // twin lasers
    Coroutine Stab(bool isRight);
    Coroutine Aim(bool isRight, int animIndex, float turnSpeed);
    Coroutine PullBack(Node* hand);
    void HoldStill(bool value);
    const Arm& ArmOf(bool isRight) const { return isRight ? right : left; }

    static constexpr AngelSword::Blade restingBlade{1};
    static constexpr float relaxTime = 0.5f;   // s for a hand to turn back

    AnimEvent awaited = AnimEvent::None;

    Arm left, right;
    Gun *spiralShot1 = nullptr, *spiralShot2 = nullptr;
    std::vector<WarningLine*> warnings;   // one for each leg of a thrust
    float aimLockTime = 0.45f;            // s for which a thrust's path is shown before it strikes
    std::vector<Visual*> phase2Sprites;
    Node* phase2Mask = nullptr;
    METHODS(Attack1, ToPhase2)
    PROPERTIES(SetPieceBehavior, left, right, spiralShot1, spiralShot2, warnings, aimLockTime, phase2Sprites,
               phase2Mask)
};
