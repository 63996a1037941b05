#pragma once

#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/mob_phase.h"
#include "game/bosses/framework/phased_behavior.h"
#include "game/core/references.h"
#include "platform/graphics/particles.h"

// Boss AI: advances through the phases as their health runs out, and dies after the last. By default it swings, is stunned
// between its three phases and never attacks. Subclasses add the attacks by overriding the phase coroutines.
class MobBehavior : public PhasedBehavior<MobPhase, BossHitBox> {
public:
    void SpawnBoss() override;
    void StartNewPhase() override;
    virtual void StartPhase();
    void PhaseEnd() override;
    virtual void HitBoxBroken(Node* damagedPart, BossHitBox* hitBox);
    void BossDie() override;
    virtual void TakeDamage(float damage);

    void ActiveInvulnerableHitBox(const std::string& hitBoxName);

    void Validate(Reader& reader) const override;
    void OnCreate() override;
    void OnBecameVisible() override;
    void OnDisable() override;

protected:
    // Each calls StartPhase when the boss becomes vulnerable, and then starts the phase's attacks.
    virtual Coroutine Phase1Action();
    virtual Coroutine Phase2Action();
    virtual Coroutine Phase3Action();
    virtual Coroutine Phase1ActionHard() { return Phase1Action(); }
    virtual Coroutine Phase2ActionHard() { return Phase2Action(); }
    virtual Coroutine Phase3ActionHard() { return Phase3Action(); }
    virtual Coroutine Stunned() { return Stun(0); }   // between two phases
    virtual Coroutine DeadAnimation();
    virtual void OnFinalExplosion() {}   // as the body disappears

    Coroutine EnableHitBox(float invulnerableDelay);
    // Holds still in the stun animation of that index for the clip's length.
    Coroutine Stun(int animIndex);
    // Its two ends, for a stun with other timing. The first holds the boss still, shields the phase's hit boxes and plays
    // the explosion and the animation; the second lets it move again.
    void BeginStun(int animIndex);
    void EndStun();
    float StunLength(int animIndex) const;   // s, of that clip
    void ShowHardModeParts(bool value);
    // For SpawnBoss: the action of this index loops while the boss flies in, until ExitActionLoop plays its end.
    void PlayEntryLoop(int actionIndex = 1) { entryAction = actionIndex; }
    // Opens the first phase: ends that loop and roars. In hard mode the hard-mode parts appear with the roar.
    struct Entry {
        float duration, roarDelay = 0;   // s
    };
    Coroutine FinishEntry(Entry entry = {3, 0});
    static void Roar(float shakeTime = 0.5f);
    static bool IsHardMode();
    // Announces a shot: plays the effect and waits until it has stopped emitting.
    static Coroutine Charge(Particles* effect);
    static Coroutine DelayAction(float seconds, Coroutine action);

private:
    int entryAction = 0;                // still to be started
    std::vector<Node*> hardModeParts;   // tagged "Invisible"
    EffectName bossExplodeDie1 = "BossExplode_Die1", bossExplodeDie2 = "BossExplode_Die2";
    EffectName bossExplodeObject = "BossExplode_Object", bossExplodePhase = "BossExplode_Phase";
    PROPERTIES(PhasedBehavior, bossExplodeDie1, bossExplodeDie2, bossExplodeObject, bossExplodePhase)
};
