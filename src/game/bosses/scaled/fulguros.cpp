/*
 * Runs a three-phase boss whose attacks are endless coroutines working side by side. Each phase
 * action waits for the entry or a stun, calls StartPhase and then starts its attack loops; phases
 * two and three each detach one more shard before that. Throws and lightning both need the shards,
 * so each takes a shared busy flag before it acts and clears it afterwards. The end of a phase
 * clears the flag as well, because a loop that is cut short can't do it.
 */
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/mob_behavior.h"
#include "game/bosses/scaled/fulguros_shatter.h"
#include "game/bosses/scaled/light_beam.h"
#include "game/core/in_game_sound.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float chargeDelay = 0.25f, chargeTime = 1;   // s, from the spirals to the rings
constexpr float scatterCoolDown = 0.5f;                // s
constexpr float strikeInterval = 0.25f;                // s, between the links of a lightning chain

}   // namespace

class Fulguros : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(Fulguros)

// The storm stag: salvos of spirals and rings, an aimed scatter, and crystal shards that it throws across the screen and
// joins with lightning. Throws, and strikes that start at a shard, run on when a phase ends.
class FulgurosBehavior : public MobBehavior {
public:
    void SpawnBoss() override;
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override;
    void PhaseEnd() override;

private:
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;
    void OnFinalExplosion() override;

    Coroutine Attack1(float stepDelay);   // spirals, then two rings
    Coroutine Attack2();                  // aimed scatter
    Coroutine Attack3(int shardCount);    // shard throws
    Coroutine Attack4(int shardCount);    // lightning
    Coroutine StrikeLightning(int shardCount);
    Coroutine TakeShards();

    ClipSet phase2Anims, phase3Anims;
    LightBeam *lightBeam = nullptr, *lightBeamLeft = nullptr, *lightBeamRight = nullptr;
    Node *attack1Charge = nullptr, *strikePoint = nullptr;
    Gun *spiralLeftShot = nullptr, *spiralRightShot = nullptr, *circleShot1 = nullptr, *circleShot2 = nullptr;
    Gun* randomAimingShot = nullptr;
    Particles* scatterFlame = nullptr;
    FulgurosShatter *leftShard = nullptr, *rightShard = nullptr;
    Node *leftArc = nullptr, *rightArc = nullptr;   // hold the shards until they are sent out

    float circleShotCoolDown = 5, shardThrowCoolDown = 1, shardLightningCooldown = 2;   // s
    float shardThrowSpeed = 15;                                                         // units/s
    // Held from TakeShards until the throw has landed or the last beam has gone out.
    bool areShardsBusy = false;                                                         // with a throw or a strike
    PROPERTIES(MobBehavior, phase2Anims, phase3Anims, lightBeam, lightBeamLeft, lightBeamRight, attack1Charge,
               strikePoint, spiralLeftShot, spiralRightShot, circleShot1, circleShot2, randomAimingShot, scatterFlame,
               leftShard, rightShard, leftArc, rightArc)
};
COMPONENT(FulgurosBehavior)

void FulgurosBehavior::SpawnBoss() {
    MobBehavior::SpawnBoss();
    areShardsBusy = false;
    PlayEntryLoop();
}

// Attack1, Attack3 and Attack4 read these fields anew in each round, so a later call takes effect
// from their next wait or throw.
void FulgurosBehavior::SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) {
    BossScaling scaling("Fulguros", difficultScaling, difficulty);
    scaling.Read("circleshot_cooldown", circleShotCoolDown);
    scaling.Read("circleshot_bulletaccel", circleShot1->acceleration);
    scaling.Read("randomshot_bulletspeedmin", randomAimingShot->randomSpeedMin);
    scaling.Read("randomshot_bulletspeedmax", randomAimingShot->randomSpeedMax);
    scaling.Read("shardthrow_movespeed", shardThrowSpeed);
    scaling.Read("shardthrow_cooldown", shardThrowCoolDown);
    scaling.Read("shardlightning_cooldown", shardLightningCooldown);
}

Coroutine FulgurosBehavior::Phase1Action() {
    co_await FinishEntry();
    StartPhase();
    // With the default cooldown a salvo repeats every 5 + 0.25 + 1 + 0.25 = 6.5 s; the longer step
    // of phase two makes it 6.75 s.
    StartCoroutine(Attack1(0.25f));
    StartCoroutine(Attack2());
}

Coroutine FulgurosBehavior::Phase2Action() {
    UseClips(phase2Anims);
    co_await Stun(0);
    // The shard has to leave its arc before the arc is switched off, or it would be switched off
    // with its holder.
    leftShard->InitShard(true);
    leftArc->SetActive(false);
    StartPhase();
    co_await Seconds{1};
    StartCoroutine(Attack1(0.5f));
    StartCoroutine(Attack2());
    StartCoroutine(Attack3(1));
    StartCoroutine(Attack4(1));
}

