#pragma once

#include "game/battle/enemies/enemy_behavior.h"
#include "game/battle/enemies/health.h"
#include "game/data/levels/enemy_slot.h"
#include "platform/scene/tween.h"

class Bullet;
struct DifficultScaling;
struct Enemy;
struct MobBehaviorDifficult;

enum class AnimatorState { Idle, Flying, Dead, Attack, Action, Stunned };

// Which of its attacks or actions an enemy shows, and whether these have a beginning and an end of their own.
struct AnimationForm {
    int index = 0;
    bool looping = false, hasFinishAnimation = false, hasStartAnimation = false;
};

// Whatever is hostile in a battle: common enemies, elites, hazards, bosses and their parts. Its first child is the
// body, which bobs and carries the animator; what is named "Flash" below it lights up with each hit.
class BaseEnemy : public Component {
public:
    std::string enemyName;   // also of its template and in the pool
    EnemyType enemyType = EnemyType::Creep;
    EnemySlot enemySlot;   // its own copy
    IHealth health;
    int goldCarry = 0;   // dropped when it is killed
    std::map<BehaviorType, EnemyBehavior*> behaviors;

    std::string bulletName = "EnemyBullet";
    float bulletSpeed = 0;                 // units/s
    float aimShootSpeedMultiply = 0.75f;   // of an aimed shot
    int damage = 0;                        // of its beams, per second
    std::string explodeEffectName = "EnemyExplode";

    bool inScreen = false;           // only then it can be touched
    bool isDoingSomething = false;   // on its way to another slot: no orders
    bool atEndPoint = false;         // has entered and taken its place

    Collider* boxCollider = nullptr;   // its own; off while it leaps in
    Animator* animator = nullptr;
    Visual* flashRenderer = nullptr;
    float maxFlashAlpha = 1;

    // Ready for orders.
    virtual bool isFree() const;
    // A behaviour has begun or ended something: the enemy shoots or moves its limbs.
    virtual void Action(ActionType) {}
    virtual void ActionEnd(ActionType action);
    // It has taken its place: those that attack by themselves begin.
    virtual void StartSelfBehavior() {}
    virtual void TakeDamage(float damage);
    // Only the battle calls this, as it takes the enemy away.
    virtual void Die(bool killed);

    // Of bosses and minibosses: it is dying; how far the fight has come.
    virtual bool IsBeaten() const { return false; }
    virtual int PhaseIndex() const { return 0; }

    // Once, when it is made for the pool.
    virtual void SetPreference();
    // At the start of each wave, while it still waits: this, then SetProp.
    virtual void Init(const Enemy& enemy, const EnemySlot& slot);
    void SetProp(const Enemy& enemy, const MobBehaviorDifficult& difficult, const EnemySlot& slot,
                 const DifficultScaling& difficultScaling);
    // For those that don't come with a wave: mines, asteroids, minions.
    virtual void SetMiniProp(float health);
    // Lets one that a boss has brought act like those of a wave.
    void InitMinion();
    virtual void ReassignMobBevior(const MobBehaviorDifficult& mobDifficult, const DifficultScaling& difficultScaling,
                                   float bulletSpeedMod);
    virtual void SetStalkType() {}

    // Up and down on the spot. When it ends the body goes back to its rest, or stays where it is.
    void Bob(bool start, bool backToZero);
    // From now on it drifts down the screen and leaves it below.
    void Floating(float floatSpeed);
    virtual void HitFlash();

    void PlayAnimationState(AnimatorState state, AnimationForm form = {});
    void TriggerAttack(AnimationForm form);
    void TriggerAction(AnimationForm form);
    void ExitAttackLoop();
    void ExitActionLoop();
    float GetCurrentAnimStateDuration() const;   // s
    std::string GetCurrentAnimation() const;
    float GetAnimtionLengthByName(const std::string& animationName) const;   // s

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void ContactBegan(const Contact& contact) override;
    void BecameVisible() override;
    void BecameInvisible() override;

protected:
    Node* Body() const { return GetNode()->Child(size_t{0}); }

    static void ShowEffect(const std::string& name, Vec2 position, float seconds);   // of real time
    // Turns its underside to where the ship is now.
    Tween FaceShip();
    // A shot from the pool, its lower end ahead.
    Bullet* Fire(const std::string& bulletName, Vec2 from, Vec2 direction, float speed);

    bool isFloating = false;
    float floatSpeed = 1;       // units/s
    float bobOffset = 0.125f;   // units to each side
    float bobSpeed = 0.55f;     // units/s

private:
    Routine Bobbing();
    void TriggerAnimation(const std::string& kind, AnimationForm form);
    template <class Behavior>
    void AddBehavior(BehaviorType type);

    bool isDead = false;   // what dies can be hit once more on the way, by its own explosion
    bool isBobing = false, backToZero = false;
    Running bobbing;
    Tween toRest;

    AUTHORED(Component, bulletName, aimShootSpeedMultiply, damage, explodeEffectName, maxFlashAlpha, bobOffset,
             bobSpeed)
};
