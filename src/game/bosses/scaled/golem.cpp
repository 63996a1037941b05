/*
 * Drives a three-phase boss in two steps: a phase coroutine plays an attack clip through Perform
 * and waits a fixed time, while an event in that clip calls the method that shoots. Both kinds of
 * clap share one clip, and the spawnSpike flag, set just before the clip, tells its event which
 * one to start. Raised spikes are kept in a list, which the attack itself, the end of a phase and
 * the disabling of the boss all empty through RetractSpikes.
 */
#include "game/battle/effects/camera_shake.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_bullet.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/group_shooter.h"
#include "game/bosses/framework/mob_behavior.h"
#include "game/bosses/scaled/golem_bullets.h"
#include "game/core/in_game_sound.h"
#include "platform/base/random.h"

namespace {

constexpr float roarDelay = 2, introTime = 4;   // s from the start of the fight
constexpr float recoverTime = 2;                // s after the stun clip
constexpr float quakeTime = 0.3f;               // s
constexpr int maxThrowsInARow = 2;              // with one hand
constexpr float throwTime = 2;                  // s until the next attack
constexpr float raisedSpeed = 0.5f;             // units/s that a phase adds to its guns
constexpr int roarWaves = 3;
constexpr float roarInterval = 0.2f, clapInterval = 0.7f;                    // s
constexpr float thrustTime = 0.3f, spikeInterval = 0.1f, spikeTime = 1.5f;   // s

// The values are the clips' attack indices.
enum class GOLEM_ATTACK_TYPE { LEFT_HAND_ATTACK = 1, RIGHT_HAND_ATTACK, MIDDLE_ATTACK, CLAP_ATTACK };
using enum GOLEM_ATTACK_TYPE;

}   // namespace

class Golem : public Boss {
    PROPERTIES(Boss)
};

// The rock boss: throws stones with either hand, later roars, and at last claps down a rain of rocks, or in hard mode
// also spikes from below. A phase only plays the attacks' clips; their events start the attacks.
class GolemBehavior : public MobBehavior {
public:
    void SpawnBoss() override;
    void SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) override;
    void PhaseEnd() override;

    void OnDisable() override;

private:
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;
    Coroutine Stunned() override;
    Coroutine Perform(GOLEM_ATTACK_TYPE attack, float seconds);
    Coroutine RaiseGunsAfterStun();

    // The clips' events.
    void LeftHandAttack() { ShootHandMeteor(leftHandShots); }
    void RightHandAttack() { ShootHandMeteor(rightHandShots); }
    void StartMiddleAttack() { StartCoroutine(AttackWave()); }
    // The flag is used up here, so one request gives one spike attack and the next clap rains
    // rocks again.
    void StartClapAttack() { StartCoroutine(std::exchange(spawnSpike, false) ? RockSpike() : AttackClap()); }

    static void ShootHandMeteor(const std::vector<Gun*>& shots);
    Coroutine AttackWave();
    Coroutine AttackClap();
    Coroutine RockSpike();
    void ThrustSpike(GolemRockSpike::Side side, bool atShip);
    void RetractSpikes();

    bool spawnSpike = false;   // the next clap raises spikes
    std::vector<Ref<GolemRockSpike>> spikes;

    std::vector<Gun*> leftHandShots, rightHandShots;
    std::vector<Gun*> rockGuns;   // the hands' guns that the difficulty scales
    GroupShooter *leftUpShooter = nullptr, *rightUpShooter = nullptr, *middleShooter = nullptr;
    std::vector<Particles*> eruptions;   // from the shoulders, with each volley of a clap
    float timeAttack4 = 2;               // s, of a clap
    float attack4CoolDown = 5;           // s
    METHODS(LeftHandAttack, RightHandAttack, StartMiddleAttack, StartClapAttack)
    REQUIRED_EVENTS(LeftHandAttack, RightHandAttack, StartMiddleAttack, StartClapAttack)
    PROPERTIES(MobBehavior, leftHandShots, rightHandShots, rockGuns, leftUpShooter, rightUpShooter, middleShooter,
               eruptions, timeAttack4, attack4CoolDown)
};

