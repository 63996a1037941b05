#pragma once

#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/mini_boss_phase.h"
#include "game/bosses/framework/phased_behavior.h"
#include "game/core/references.h"

class WarningLine;

// Miniboss AI: advances through the phases as their hit boxes break, and dies after the last. By default it swings and never
// attacks. Subclasses add the attacks by overriding StartNewPhase.
class MinibossBehavior : public PhasedBehavior<MiniBossPhase, MiniBossHitBox> {
public:
    void SpawnBoss() override;
    void StartNewPhase() override { StartPhase(); }
    virtual void StartPhase();
    virtual void HitBoxBroken(Node* damagedPart, MiniBossHitBox* hitBox);
    void BossDie() override;
    virtual void TakeDamage(float damage);   // called after any hit box takes damage

    void ActiveInvulnerableHitBox(const std::string& hitBoxName);
    void HealthDrop(float damage);   // lowers the total health, which never causes death

    void OnCreate() override;
    void OnSpawn() override;

protected:
    virtual Coroutine DeadAnimation();
    virtual void ReportKill();   // to the quests

    Coroutine EnableHitBox(float invulnerableDelay);
    // Remaining health of the phase's first hit box, as a fraction of the miniboss's maximum health.
    float HealthFraction() const;

    // Both end when the second stage is due, and show the damage. The first looks at HealthFraction every two seconds;
    // the second reacts to the hit that takes the box "HitBox" to half of its health.
    Coroutine WaitForSecondStage(float threshold = 0.6f);
    Coroutine WaitForHalfHealth();
    static constexpr float healthCheckInterval = 2;   // s

    // Plays an attack's clip, which glows for `tellTime` before the shot.
    Coroutine Announce(int attackIndex);
    static constexpr float tellTime = 0.35f;   // s

    // Attacks that exclude each other take turns. Of those that wait, the one with the highest priority goes next.
    Coroutine WaitForTurn(int priority = 0);
    void EndTurn() { isTurnTaken = false; }
    void RepeatInTurn(std::function<Coroutine()> attack, float coolDown, int priority = 0);
    void StopRepeatedAttacks();

    // Helpers shared by several minibosses.
    void MoveFlight(const std::string& pathName = "MinibossFlightPath", float lapTime = 6);   // loops forever
    static std::vector<Vec2> FivePointRing(Vec2 center, float radius);
    // Spawns a ring-shaped bomb that explodes after `delay` seconds.
    static void CreateBoomBullet(Vec2 position, float delay);
    // Drops bombs in rounds of five: four on a ring around the ship and, at `aimedIndex`, one on the ship. `warning`
    // points at each.
    static Coroutine DropBombs(int count, WarningLine* warning, size_t aimedIndex = 4);

private:
    void ShowDamage();
    Coroutine Repeat(std::function<Coroutine()> attack, float coolDown, int priority);

    bool isTurnTaken = false;
    int highestWaiting = 0;   // priority
    std::vector<CoroutineHandle> repeatedAttacks;
    Optional<Node*> damageVisuals;   // shown in the second stage
    EffectName bossExplodeDie1 = "MiniBoss_Die1", bossExplodeDie2 = "MiniBoss_Die2";
    EffectName bossExplodeObject = "BossExplode_Object";
    PROPERTIES(PhasedBehavior, damageVisuals, bossExplodeDie1, bossExplodeDie2, bossExplodeObject)
};

// A miniboss that swings and bobs, and whose death begins with a tremor.
class SwingingMinibossBehavior : public MinibossBehavior {
protected:
    void StartMoving() override;
    Coroutine DeadAnimation() override;
    PROPERTIES(MinibossBehavior)
};
