/*
 * Holds the state that enemies share: health, type, slot, bullet speed and the behaviors attached
 * to their node. SetProp fills it for a spawned enemy and adds the behavior components, isFree
 * combines their answers, and Frame moves a floating enemy down. Many methods are empty hooks that
 * callers can use on an enemy without animation or reactions of its own.
 */
#include "enemies/base_enemy.h"

#include "core/event_dispatcher.h"
#include "data/static.h"
#include "enemies/attack.h"
#include "enemies/dive.h"
#include "enemies/stalk.h"
#include "level/definitions.h"
#include "level/difficulty.h"
#include "platform/graphics/sprite.h"

void BaseEnemy::Created() {}

void BaseEnemy::SetPreference() {}

void BaseEnemy::Init(const Enemy& enemy, const EnemySlot&) { enemyType = enemy.enemyType; }

void BaseEnemy::SetProp(const Enemy& enemy, const MobBehaviorDifficult& difficult, const EnemySlot& slot,
                        const DifficultScaling& difficultScaling) {
    SetMiniProp(enemy.baseHP);
    enemyType = enemy.enemyType;
    enemySlot = slot;
    bulletSpeed = difficultScaling.bulletSpeed * difficult.bulletSpeed;
    // The behaviors map keeps one component per type, so a repeated entry or a second SetProp on
    // the same enemy adds no duplicate to the node. Types without a branch here get no entry,
    // which matters because isFree dereferences each one.
    for (BehaviorType behavior : enemy.behaviors) {
        if (behaviors.contains(behavior)) continue;
        if (behavior == BehaviorType::Dive) behaviors[behavior] = GetNode()->Add<Dive>();
        if (behavior == BehaviorType::Stalk) behaviors[behavior] = GetNode()->Add<Stalk>();
        if (behavior == BehaviorType::Shoot) behaviors[behavior] = GetNode()->Add<Attack>();
    }
}

// Also ends a float that was under way, so Floating has to be called after this and not before.
void BaseEnemy::SetMiniProp(float health) {
    this->health.Set(health);
    atEndPoint = false;
    goldCarry = 0;
    isFloating = false;
}

void BaseEnemy::InitMinion() { enemyType = EnemyType::Creep; }

void BaseEnemy::ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                                  float bulletSpeedMod) {
    bulletSpeed = difficultScaling.bulletSpeed * mobDifficult.bulletSpeed * bulletSpeedMod;
}

// A single busy behavior makes the whole enemy busy. Without behaviors, isDoingSomething alone
// decides.
bool BaseEnemy::isFree() const {
    for (const auto& [_, behavior] : behaviors) {
        if (!behavior->isFree()) return false;
    }
    return !isDoingSomething;
}

void BaseEnemy::Action(ActionType) {}

void BaseEnemy::ActionEnd(ActionType action) {
    if (action == ActionType::Dive) PostEvent(EventID::DIVE_END, this);
}

void BaseEnemy::TakeDamage(float damage) { health.TakeDamage(damage); }

void BaseEnemy::Die(bool) {}

void BaseEnemy::Bob(bool, bool) {}

void BaseEnemy::Floating(float floatSpeed) {
    isFloating = true;
    this->floatSpeed = floatSpeed;
}

void BaseEnemy::HitFlash() {}

void BaseEnemy::PlayAnimationState(AnimatorState, AnimationForm) {}

void BaseEnemy::TriggerAttack(AnimationForm) {}

void BaseEnemy::TriggerAction(AnimationForm) {}

void BaseEnemy::ExitAttackLoop() {}

void BaseEnemy::ExitActionLoop() {}

float BaseEnemy::GetCurrentAnimStateDuration() const { return 0; }

std::string BaseEnemy::GetCurrentAnimation() const { return {}; }

float BaseEnemy::GetAnimtionLengthByName(const std::string&) const { return 0; }

void BaseEnemy::Frame() {
    // Scaling by the frame time keeps the fall independent of the frame rate: a floatSpeed of 2
    // lowers the enemy by 1 unit in half a second.
    if (isFloating) GetNode()->SetPosition(GetNode()->Position() - Vec2{0, floatSpeed * Time::Delta()});
}

void BaseEnemy::ContactBegan(const Contact&) {}

void BaseEnemy::BecameVisible() { inScreen = true; }

void BaseEnemy::BecameInvisible() { inScreen = false; }

COMPONENT(BaseEnemy)