COMPONENT(Golem)
COMPONENT(GolemBehavior)

// The fight

void GolemBehavior::SpawnBoss() {
    MobBehavior::SpawnBoss();
    PlayEntryLoop(IsHardMode() ? 2 : 1);
}

void GolemBehavior::SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) {
    BossScaling scaling("Golem", difficultScaling, difficulty);
    for (Gun* gun : rockGuns) {
        scaling.Read("throwrock_bulletaccel", gun->acceleration);
        scaling.Read("throwrock_bulletamount", gun->bulletCount);
    }
    // The guns of these groups sit below the shooters' nodes, so they are found by a search there
    // and not through rockGuns.
    for (const GroupShooter* group : {leftUpShooter, rightUpShooter}) {
        for (Gun* gun : group->GetNode()->GetAllInChildren<Gun>()) {
            scaling.Read("meteor_speedmin", gun->randomSpeedMin);
            scaling.Read("meteor_speedmax", gun->randomSpeedMax);
        }
    }
}

Coroutine GolemBehavior::Phase1Action() {
    co_await FinishEntry({.duration = introTime, .roarDelay = roarDelay});
    StartPhase();
    bool wasLeft = false;
    // inARow counts the throws with the same hand and forces a change at two. Right, right counts
    // 1, 2, so the third throw is a left one and the count is back at 1. The start values favour
    // neither hand: a first right gives 0 + 1 and a first left gives 1.
    for (int inARow = 0;;) {
        const bool isLeft = inARow == maxThrowsInARow ? !wasLeft : Random::gameplay.Chance(0.5f);
        inARow = isLeft == std::exchange(wasLeft, isLeft) ? inARow + 1 : 1;
        co_await Perform(isLeft ? LEFT_HAND_ATTACK : RIGHT_HAND_ATTACK, throwTime);
    }
}

Coroutine GolemBehavior::Phase2Action() {
    co_await RaiseGunsAfterStun();
    for (;;) {
        co_await Perform(MIDDLE_ATTACK, 3);
        co_await Perform(RIGHT_HAND_ATTACK, throwTime);
        co_await Perform(LEFT_HAND_ATTACK, throwTime);
    }
}

Coroutine GolemBehavior::Phase3Action() {
    co_await RaiseGunsAfterStun();
    const bool isHard = IsHardMode();
    // With the default cooldown a round takes 5 + 2 + 2 + 3 = 12 s, and in hard mode 5 + 2 + 2 +
    // 2.5 + 3 = 14.5 s.
    for (;;) {
        co_await Perform(CLAP_ATTACK, attack4CoolDown);
        co_await Perform(LEFT_HAND_ATTACK, throwTime);
        co_await Perform(RIGHT_HAND_ATTACK, throwTime);
        co_await Perform(MIDDLE_ATTACK, isHard ? 2.5f : 3);
        if (!isHard) continue;
        // Has to be set before the clip plays, because the clip's event reads it.
        spawnSpike = true;
        co_await Perform(CLAP_ATTACK, 3);
    }
}

// Puts an idle recovery between the end of the stun clip and EndStun, so the stun lasts 2 s longer
// than its clip.
Coroutine GolemBehavior::Stunned() {
    BeginStun(0);
    co_await Seconds{StunLength(0)};
    baseEnemy->PlayAnimationState(AnimatorState::Idle);
    co_await Seconds{recoverTime};
    EndStun();
}

// The enum's value goes to the animator as the clip index, so a reordered enum would play the
// wrong clips. The time counts from the start of the clip and not from its event; an attack that
// runs longer overlaps the next one.
Coroutine GolemBehavior::Perform(GOLEM_ATTACK_TYPE attack, float seconds) {
    baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = static_cast<int>(attack)});
    co_await Seconds{seconds};
}

