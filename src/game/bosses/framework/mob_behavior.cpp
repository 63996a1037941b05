#include "game/bosses/framework/mob_behavior.h"

#include "game/battle/effects/camera_shake.h"
#include "game/battle/effects/play_effect.h"
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/core/in_game_sound.h"
#include "game/session/quests/quest_data_collection.h"
#include "platform/animation/animator.h"

namespace {

constexpr float firstBlast = 0.55f;   // s from death to the explosion sound
constexpr float dyingTime = 4.4f;     // s from death to the final explosion
constexpr float lastShake = 1;        // s
constexpr Vec2 aboveScreen{0, 15};
constexpr float recoverTime = 0.5f;   // s, after a stun

void CollectTagged(const Node& parent, std::string_view tag, std::vector<Node*>& found) {
    for (size_t index = 0; index < parent.ChildCount(); ++index) {
        Node* child = parent.Child(index);
        if (child->tag == tag) found.push_back(child);
        CollectTagged(*child, tag, found);
    }
}

}   // namespace

void MobBehavior::Validate(Reader& reader) const {
    PhasedBehavior::Validate(reader);
    if (phases.size() != 3) reader.Error("needs three phases");
}

void MobBehavior::OnCreate() {
    PhasedBehavior::OnCreate();
    CollectTagged(*GetNode(), "Invisible", hardModeParts);
    Pooling& pool = Pooling::Instance();
    pool.Prewarm(bossExplodeDie1, "Effects/", 1);
    pool.Prewarm(bossExplodeDie2, "Effects/", 1);
    pool.Prewarm(bossExplodeObject, "Effects/", 3);
    pool.Prewarm(bossExplodePhase, "Effects/", 1);
}

// The animator runs only from now on, and forgets earlier triggers.
void MobBehavior::OnBecameVisible() {
    const int index = std::exchange(entryAction, 0);
    if (index == 0 || currentPhase) return;
    animator->SetEnabled(true);
    baseEnemy->PlayAnimationState(
        AnimatorState::Action,
        {.index = index, .looping = true, .hasFinishAnimation = true, .hasStartAnimation = true});
}

void MobBehavior::OnDisable() {
    FightBehavior::OnDisable();
    if (UIInGame* hud = UIInGame::Instance()) hud->HideBossHealthBar();
}

void MobBehavior::SpawnBoss() {
    for (const auto& [_, box] : hitboxes) box->Init(this);
    UIInGame::Instance()->ShowBossHealthBar(false, true);
    dead = false;
    ShowHardModeParts(false);
}

void MobBehavior::ShowHardModeParts(bool value) {
    for (Node* part : hardModeParts) part->SetActive(value);
}

Coroutine MobBehavior::FinishEntry(Entry entry) {
    baseEnemy->ExitActionLoop();
    if (entry.roarDelay > 0) co_await Seconds{entry.roarDelay};
    ShowHardModeParts(IsHardMode());
    Roar();
    co_await Seconds{entry.duration - entry.roarDelay};
}

void MobBehavior::Roar(float shakeTime) {
    InGameSound::Instance()->BossRoar();
    CameraShake::Instance().Shake(shakeTime);
}

bool MobBehavior::IsHardMode() { return GameController::Instance()->isHardMode(); }

Coroutine MobBehavior::Charge(Particles* effect) {
    effect->Play();
    co_await Seconds{effect->duration};
}

Coroutine MobBehavior::DelayAction(float seconds, Coroutine action) {
    co_await Seconds{seconds};
    co_await action;
}

void MobBehavior::StartNewPhase() {
    const bool isHard = IsHardMode();
    switch (currentPhaseIndex) {
        case 0: StartCoroutine(isHard ? Phase1ActionHard() : Phase1Action()); break;
        case 1: StartCoroutine(isHard ? Phase2ActionHard() : Phase2Action()); break;
        case 2: StartCoroutine(isHard ? Phase3ActionHard() : Phase3Action()); break;
        default: break;
    }
}

Coroutine MobBehavior::Phase1Action() {
    StartPhase();
    co_await Seconds{1};
}

