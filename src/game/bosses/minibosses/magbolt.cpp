/*
 * Runs a fight in which the boss shoots through stones that circle it. SpawnStones shows hidden
 * stones one by one and queues them once they have gathered. The Attack loops share that queue:
 * they take the oldest stone and hand it an attack, and the stone hides itself after firing, which
 * frees it to be restored. Two loops run from the start; Phase2 adds a third for rings and moves
 * them all to the second set of cooldowns. The boss fires less often when stones are used faster
 * than they return.
 */
#include "game/bosses/framework/boss_bullet.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/gun.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/bosses/framework/miniboss_behavior.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"

namespace {

constexpr float orbitSpeed = 100;            // degrees/s
constexpr float spawnStoneCoolDown = 0.5f;   // s
constexpr float chargeTime = 0.25f;          // s

// The order is shared by the gun array in MagboltStone::Shoot, the rows of attacks and the scaling
// names, where LockOn is attack1 and Circle is attack3. The last entry gives the size of the
// table.
enum StoneAttack { LockOn, Spread, Circle, StoneAttackCount };

}   // namespace

// A spinning bolt. It may leave the screen, since the stone that fires it may be outside; the pool collects it later.
class MagboltBullet : public BossBullet {
public:
    void OnEnable() override { sprite->SetLocalRotation(Random::cosmetic.Float(0, 360)); }
    void OnBecameInvisible() override {}

private:
    Node* sprite = nullptr;
    PROPERTIES(BossBullet, sprite)
};
COMPONENT(MagboltBullet)

// Circles the Magbolt: it gathers when it is shown, fires one attack and breaks apart. It can't be shot down.
class MagboltStone : public Bullet {
public:
    float GatherTime() const { return animator->Length("Gather"); }
    void Attack(StoneAttack attack, float acceleration) { StartCoroutine(Shoot(attack, acceleration)); }

    void HitEnemy(BaseEnemy*) override {}
    void FixedUpdate() override {}
    void LateUpdate() override { GetNode()->SetWorldRotation(0); }

private:
    // The stone stays active until the end, so SpawnStones can't restore it while it still charges
    // or fires.
    Coroutine Shoot(StoneAttack attack, float acceleration) {
        Gun* gun = std::array{lockOnShot, spreadShot, circleShot}[attack];
        gun->acceleration = acceleration;
        chargeEffect->SetActive(true);
        co_await Seconds{chargeTime};
        chargeEffect->SetActive(false);
        InGameSound::Instance()->MiniBossShootSmall();
        co_await FightBehavior::Shoot(gun);
        // A ring skips the break-up clip, so the stone hides as soon as the gun is done.
        if (attack != Circle) {
            animator->Trigger("Disappear");
            co_await Seconds{animator->Length("Disappear")};
        }
        GetNode()->SetActive(false);
    }

    Animator* animator = nullptr;
    Node* chargeEffect = nullptr;
    Gun *lockOnShot = nullptr, *spreadShot = nullptr, *circleShot = nullptr;
    PROPERTIES(Bullet, animator, chargeEffect, lockOnShot, spreadShot, circleShot)
};
COMPONENT(MagboltStone)

class Magbolt : public MiniBoss {
    PROPERTIES(MiniBoss)
};
COMPONENT(Magbolt)

// Fights through its ring of stones, which it restores one at a time. At half health they fire sooner, and in rings too.
class MagboltBehavior : public SwingingMinibossBehavior {
public:
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override {
        BossScaling scaling("Magbolt", difficultScaling, difficulty);
        for (size_t index = 0; index < attacks.size(); ++index) {
            const std::string name = "attack" + std::to_string(index + 1);
            scaling.Read(name + "_bulletaccel", attacks[index].acceleration);
            scaling.Read(name + "_cooldownp1", attacks[index].coolDowns[0]);
            scaling.Read(name + "_cooldownp2", attacks[index].coolDowns[1]);
        }
    }

    void StartNewPhase() override {
        stage = 0;
        // Stones left in the queue were hidden by PhaseEnd; without this, an attack could be given
        // to one that isn't showing.
        readyStones.clear();
        StartPhase();
        StartCoroutine(SpawnStones());
        StartCoroutine(Attack(LockOn, 1.5f));
        StartCoroutine(Attack(Spread, 2.5f));
        StartCoroutine(Phase2());
    }

    void PhaseEnd() override {
        MinibossBehavior::PhaseEnd();
        for (MagboltStone* stone : stones) stone->GetNode()->SetActive(false);
    }

    void FixedUpdate() override {
        // At 100 degrees/s a full turn takes 3.6 s.
        stoneContainer->SetLocalRotation(stoneContainer->LocalRotation() + orbitSpeed * Time::step);
    }

private:
    Coroutine Phase2() {
        co_await WaitForHalfHealth();
        // The loops read this at their next cooldown, so a wait already under way keeps its old
        // length.
        stage = 1;
        co_await Attack(Circle, 0);
    }

    Coroutine SpawnStones() {
        for (;;) {
            const auto hidden =
                std::ranges::find_if(stones, [](const MagboltStone* stone) { return !stone->GetNode()->IsActive(); });
            if (hidden != stones.end()) {
                (*hidden)->GetNode()->SetActive(true);
                co_await Seconds{(*hidden)->GatherTime()};
                // Queued only after the gather clip, so an attack can't take a half-formed stone.
                readyStones.push_back(*hidden);
            }
            co_await Seconds{spawnStoneCoolDown};
        }
    }

    Coroutine Attack(StoneAttack attack, float delay) {
        co_await Seconds{delay};
        for (;;) {
            while (readyStones.empty()) co_await NextFrame{};
            // Nothing suspends between the check for a ready stone and the pop, so two loops can't
            // take the same one.
            baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 1});
            readyStones.front()->Attack(attack, attacks[attack].acceleration);
            readyStones.pop_front();
            // With the default values LockOn waits 2.5 s in stage 0 and 2 s in stage 1. Time spent
            // waiting for a stone comes on top.
            co_await Seconds{attacks[attack].coolDowns[stage]};
        }
    }

    struct AttackStats {
        float acceleration;               // of its bullets, units/s²
        std::array<float, 2> coolDowns;   // s, by stage
    };
    std::array<AttackStats, StoneAttackCount> attacks{{{10, {2.5f, 2}}, {2, {3, 2.5f}}, {-6, {5, 4}}}};
    size_t stage = 0;
    std::deque<MagboltStone*> readyStones;   // oldest first

    Node* stoneContainer = nullptr;
    std::vector<MagboltStone*> stones;
    PROPERTIES(SwingingMinibossBehavior, stoneContainer, stones)
};
COMPONENT(MagboltBehavior)
