#pragma once

#include "game/bosses/framework/fight_behavior.h"
#include "game/bosses/framework/mob_phase.h"
#include "game/core/references.h"
#include "platform/animation/clip.h"

class BossHitBox;
struct DifficultScaling;

// Boss AI: advances through the phases as their health runs out, and dies after the last. Subclasses add the attacks
// and one coroutine per phase, which calls StartPhase when the boss becomes vulnerable.
class MobBehavior : public FightBehavior {
public:
    // Makes the hit boxes solid but invulnerable.
    virtual void SpawnBoss();
    virtual void SetBossScaling(const DifficultScaling&, float /*difficulty*/) {}
    virtual void StartBehavior();
    virtual void StartNewPhase() {}
    virtual void StartPhase();
    virtual void PhaseEnd();
    virtual void HitBoxBroken(Node* damagedPart, BossHitBox* hitBox);
    virtual void BossDie();
    virtual void TakeDamage(float damage);

    void ActiveInvulnerableHitBox(const std::string& hitBoxName);
    void SetHitBoxInVulnerable(const std::string& hitBoxName, bool invulnerable);

    void Validate(Reader& reader) const override;
    void OnCreate() override;
    void OnSpawn() override;
    void OnDisable() override;

protected:
    Coroutine EnableHitBox(float invulnerableDelay);
    Coroutine Stunned();   // between two phases
    Coroutine DeadAnimation();
    void ShowHardModeParts(bool value);

    std::map<std::string, BossHitBox*, std::less<>> hitboxes;   // all descendants, by node name
    std::vector<MobPhase> phases;
    MobPhase* currentPhase = nullptr;

private:
    std::vector<Node*> hardModeParts;   // tagged "Invisible"
    const Clip* stunAnim = nullptr;
    EffectName bossExplodeDie1 = "BossExplode_Die1", bossExplodeDie2 = "BossExplode_Die2";
    EffectName bossExplodeObject = "BossExplode_Object", bossExplodePhase = "BossExplode_Phase";
    PROPERTIES(FightBehavior, phases, stunAnim, bossExplodeDie1, bossExplodeDie2, bossExplodeObject, bossExplodePhase)
};