Coroutine MobBehavior::Phase2Action() {
    co_await Stunned();
    StartPhase();
    co_await Seconds{1};
}

Coroutine MobBehavior::Phase3Action() {
    co_await Stunned();
    StartPhase();
    co_await Seconds{2};
}

void MobBehavior::StartPhase() {
    StartCoroutine(EnableHitBox(0));
    UIInGame::Instance()->ShowBossHealthBar(true, false);
}

Coroutine MobBehavior::EnableHitBox(float invulnerableDelay) {
    for (const std::string& name : currentPhase->hitBoxNames) ActiveInvulnerableHitBox(name);
    currentPhase->SetPhaseHealth(baseEnemy->health.maxHealth * currentPhase->phaseHealthPercento / 100);
    co_await MakeVulnerable(invulnerableDelay);
}

void MobBehavior::TakeDamage(float damage) {
    InGameSound::Instance()->BossGetHit();
    baseEnemy->health.TakeDamage(damage);
    UIInGame::Instance()->SetBossHealth(currentPhaseIndex, currentPhase->TakeDamage(damage));
    if (!currentPhase->IsPhaseOver()) return;
    for (const std::string& name : currentPhase->hitBoxNames) hitboxes.at(name)->HitBoxExplode();
    FinishPhase();
}

void MobBehavior::HitBoxBroken(Node*, BossHitBox*) {
    currentPhase->ShowDamagedParts(true);
    InGameSound::Instance()->BossPartExplode();
}

void MobBehavior::PhaseEnd() {
    EndAttacks();
    baseEnemy->PlayAnimationState(AnimatorState::Idle);
    UIInGame::Instance()->HideBossHealthBar();
}

void MobBehavior::BossDie() {
    EndFight();
    UIInGame::Instance()->HideBossHealthBar();
    StartCoroutine(DeadAnimation());
    QuestDataCollection::Instance().KillBoss();
}

float MobBehavior::StunLength(int animIndex) const { return animator->Length(animIndex == 0 ? "Stunned" : "Stunned2"); }

Coroutine MobBehavior::Stun(int animIndex) {
    BeginStun(animIndex);
    co_await Seconds{StunLength(animIndex)};
    baseEnemy->PlayAnimationState(AnimatorState::Idle);
    co_await Seconds{recoverTime};
    EndStun();
}

void MobBehavior::BeginStun(int animIndex) {
    bossMovement->PauseMovement();
    baseEnemy->Bob(false, true);
    for (const std::string& name : currentPhase->hitBoxNames) ActiveInvulnerableHitBox(name);
    baseEnemy->PlayAnimationState(AnimatorState::Stunned, {.index = animIndex});
    PlayWholeEffect(bossExplodePhase, Position());
    ThrowDebris();
}

void MobBehavior::EndStun() {
    baseEnemy->PlayAnimationState(AnimatorState::Idle);
    bossMovement->PlayMovement();
    baseEnemy->Bob(true, true);
}

Coroutine MobBehavior::DeadAnimation() {
    bossMovement->StopMovement();
    baseEnemy->PlayAnimationState(AnimatorState::Dead);
    CameraShake::Instance().Shake(dyingTime, 0.1f);
    PlayWholeEffect(bossExplodeDie1, Position());
    co_await Seconds{firstBlast};
    InGameSound::Instance()->BossExplodeDead();
    co_await Seconds{dyingTime - firstBlast};
    CameraShake::Instance().Shake(lastShake, 0.2f);
    float seconds = PlayWholeEffect(bossExplodeDie2, Position());
    co_await NextFrame{};   // when its light is there to hide that the body disappears
    BreakApart(1.5f);
    GameController::Instance()->DropGold(baseEnemy, Position());
    GetNode()->SetWorldPosition(aboveScreen);
    OnFinalExplosion();
    co_await Seconds{seconds};
    GameController::Instance()->RemoveEnemy(baseEnemy, false, true);
}

void MobBehavior::ActiveInvulnerableHitBox(const std::string& hitBoxName) {
    if (BossHitBox* box = FindHitBox(hitBoxName)) box->Init(this);
}
