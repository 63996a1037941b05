/*
 * Implements what all enemies share: set-up, behaviors, damage, drifting, bobbing and animation.
 * SetProp or SetMiniProp gives the enemy its health, and OnEnable clears the dead state for each
 * new life. Damage arrives through OnContactBegin or directly through TakeDamage, which hands a
 * beaten enemy to GameController. Drifting and turning move the node itself, while bobbing moves
 * what Body() returns.
 */
#include "game/battle/enemies/base_enemy.h"

#include "game/battle/effects/play_effect.h"
#include "game/battle/enemies/attack.h"
#include "game/battle/enemies/dive.h"
#include "game/battle/enemies/stalk.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/battle/projectiles/bullet.h"
#include "game/core/event_dispatcher.h"
#include "game/core/in_game_sound.h"
#include "game/data/levels/definitions.h"
#include "game/data/levels/difficulty.h"
#include "game/data/static.h"
#include "game/services/analytics/analytic_in_game.h"
#include "game/session/quests/quest_data_collection.h"
#include "platform/animation/animator.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/visual.h"

namespace {

constexpr float belowScreen = 1.5f;     // units below the play area at which a drifting enemy is removed
constexpr float explosionTime = 1.5f;   // s
constexpr float turnTime = 0.2f;        // s
constexpr float restTime = 0.2f;        // s for the body to return to rest
constexpr int scoreEnemy = 300;         // per enemy removed in an online match

// Added to the colours of an enemy that is hit. An opaque light would cover its outline.
constexpr Color hitLight{0.66f, 0.39f, 0.13f, 0};

}   // namespace

void BaseEnemy::OnCreate() {
    boxCollider = GetNode()->Get<Collider>();
    animator = Body() ? Body()->Get<Animator>() : nullptr;
    Node* flash = GetNode()->FindDescendant("Flash");
    flashRenderer = flash ? flash->Get<Visual>() : nullptr;
    // A color set on the visual wins; only an unset one gets the default light.
    if (flashRenderer && flashRenderer->flashColor == Color{}) flashRenderer->flashColor = hitLight;
}

void BaseEnemy::SetPreference() {
    if (animator) animator->SetEnabled(false);
}

void BaseEnemy::Init(const Enemy& enemy, const EnemySlot&) {
    // The animator rests until OnBecameVisible switches it on.
    if (animator) animator->SetEnabled(false);
    enemyType = enemy.enemyType;
}

void BaseEnemy::SetProp(const Enemy& enemy, const MobBehaviorDifficult& difficult, const EnemySlot& slot,
                        const DifficultScaling& difficultScaling) {
    // Also clears what an earlier life left behind, such as drifting and carried gold.
    SetMiniProp(enemy.baseHP);
    enemyType = enemy.enemyType;
    enemySlot = slot;
    bulletSpeed = difficultScaling.bulletSpeed * difficult.bulletSpeed;
    for (BehaviorType behavior : enemy.behaviors) {
        if (behavior == BehaviorType::Dive) AddBehavior<Dive>(behavior);
        if (behavior == BehaviorType::Stalk) AddBehavior<Stalk>(behavior);
        if (behavior == BehaviorType::Shoot) AddBehavior<Attack>(behavior);
    }
}

template <class Behavior>
void BaseEnemy::AddBehavior(BehaviorType type) {
    // An enemy that is set up again keeps the components it has, so none is added twice. Behaviors
    // missing from the new list are not removed here.
    if (!behaviors.contains(type)) behaviors[type] = GetNode()->Add<Behavior>();
}

void BaseEnemy::SetMiniProp(float health) {
    this->health.Set(health);
    atEndPoint = false;
    goldCarry = 0;
    isFloating = false;
}

void BaseEnemy::InitMinion() {
    // Minions get their type and behaviors here instead of from a level's Enemy entry.
    enemyType = EnemyType::Creep;
    AddBehavior<Attack>(BehaviorType::Shoot);
    AddBehavior<Dive>(BehaviorType::Dive);
}

void BaseEnemy::ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                                  float bulletSpeedMod) {
    // Computed from the factors and not from the current speed, so repeated calls don't add up:
    // factors of 5, 1.2 and 0.5 give 3 each time.
    bulletSpeed = difficultScaling.bulletSpeed * mobDifficult.bulletSpeed * bulletSpeedMod;
}