Coroutine GolemBehavior::RaiseGunsAfterStun() {
    co_await Stunned();
    // The raise is added to the guns' present values, so a gun listed in both later phases is
    // raised twice: speeds of 3 to 5 become 3.5 to 5.5 and then 4 to 6. It is done before
    // StartPhase, so that the phase begins with the raised guns.
    for (Gun* gun : currentPhase->phaseGuns) {
        ++gun->bulletCount;
        gun->randomSpeedMin += raisedSpeed;
        gun->randomSpeedMax += raisedSpeed;
    }
    StartPhase();
}

void GolemBehavior::PhaseEnd() {
    MobBehavior::PhaseEnd();
    // The phase may end while RockSpike is still waiting, before it gets to its own call of this.
    RetractSpikes();
}

void GolemBehavior::OnDisable() {
    MobBehavior::OnDisable();
    RetractSpikes();
}

// Attacks

void GolemBehavior::ShootHandMeteor(const std::vector<Gun*>& shots) {
    for (Gun* gun : shots) gun->Fire();
    InGameSound::Instance()->BossAsteroidThrough();
}

Coroutine GolemBehavior::AttackWave() {
    // One shake covers all the roars: 3 * 0.2 = 0.6 s.
    CameraShake::Instance().Shake(roarWaves * roarInterval);
    for (int wave = 0; wave < roarWaves; ++wave) {
        InGameSound::Instance()->BossRoar();
        middleShooter->Shoot(false);
        co_await Seconds{roarInterval};
    }
}

Coroutine GolemBehavior::AttackClap() {
    CameraShake::Instance().Shake(quakeTime);
    // The default 2 s give volleys at 0, 0.7 and 1.4 s, since 2.1 is past the end. The number of
    // volleys changes only where timeAttack4 crosses a multiple of 0.7.
    for (float elapsed = 0; elapsed < timeAttack4; elapsed += clapInterval) {
        InGameSound::Instance()->BossAsteroidFallDown();
        for (Particles* eruption : eruptions) eruption->Play();
        leftUpShooter->Shoot(false);
        rightUpShooter->Shoot(false);
        co_await Seconds{clapInterval};
    }
}

// Exactly one of the two aims at the ship.
Coroutine GolemBehavior::RockSpike() {
    CameraShake::Instance().Shake(quakeTime);
    InGameSound::Instance()->BossAsteroidFallDown();
    const bool leftAims = Random::gameplay.Chance(0.5f);
    ThrustSpike(GolemRockSpike::Side::Left, leftAims);
    co_await Seconds{spikeInterval};
    ThrustSpike(GolemRockSpike::Side::Right, !leftAims);
    // Counts from the right spike's warning, so the second quake comes at 0.1 + 0.8 = 0.9 s, as
    // that spike begins its thrust; the left one began 0.1 s earlier. The spikes are pulled back
    // at 2.4 s.
    co_await Seconds{GolemRockSpike::warningTime};
    CameraShake::Instance().Shake(quakeTime);
    InGameSound::Instance()->BossPartExplode();
    co_await Seconds{spikeTime};
    RetractSpikes();
}

void GolemBehavior::ThrustSpike(GolemRockSpike::Side side, bool atShip) {
    // The position given here doesn't last, because SpawnSpike works out the real starting point.
    auto* spike = SpawnBossBullet<GolemRockSpike>("Golem_RockSpike", Position());
    spike->SpawnSpike(side, thrustTime, atShip);
    spikes.emplace_back(spike);
}

// Also cancels spikes that are still due.
void GolemBehavior::RetractSpikes() {
    spawnSpike = false;
    // The list is emptied before the loop, so a second call finds nothing and no spike is pulled
    // back twice. An entry whose spike is gone is skipped.
    for (GolemRockSpike* spike : std::exchange(spikes, {})) {
        if (spike) spike->SpikeOff();
    }
}
