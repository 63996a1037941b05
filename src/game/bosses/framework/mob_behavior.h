#pragma once

#include "game/bosses/framework/fight_behavior.h"
#include "game/bosses/framework/mob_phase.h"
#include "platform/animation/clip.h"

class BossHitBox;
struct DifficultScaling;

// The brain of a boss: drains its phases one after the other, and dies after the last. Each boss brings a routine for
// each phase, which calls StartPhase when the boss can be hurt, and its attacks.
class MobBehavior : public FightBehavior {
public:
    // Solid, but not to be hurt yet.
    virtual void SpawnBoss();
    virtual void SetBossScaling(const DifficultScaling&, float /*difficult*/) {}
    virtual void StartBehavior();
    virtual void StartNewPhase() {}
    virtual void StartPhase();
    virtual void PhaseEnd();
    virtual void HitBoxBroken(Node* damagedPart, BossHitBox* hitBox);
    virtual void BossDie();
    virtual void TakeDamage(float damage);

    void ActiveInvulnerableHitBox(const std::string& hitBoxName);
    void SetHitBoxInVulnerable(const std::string& hitBoxName, bool invulnerable);

    void Created() override;
    void Taken() override;
    void Disabled() override;

protected:
    Routine EnableHitBox(float invulnerableDelay);
    Routine Stunned();   // between two phases
    Routine DeadAnimation();
    void ShowHardModeParts(bool value);

    std::map<std::string, BossHitBox*, std::less<>> hitboxes;   // all below, by the names of their nodes
    std::vector<MobPhase> phases;
    MobPhase* currentPhase = nullptr;

private:
    std::vector<Node*> hardModeParts;   // tagged "Invisible"
    const Clip* stunAnim = nullptr;
    std::string bossExplodeDie1 = "BossExplode_Die1", bossExplodeDie2 = "BossExplode_Die2";
    std::string bossExplodeObject = "BossExplode_Object", bossExplodePhase = "BossExplode_Phase";
    AUTHORED(FightBehavior, phases, stunAnim, bossExplodeDie1, bossExplodeDie2, bossExplodeObject, bossExplodePhase)
};
