#pragma once

#include "game/battle/effects/warning_line.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/bosses/framework/mob_behavior.h"
#include "game/core/references.h"
#include "platform/graphics/particles.h"

// One of Diptera's claws: launches from its socket at the ship, hits the screen edge and returns, even if the boss's
// phase ends meanwhile.
class DipteraHand : public Component {
public:
    // Rotates toward the target and shows a warning line along the path.
    void Aim(Vec2 target, float seconds);
    void Strike(Vec2 target, float speed);
    // Turns back to its rest pose, unless it is in flight.
    void CancelAim();
    bool IsFlying() const { return flight.IsRunning(); }

    // Returns where the claw stops: just above the bottom edge, or at a side.
    static Vec2 ImpactPoint(Vec2 from, Vec2 target);

private:
    Coroutine Fly(Vec2 target, float speed);
    // From the line along which the wrist flies to that of the claw.
    Vec2 ClawShift(Vec2 direction) const;

    Particles* fire = nullptr;   // jet flame
    WarningLine* warning = nullptr;
    CoroutineHandle flight;
    float clawOffset = 0;   // units to the right of the wrist
    PROPERTIES(Component, fire, warning, clawOffset)
};

// The fly boss: launches its claws, scatters bullets around the ship, fires charged lines of bullets, and in hard mode
// spawns minions.
class DipteraBehavior : public MobBehavior {
public:
    void SpawnBoss() override;
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override;
    void StartBehavior() override;
    void PhaseEnd() override;
    void BossDie() override;

    void Validate(Reader& reader) const override;
    void OnSpawn() override;

private:
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;
    Coroutine Phase1ActionHard() override;
    Coroutine Phase2ActionHard() override { return FightPhase2(); }
    Coroutine Phase3ActionHard() override;
    Coroutine FightPhase2();   // the same in both modes
    Coroutine Retreat();
    Coroutine Stunned() override;

    Coroutine Attack1(float coolDown);                    // shots scattered around the ship
    Coroutine Attack2(float coolDown, bool isSequence);   // a charged line
    Coroutine Attack3(float coolDown, float step, bool useBothHand, bool isSequence);   // claws
    Coroutine Attack4(float coolDown);                                                  // minions
    Coroutine ShootHand(std::vector<DipteraHand*> striking, int animIndex);
    Coroutine SpawnMinions(std::vector<Vec2> positions);
    Coroutine SendMinions();

    void SetHandsDangerous(bool value);

    struct LifeState {
        bool handShooting = false, spawningMinion = false;
        std::vector<Ref<BaseEnemy>> minions;   // waiting to dive
    } life;

    Gun *scatterGun = nullptr, *lineGun = nullptr;
    std::vector<DipteraHand*> hands;
    std::vector<const Clip*> handAttackClips, handAttackEndClips;   // for the left hand, the right one, both
    Particles* chargeEffect = nullptr;                              // before a line
    Particles* mussoShootEffect = nullptr;                          // during the scatter attack
    EnemyName minionName = "Worker2Diptera";

    // By phase, in seconds.
    std::array<float, 3> attack1CountDowns{5, 5, 5}, attack2CountDowns{3, 3, 3}, attack3CountDowns{5, 5, 5};
    std::array<float, 3> handStepCoolDowns{5, 5, 5};
    float handSpeed = 10;                                                     // units/s
    float minionInitialSpeed = 5, minionAccel = 8, minionTurnSpeed = 42.9f;   // units/s, units/s², degrees/s
    PROPERTIES(MobBehavior, scatterGun, lineGun, hands, handAttackClips, handAttackEndClips, chargeEffect,
               mussoShootEffect, minionName)
};
