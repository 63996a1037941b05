#pragma once

#include "game/battle/enemies/enemy_behavior.h"
#include "game/battle/enemies/health.h"
#include "game/core/references.h"
#include "game/data/levels/enemy_slot.h"
#include "platform/engine.h"
#include "platform/scene/tween.h"

class Bullet;
struct DifficultScaling;
struct Enemy;
struct MobBehaviorDifficult;

enum class AnimatorState { Idle, Flying, Dead, Attack, Action, Stunned };

// Selects an attack or action animation, and says whether it has separate start and finish clips.
struct AnimationOptions {
    int index = 0;
    bool looping = false, hasFinishAnimation = false, hasStartAnimation = false;
};

// Base class of everything hostile: creeps, elites, hazards, bosses and their parts. The first child is the body, which
// bobs and has the animator; the descendant named "Flash" lights up on each hit.
class BaseEnemy : public Component {
public:
    // Called on the boss or miniboss of a wave once the wave has spawned it.
    virtual void StartBossFight() {}

    std::string enemyName;   // also the prefab's name
    EnemyType enemyType = EnemyType::Creep;
    EnemySlot enemySlot;   // its own copy
    IHealth health;
    int goldCarry = 0;   // dropped when it is killed
    std::map<BehaviorType, EnemyBehavior*> behaviors;

    BulletName bulletName = "EnemyBullet";
    float bulletSpeed = 0;                 // units/s
    float aimShootSpeedMultiply = 0.75f;   // for aimed shots
    int damage = 0;                        // per second, for beams
    EffectName explodeEffectName = "EnemyExplode";

    bool inScreen = false;           // contacts are ignored while false
    bool isDoingSomething = false;   // moving to another slot; takes no commands
    bool atEndPoint = false;         // has reached its slot

    Collider* boxCollider = nullptr;   // disabled during a leap entry
    Animator* animator = nullptr;
    Visual* flashRenderer = nullptr;
    float maxFlashAlpha = 1;

    // True if it can take a command.
    virtual bool isFree() const;
    // Called when a behaviour starts or ends an action, so that the enemy can shoot or animate.
    virtual void Action(ActionType) {}
    virtual void ActionEnd(ActionType action);
    // Called once it is in position; enemies that attack on their own start here.
    virtual void StartSelfBehavior() {}
    virtual void TakeDamage(float damage);
    // Called only by GameController, when it removes the enemy.
    virtual void Die(bool killed);

    // For bosses and minibosses: whether it is dying, and the current phase.
    virtual bool IsBeaten() const { return false; }
    virtual int PhaseIndex() const { return 0; }

    // Called once, when it is created for the pool.
    virtual void SetPreference();
    // Called at the start of each wave, while it is still inactive, before SetProp.
    virtual void Init(const Enemy& enemy, const EnemySlot& slot);
    void SetProp(const Enemy& enemy, const MobBehaviorDifficult& difficult, const EnemySlot& slot,
                 const DifficultScaling& difficultScaling);
    // Setup for enemies spawned outside a wave: mines, asteroids, minions.
    virtual void SetMiniProp(float health);
    // Gives a boss's minion the behaviours of a wave enemy.
    void InitMinion();
    virtual void ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                                   float bulletSpeedMod);
    virtual void SetStalkType() {}

    // Starts or stops bobbing. With `backToZero` the body then returns to its rest position.
    void Bob(bool start, bool backToZero);
    // Starts drifting down; it is removed below the screen.
    void Floating(float floatSpeed);
    virtual void HitFlash();

    void PlayAnimationState(AnimatorState state, AnimationOptions form = {});
    void TriggerAttack(AnimationOptions form);
    void TriggerAction(AnimationOptions form);
    void ExitAttackLoop();
    void ExitActionLoop();
    float GetCurrentAnimStateDuration() const;   // s
    std::string GetCurrentAnimation() const;
    float GetAnimtionLengthByName(const std::string& animationName) const;   // s

    void OnCreate() override;
    void OnEnable() override;
    void Update() override;
    void OnContactBegin(const Contact& contact) override;
    void OnBecameVisible() override;
    void OnBecameInvisible() override;

protected:
    static constexpr float flashTime = 5 * Time::frame;   // s

    Node* Body() const { return GetNode()->Child(size_t{0}); }

    // Rotates so that its underside faces the ship's current position.
    Tween FaceShip();
    void ShowExplosion() const;
    // Plays the death sound and counts the kill for analytics, as "creep" or "elite".
    static void ReportKill(const std::string& kind);

    bool isFloating = false;
    float floatSpeed = 1;       // units/s
    float bobOffset = 0.125f;   // units to each side
    float bobSpeed = 0.55f;     // units/s

private:
    Coroutine Bobbing();
    void TriggerAnimation(const std::string& kind, AnimationOptions form);
    template <class Behavior>
    void AddBehavior(BehaviorType type);

    bool isDead = false;   // a dying enemy can be hit again by its own explosion
    bool isBobing = false, backToZero = false;
    CoroutineHandle bobbing;
    Tween restTween;

    PROPERTIES(Component, bulletName, aimShootSpeedMultiply, damage, explodeEffectName, maxFlashAlpha, bobOffset,
               bobSpeed)
};
