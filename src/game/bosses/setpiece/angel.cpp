#include "game/bosses/setpiece/angel.h"

#include "game/bosses/framework/boss.h"

namespace {

constexpr float attackPause = 1;      // s
constexpr float recoverTime = 0.2f;   // s after a stun
constexpr float showSpacing = 0.7f;   // units between the pieces when it shows off its swords
constexpr float roarShake = 0.6f;     // s

}   // namespace

class BossAngel : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(BossAngel)
COMPONENT(BossAngelBehavior)

// Forwards the events of the Angel's clips to its behaviour.
class AngelAnimEvent : public Component {
    using Event = BossAngelBehavior::AnimEvent;

    void ChangePhase() { Raise(Event::ChangePhase); }
    void DrawCrossSlash() { Raise(Event::DrawCrossSlash); }
    void WithDrawCrossSlash() { Raise(Event::WithDrawCrossSlash); }
    void EndCrossSlash() { Raise(Event::EndCrossSlash); }
    void DrawSingleSlash() { Raise(Event::DrawSingleSlash); }
    void EndSingleSlash() { Raise(Event::EndSingleSlash); }
    void EndOfStab() { Raise(Event::EndOfStab); }
    void EndOfPullBack() { Raise(Event::EndOfPullBack); }
    void Raise(Event event) { GetNode()->GetInParents<BossAngelBehavior>()->Raise(event); }

    METHODS(ChangePhase, DrawCrossSlash, WithDrawCrossSlash, EndCrossSlash, DrawSingleSlash, EndSingleSlash, EndOfStab,
            EndOfPullBack)
    REQUIRED_EVENTS(ChangePhase, DrawCrossSlash, WithDrawCrossSlash, EndCrossSlash, EndOfStab, EndOfPullBack)
    PROPERTIES(Component)
};
COMPONENT(AngelAnimEvent)

void BossAngelBehavior::Raise(AnimEvent event) {
    if (awaited == event) awaited = AnimEvent::None;
}

Coroutine BossAngelBehavior::WaitFor(AnimEvent event) {
    awaited = event;
    co_await Until{[this] { return awaited == AnimEvent::None; }};
}

// It flies in with folded wings.
void BossAngelBehavior::SpawnBoss() {
    SetPieceBehavior::SpawnBoss();
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 1, .looping = true, .hasFinishAnimation = true});
}

// Phases

Coroutine BossAngelBehavior::Phase1Action() {
    co_await ToPhase1();
    StartPhase();
    co_await Seconds{1};
    std::vector attacks{SwordAttack::Skewer};
    co_await Fight(attacks);
}

Coroutine BossAngelBehavior::Phase2Action() {
    co_await Stunned();
    std::vector attacks{SwordAttack::Skewer, SwordAttack::Skewer, SwordAttack::CrossSlash, SwordAttack::TwinLasers};
    co_await Fight(attacks);
}

Coroutine BossAngelBehavior::Phase3Action() {
    co_await Stunned();
    std::vector attacks{SwordAttack::CrossSlash, SwordAttack::Skewer, SwordAttack::Dive, SwordAttack::TwinLasers};
    co_await Fight(attacks, SwordAttack::Dive);
}

// Plays the attacks in a new random order each round. `opening` replaces the very first.
Coroutine BossAngelBehavior::Fight(std::vector<SwordAttack> attacks, std::optional<SwordAttack> opening) {
    StartCoroutine(Attack5());
    for (;;) {
        Random::gameplay.Shuffle(attacks);
        for (SwordAttack attack : attacks) {
            co_await ChooseSwordAttack(std::exchange(opening, {}).value_or(attack));
            co_await Seconds{attackPause};
        }
    }
}

// Transitions

Coroutine BossAngelBehavior::ToPhase1() {
    baseEnemy->ExitActionLoop();
    co_await WaitFor(AnimEvent::ChangePhase);
    Roar(roarShake);
    DrawSwords(0.2f, {6, showSpacing});
    co_await Seconds{0.9f};
    UndrawSwords(1);
    co_await Seconds{1};
}

Coroutine BossAngelBehavior::ToPhase2() {
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 2});
    co_await WaitFor(AnimEvent::ChangePhase);
    DrawSwords(0.1f, restingBlade);
    co_await WaitFor(AnimEvent::ChangePhase);
    DrawSwords(0.65f, {5, showSpacing});
    co_await Seconds{1};
    UndrawSwords(1);
    co_await WaitFor(AnimEvent::ChangePhase);
    co_await Seconds{1};
    for (Visual* sprite : phase2Sprites) sprite->alpha = 1;
    phase2Mask->SetLocalPosition({});
    phase2Mask->SetActive(true);
}

Coroutine BossAngelBehavior::Stunned() {
    const int index = currentPhaseIndex - 1;
    BeginStun(index);
    co_await Seconds{StunLength(index)};
    EndStun();
    StartPhase();
    co_await Seconds{recoverTime};
}

void BossAngelBehavior::PhaseEnd() {
    SetPieceBehavior::PhaseEnd();
    UndrawSwords(0);   // at once: the next clip would swing a drawn blade through the ship
    for (const Arm* arm : {&left, &right}) RotateTo(arm->hand, 0, relaxTime, {.delay = 0.1f});
}

// It drops its swords as it dies.
void BossAngelBehavior::BossDie() {
    SetPieceBehavior::BossDie();
    for (const Arm* arm : {&left, &right}) {
        for (Collider* piece : arm->hand->GetAllInChildren<Collider>()) piece->SetEnabled(false);
    }
}

void BossAngelBehavior::DrawSwords(float duration, AngelSword::Blade blade) {
    InGameSound::Instance()->BossClawThrough();
    for (const Arm* arm : {&left, &right}) arm->sword->DrawSword(duration, blade);
}

void BossAngelBehavior::UndrawSwords(float duration) {
    for (const Arm* arm : {&left, &right}) arm->sword->UndrawSword(duration, restingBlade);
}