void BaseEnemy::OnEnable() {
    // Without this, an enemy that is enabled again would ignore all damage.
    isDead = false;
    if (flashRenderer) flashRenderer->flash = 0;
}

void BaseEnemy::OnBecameVisible() {
    if (animator) animator->SetEnabled(true);
    inScreen = true;
}

void BaseEnemy::OnBecameInvisible() { inScreen = false; }

// Free means that each behavior is free and the enemy isn't busy itself. One without behaviors
// depends on isDoingSomething alone.
bool BaseEnemy::isFree() const {
    for (const auto& [_, behavior] : behaviors) {
        if (!behavior->isFree()) return false;
    }
    return !isDoingSomething;
}

void BaseEnemy::ActionEnd(ActionType action) {
    // Dives are the only actions whose end is announced.
    if (action == ActionType::Dive) PostEvent(EventID::DIVE_END, this);
}

void BaseEnemy::Floating(float floatSpeed) {
    isFloating = true;
    this->floatSpeed = floatSpeed;
}

void BaseEnemy::Update() {
    if (!isFloating) return;
    GetNode()->SetWorldPosition(GetNode()->WorldPosition() - Vec2{0, floatSpeed * Time::Delta()});
    // With the lower edge at -10, the enemy is removed once it is below -11.5.
    if (GetNode()->WorldPosition().y >= Static::MinY() - belowScreen) return;
    isFloating = false;
    // Passes false where TakeDamage passes true, since this enemy drifted away and wasn't killed.
    GameController::Instance()->RemoveEnemy(this, false, true);
}

void BaseEnemy::OnContactBegin(const Contact& contact) {
    // Contacts count only on screen, so bullets can't hit enemies that are still on their way in.
    if (!inScreen) return;
    if (HitShip(*contact.other) || !contact.OtherHasTag("Bullet")) return;
    auto* bullet = contact.other->Get<Bullet>();
    if (!bullet) return;
    // HitEnemy has to leave the bullet's damage intact, as the next line still reads it.
    bullet->HitEnemy(this);
    TakeDamage(bullet->damage);
}

void BaseEnemy::TakeDamage(float damage) {
    // Several bullets may strike in the same frame. Those after the deadly one must not remove the
    // enemy or count the kill again.
    if (isDead) return;
    HitFlash();
    InGameSound::Instance()->MiniBossGetHit();
    if (!health.TakeDamage(damage)) return;
    // Set before the calls below, so damage that arrives while they run is ignored.
    isDead = true;
    // Plays at the enemy's position, so it comes before the removal.
    ShowExplosion();
    GameController::Instance()->RemoveEnemy(this, true, true);
    QuestDataCollection::Instance().KilledEnemy();
}

void BaseEnemy::ShowExplosion() const { PlayEffect(explodeEffectName, GetNode()->WorldPosition(), explosionTime); }

void BaseEnemy::ReportKill(const std::string& kind) {
    AnalyticInGame::KillEnemy(kind);
    InGameSound::Instance()->EnemyDie();
}

void BaseEnemy::Die(bool) {
    // Tells a running Bobbing coroutine to end and to bring the body back to rest.
    isBobing = false;
    backToZero = true;
    if (flashRenderer) flashRenderer->flash = 0;
    isFloating = false;
    // The argument is ignored here, so the score is added whether the enemy was killed or just
    // removed. Without a battle there is nothing to add it to.
    if (GameController* battle = GameController::Instance()) battle->AddMatchScore(scoreEnemy);
}

void BaseEnemy::HitFlash() {
    // A flash that is still fading isn't restarted, so rapid fire makes the enemy flicker instead
    // of keeping it lit.
    if (!flashRenderer || flashRenderer->flash > 0 || !GetNode()->IsActiveInHierarchy()) return;
    flashRenderer->flash = maxFlashAlpha;
    TweenFlash(flashRenderer, 0, flashTime, {.ease = Ease::Linear});
}

void BaseEnemy::Bob(bool start, bool backToZero) {
    // Stored even if nothing starts, because a running coroutine reads it when it ends.
    this->backToZero = backToZero;
    isBobing = start;
    // Stopping only clears the flag, which the coroutine notices on its next frame. If bobbing is
    // switched on again before that, the same coroutine carries on and no second one starts.
    if (!start || bobbing.IsRunning()) return;
    // The tween and the coroutine both set the body's height and would fight over it.
    restTween.Stop();
    bobbing = StartCoroutine(Bobbing());
}

