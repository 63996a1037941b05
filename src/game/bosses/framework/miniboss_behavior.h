#pragma once

#include "game/bosses/framework/fight_behavior.h"
#include "game/bosses/framework/mini_boss_phase.h"

class MiniBossHitBox;
class WarningLine;
struct DifficultScaling;

// The brain of a miniboss: goes through its phases as their hit boxes break, and dies after the last. Each kind brings
// its attacks.
class MinibossBehavior : public FightBehavior {
public:
    // Solid, but not to be hurt yet.
    virtual void SpawnMiniBoss();
    virtual void SetMiniBossScaling(const DifficultScaling&, float /*difficult*/) {}
    virtual void StartBehavior();
    virtual void StartNewPhase() { StartPhase(); }
    virtual void StartPhase();
    virtual void PhaseEnd();
    virtual void HitBoxBroken(Node* damagedPart, MiniBossHitBox* hitBox);
    virtual void BossDie() { EndFight(); }
    virtual void TakeDamage(float /*damage*/) {}   // of any of its boxes, after it has been dealt

    void ActiveInvulnerableHitBox(const std::string& hitBoxName);
    void SetHitBoxInVulnerable(const std::string& hitBoxName, bool invulnerable);
    void HealthDrop(float damage);   // of the whole, which never dies of it

    void Created() override;
    void Taken() override;

protected:
    Routine EnableHitBox(float invulnerableDelay);
    // What is left of the phase's first box, as a share of the miniboss's health.
    float HealthShare() const;

    // What several kinds have.
    void MoveFlight(const std::string& pathName, float lapTime);   // round and round
    static std::vector<Vec2> FivePointRing(Vec2 middle, float radius);
    // A ring on the ground that explodes after a while.
    static void CreateBoomBullet(Vec2 place, float delay);
    Routine DeadAnimation();

    std::map<std::string, MiniBossHitBox*, std::less<>> hitboxes;   // all below, by the names of their nodes
    std::vector<MiniBossPhase> phases;
    MiniBossPhase* currentPhase = nullptr;

private:
    std::string bossExplodeDie1 = "MiniBoss_Die1", bossExplodeDie2 = "MiniBoss_Die2";
    std::string bossExplodeObject = "BossExplode_Object";
    AUTHORED(FightBehavior, phases, bossExplodeDie1, bossExplodeDie2, bossExplodeObject)
};