Coroutine FulgurosBehavior::Phase3Action() {
    UseClips(phase3Anims);
    co_await Stun(1);
    // The right shard starts on the right, whichever side the left one has reached by now; after
    // the first round of Attack3 they are on opposite sides.
    rightShard->InitShard(false);
    rightArc->SetActive(false);
    StartPhase();
    StartCoroutine(Attack1(0.25f));
    StartCoroutine(Attack2());
    StartCoroutine(Attack3(2));
    StartCoroutine(Attack4(2));
}

Coroutine FulgurosBehavior::Attack1(float stepDelay) {
    for (;;) {
        co_await Seconds{circleShotCoolDown};
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 1});
        InGameSound::Instance()->BossBulletHell();
        spiralRightShot->Fire();
        spiralLeftShot->Fire();
        co_await Seconds{chargeDelay};
        attack1Charge->SetActive(true);
        co_await Seconds{chargeTime};
        attack1Charge->SetActive(false);
        InGameSound::Instance()->BossBulletMedium();
        circleShot1->Fire();
        co_await Seconds{stepDelay};
        circleShot2->Fire();
    }
}

Coroutine FulgurosBehavior::Attack2() {
    for (;;) {
        scatterFlame->Play();
        co_await Shoot(randomAimingShot);
        co_await Seconds{scatterCoolDown};
    }
}

// There is no co_await between the end of the wait and the set, so the other loop can't slip in
// there. Whoever takes the flag has to clear it.
Coroutine FulgurosBehavior::TakeShards() {
    co_await Until{[this] { return !areShardsBusy; }};
    areShardsBusy = true;
}

Coroutine FulgurosBehavior::Attack3(int shardCount) {
    for (;;) {
        co_await Seconds{shardThrowCoolDown};
        co_await TakeShards();
        leftShard->ChangeShardPosition(shardThrowSpeed);
        // The left shard's side has already flipped, so equal sides mean that it is flying to
        // where the right one is, and the right one must cross over too. From left on L and right
        // on R, the left turns to R, the sides match and the right goes to L. If both were on R,
        // the left goes to L and the right stays.
        if (shardCount > 1 && rightShard->IsOnTheLeft() == leftShard->IsOnTheLeft())
            rightShard->ChangeShardPosition(shardThrowSpeed);
        // Both must land, or the next strike wouldn't come where its warning was.
        co_await Until{[this] { return !leftShard->IsChangingPosition() && !rightShard->IsChangingPosition(); }};
        areShardsBusy = false;
    }
}

Coroutine FulgurosBehavior::Attack4(int shardCount) {
    for (;;) {
        co_await Seconds{shardLightningCooldown};
        co_await TakeShards();
        // Awaited and not started on its own, so the shards stay taken until the last beam is out.
        co_await StrikeLightning(shardCount);
        areShardsBusy = false;
    }
}

// Strikes from strikePoint to the left shard, on to the right shard and back to strikePoint, with
// the links at 0, 0.25 and 0.5 s. With one shard only the first link is struck.
Coroutine FulgurosBehavior::StrikeLightning(int shardCount) {
    LightBeam* last = nullptr;
    auto strike = [&last](LightBeam* beam, Node* from, Node* to) {
        beam->Strike(from, to, true);
        InGameSound::Instance()->FulgurosLightBeam();
        last = beam;
    };
    // Movement and bobbing stay off until the last beam ends; an added early exit would have to
    // turn them on again.
    bossMovement->PauseMovement();
    baseEnemy->Bob(false, false);
    strike(lightBeam, strikePoint, leftShard->GetNode());
    co_await Seconds{strikeInterval};
    if (shardCount > 1) {
        strike(lightBeamLeft, leftShard->GetNode(), rightShard->GetNode());
        co_await Seconds{strikeInterval};
        strike(lightBeamRight, rightShard->GetNode(), strikePoint);
    }
    // The pointer is copied into the test here, after the final strike. A copy made earlier would
    // watch a beam that isn't the last one.
    co_await Until{[last] { return !last->IsRunning(); }};
    bossMovement->PlayMovement();
    baseEnemy->Bob(true, false);
}

void FulgurosBehavior::PhaseEnd() {
    MobBehavior::PhaseEnd();
    baseEnemy->Bob(false, false);
    // The phase can end during a strike or a charge, before the loops reach the lines that end
    // them.
    lightBeam->Cancel();
    attack1Charge->SetActive(false);
    // A throw or strike that was cut short would otherwise leave the flag set, and TakeShards
    // would wait for ever in the next phase.
    areShardsBusy = false;
}

// BackToParent doesn't move a shard that still has its parent, so both can be called whichever
// phase the fight ended in.
void FulgurosBehavior::OnFinalExplosion() {
    leftShard->BackToParent();
    rightShard->BackToParent();
}