// Constant speed over the middle half of the range, slowing to a stop at both ends.
Coroutine BaseEnemy::Bobbing() {
    Node* body = Body();
    // Braking from full speed takes speed² / (2 * braking) = bobOffset / 2, just the outer half of
    // the range. A speed of 0.4 and an offset of 0.2 give a braking of 0.8 and a stopping distance
    // of 0.1.
    float speed = bobSpeed, braking = bobSpeed * bobSpeed / bobOffset, direction = -1;
    while (body && isBobing) {
        Vec2 position = body->LocalPosition();
        position.y += direction * speed * Time::Delta();
        body->SetLocalPosition(position);
        float ahead = position.y * direction;   // distance past the center
        // If the body stops just short of the end, the speed turns negative and carries it back
        // without a change of direction.
        if (ahead > bobOffset / 2) speed -= braking * Time::Delta();
        else if (ahead < -bobOffset / 2) speed += braking * Time::Delta();
        if (ahead > bobOffset) direction = -direction;
        co_await NextFrame{};
    }
    if (body && backToZero) restTween = TweenLocalY(body, 0, restTime);
}

Tween BaseEnemy::FaceShip() {
    Node* node = GetNode();
    // The ship's position is read once, so the turn doesn't follow a ship that moves on. It takes
    // the same time for any angle.
    const float angle = AngleToFace(*node, GameController::ShipPosition() - node->WorldPosition());
    return TweenLocalRotation(node, node->LocalRotation() + angle, turnTime);
}

void BaseEnemy::PlayAnimationState(AnimatorState state, AnimationOptions options) {
    if (!animator) return;
    switch (state) {
        case AnimatorState::Idle:
        case AnimatorState::Flying:
            // Clears the flags that hold the other states, or the animator could stay in a loop or
            // a stun.
            for (const char* name : {"Dead", "Stunned", "AttackLoop", "ActionLoop"}) animator->Set(name, false);
            animator->Set("Flying", state == AnimatorState::Flying);
            break;
        case AnimatorState::Dead:
            animator->Set("Dead", true);
            animator->Trigger("Die");
            break;
        case AnimatorState::Attack: TriggerAttack(options); break;
        case AnimatorState::Action:
            // An action ends a stun; an attack leaves that flag alone.
            animator->Set("Stunned", false);
            TriggerAction(options);
            break;
        case AnimatorState::Stunned:
            animator->Set("Stunned", true);
            animator->Set("AnimIndex", static_cast<float>(options.index));
            animator->Trigger("Stun");
            break;
    }
}

void BaseEnemy::TriggerAttack(AnimationOptions options) { TriggerAnimation("Attack", options); }

void BaseEnemy::TriggerAction(AnimationOptions options) { TriggerAnimation("Action", options); }

// Builds the parameter names from `kind`: "Attack" sets AttackLoop and AttackIndex and fires
// SubAttack and Attack. The triggers come last, so the transition they start finds the new values
// in place.
void BaseEnemy::TriggerAnimation(const std::string& kind, AnimationOptions options) {
    if (!animator) return;
    animator->Set(kind + "Loop", options.looping);
    animator->Set("HasEnd", options.hasFinishAnimation);
    animator->Set("HasStart", options.hasStartAnimation);
    animator->Set(kind + "Index", static_cast<float>(options.index));
    animator->Trigger("Sub" + kind);
    animator->Trigger(kind);
}

void BaseEnemy::ExitAttackLoop() {
    // Clears only the loop flag; how the animation then ends is up to the animator.
    if (animator) animator->Set("AttackLoop", false);
}

void BaseEnemy::ExitActionLoop() {
    if (animator) animator->Set("ActionLoop", false);
}

float BaseEnemy::GetCurrentAnimStateDuration() const {
    // Without an animator or a playing clip the length is 0, so code that waits for it doesn't
    // hang.
    const Clip* clip = animator ? animator->PlayingClip() : nullptr;
    return clip ? clip->length : 0;
}

std::string BaseEnemy::GetCurrentAnimation() const {
    const Clip* clip = animator ? animator->PlayingClip() : nullptr;
    return clip ? clip->name : "";
}

float BaseEnemy::GetAnimtionLengthByName(const std::string& animationName) const {
    return animator ? animator->Length(animationName) : 0;
}

COMPONENT(BaseEnemy)
