/*
 * Runs a three-phase boss fight as coroutines. Each phase action first plays the intro or the
 * stun, then calls StartPhase, which gives the meteors their health and burst, and ends in an
 * attack loop that never returns by itself. The meteors gathered once in OnCreate are the shared
 * state: the phases bring them in ring by ring, Attack2 picks its bombs among them and BossDie
 * blows them all up. FixedUpdate turns both rings, faster in later phases through ringSpeedFactor.
 * A ring wave is a pooled bullet that runs its own growth coroutine and then returns itself to the
 * pool.
 */
#include "game/battle/effects/camera_shake.h"
#include "game/battle/effects/warning_line.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/bullet.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/setpiece/nox_meteor.h"
#include "game/bosses/setpiece/set_piece_behavior.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float meteorHealth = 0.1f;   // fraction of the phase's health
constexpr NoxMeteor::Burst meteorBurst{.minSpeed = 3, .maxSpeed = 4, .bullets = 8};
constexpr float meteorRespawnCoolDown = 0.25f;   // s
constexpr float detonationCoolDown = 0.75f;      // s
constexpr float markTime = 0.3f;                 // s

constexpr float waveChargeTime = 1, waveTime = 1.5f;   // s
constexpr Vec2 waveScale{12, 3};                       // at the end; x points at the ship
// Must stay below waveScale.x, because ScaleAndFade waits for it: a wave that never got this wide
// would neither fade nor go back to the pool.
constexpr float waveFadeScale = 11.8f;                 // along x
constexpr float waveShake = 0.2f;                      // s
constexpr float laneLength = 8, laneWidth = 1.6f;      // units
constexpr float laneTime = 1;                          // s

constexpr float deathSoundDelay = 1.4f;   // s
constexpr float collapseTime = 5.25f;     // s from death to the nova
constexpr float novaTime = 3;             // s

}   // namespace

class BossNox : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(BossNox)

// The ring wave. It stays where it was spawned and grows: its ring lies along its x axis, and so sweeps outwards.
class NoxBullet : public Bullet {
public:
    Coroutine ScaleAndFade(float shootTime);
    void HitEnemy(BaseEnemy*) override {}
    // Empty, so that only the tweens in ScaleAndFade change the wave.
    void FixedUpdate() override {}

private:
    Visual* spriteRenderer = nullptr;
    Node* ring = nullptr;
    float ringOffset = 0.62f;   // its local x at the end
    PROPERTIES(Bullet, spriteRenderer, ring, ringOffset)
};
COMPONENT(NoxBullet)

Coroutine NoxBullet::ScaleAndFade(float shootTime) {
    CameraShake::Instance().Shake(waveShake, 0.3f);
    // A pooled wave still has the size of its last use, so the growth has to start from an
    // explicit zero.
    GetNode()->SetLocalScale(0);
    TweenLocalScale(GetNode(), waveScale, shootTime);
    // The growth alone would carry the ring to the ship before the player could react.
    ring->SetLocalPosition({});
    // The ring's distance is its local x times the node's scale, so it ends at 0.62 * 12 = 7.44
    // units, just inside the lane of 8 that Attack3 marks.
    TweenLocalX(ring, ringOffset, shootTime, {.ease = Ease::InOutSine});
    // Taken before the wait, so that growth and fade together last shootTime. If the scale passes
    // 11.8 after 1.4 s of 1.5 s, the fade gets the remaining 0.1 s.
    const double end = Time::Now() + shootTime;
    co_await Until{[this] { return GetNode()->LocalScale().x >= waveFadeScale; }};
    co_await TweenAlpha(spriteRenderer, 0, static_cast<float>(end - Time::Now()), {.ease = Ease::Linear});
    Pooling::Instance().ReturnBullet(this);
}

// Sets off a meteor. There is no visible beam: the meteor's own charge is the warning.
class NoxLaser : public Component {
public:
    void ShootLaser(NoxMeteor& meteor) {
        InGameSound::Instance()->MiniBossTargetBomb();
        meteor.ShootAndExplode();
    }
    PROPERTIES(Component)
};
COMPONENT(NoxLaser)

// A dark star that never moves. Two rings of meteors shield it and serve as its bombs, and it sends ring waves at the
// ship.
class NoxBehavior : public SetPieceBehavior {
public:
    void SpawnBoss() override;
    void StartPhase() override;
    void PhaseEnd() override;
    void BossDie() override;

    void OnCreate() override;
    void OnDisable() override;
    void FixedUpdate() override;

private:
    void StartMoving() override {}
    Coroutine Phase1Action() override;
    Coroutine Phase2Action() override;
    Coroutine Phase3Action() override;
    Coroutine BossIntro();
    Coroutine Stunned() override;
    Coroutine DeadAnimation() override;

    Coroutine Attack2();                 // detonations
    Coroutine Attack3(float coolDown);   // ring waves
    Coroutine Attack4(float coolDown);   // slows the ship; no phase uses it
    static void BringIn(const Node& ring);
    void SlowShip(float factor);

    std::vector<NoxMeteor*> meteorRing;   // both rings, the counter-clockwise one first
    // 1 from the spawn on, 1.5 in the second phase and 2.25 in the third. It scales both rings
    // alike, so they keep their opposite directions and the ratio of their speeds.
    float ringSpeedFactor = 1;
    // Set only while SlowShip holds the ship below full speed, so that OnDisable knows whether
    // there is something to undo.
    Ref<ShipController> slowedShip;

    Node *cwRing = nullptr, *ccwRing = nullptr;
    float cwRingRotateSpeed = -15, ccwRingRotateSpeed = 25;   // degrees/s
    NoxLaser* noxLaser = nullptr;
    Particles *introSpiral = nullptr, *spiral = nullptr, *stunEffect = nullptr, *attack3Charge = nullptr;
    WarningLine* waveWarning = nullptr;
    Particles* pullEffect = nullptr;
    float slowModifier = 0.3f, pullTime = 2;   // factor of the ship's speed, s
    METHODS(Attack4)
    PROPERTIES(SetPieceBehavior, cwRing, ccwRing, cwRingRotateSpeed, ccwRingRotateSpeed, noxLaser, introSpiral, spiral,
               stunEffect, attack3Charge, waveWarning, pullEffect, slowModifier, pullTime)
};
COMPONENT(NoxBehavior)

void NoxBehavior::OnCreate() {
    SetPieceBehavior::OnCreate();
    // This order decides which meteor Attack2 takes when two are equally near: the first one, so
    // one of the counter-clockwise ring.
    for (const Node* ring : {ccwRing, cwRing})
        std::ranges::copy(ring->GetAllInChildren<NoxMeteor>(), std::back_inserter(meteorRing));
}

void NoxBehavior::SpawnBoss() {
    SetPieceBehavior::SpawnBoss();
    ringSpeedFactor = 1;
    // Both rings stay hidden until BringIn activates their meteors, one ring in the first phase
    // and the other in the second.
    for (NoxMeteor* meteor : meteorRing) meteor->GetNode()->SetActive(false);
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 1, .looping = true, .hasFinishAnimation = true});
}

void NoxBehavior::FixedUpdate() {
    // At the third phase's factor of 2.25, the default speeds become -33.75 and 56.25 degrees per
    // second. The turning also matters to NoxMeteor::Revive, which waits for the ring to carry a
    // meteor upwards.
    cwRing->SetLocalRotation(cwRing->LocalRotation() + cwRingRotateSpeed * ringSpeedFactor * Time::step);
    ccwRing->SetLocalRotation(ccwRing->LocalRotation() + ccwRingRotateSpeed * ringSpeedFactor * Time::step);
}

// Phases

Coroutine NoxBehavior::Phase1Action() {
    co_await BossIntro();
    StartPhase();
    // Replaces the meteors' default of 10 s. The real absence is longer than this, since Revive
    // also waits for the upper half of the ring and then flies in for 2 s.
    for (NoxMeteor* meteor : meteorRing) meteor->respawnCoolDown = meteorRespawnCoolDown;
    co_await Attack3(1.5f);
}

Coroutine NoxBehavior::BossIntro() {
    co_await Seconds{2};
    // Ends the looping Action clip that SpawnBoss started.
    baseEnemy->ExitActionLoop();
    introSpiral->Play();
    InGameSound::Instance()->BossRoar();
    co_await Seconds{2.5f};
    spiral->Play();
    BringIn(*cwRing);
    // As long as a meteor's flight into its slot, so the phase starts about when the first ring
    // can be hit.
    co_await Seconds{2};
}

Coroutine NoxBehavior::Phase2Action() {
    co_await Stunned();
    StartPhase();
    BringIn(*ccwRing);
    co_await Seconds{1.5f};
    // Raised only now, so the second ring flies in for its first 1.5 s at the old turning speed.
    ringSpeedFactor = 1.5f;
    co_await Attack2();
}

Coroutine NoxBehavior::Phase3Action() {
    co_await Stunned();
    StartPhase();
    co_await Seconds{1};
    ringSpeedFactor = 2.25f;
    // Started rather than awaited: both attacks loop forever, so awaiting this one would keep the
    // waves from ever starting.
    StartCoroutine(Attack2());
    co_await Attack3(2.5f);
}

void NoxBehavior::StartPhase() {
    SetPieceBehavior::StartPhase();
    // Applies to both rings, including meteors that are still hidden or already damaged. In a
    // phase with 500 health, each meteor gets 500 * 0.1 = 50.
    for (NoxMeteor* meteor : meteorRing) meteor->SetProp(currentPhase->phaseHealth * meteorHealth, meteorBurst);
}

void NoxBehavior::BringIn(const Node& ring) {
    InGameSound::Instance()->BossAsteroidThrough();
    for (NoxMeteor* meteor : ring.GetAllInChildren<NoxMeteor>()) meteor->ToPosition();
}

Coroutine NoxBehavior::Stunned() {
    BeginStun(currentPhaseIndex - 1);
    stunEffect->Play();
    CameraShake::Instance().Shake(StunLength(0), 0.05f);
    co_await Seconds{StunLength(0)};
    stunEffect->Stop();
    baseEnemy->PlayAnimationState(AnimatorState::Idle);
}

// Attacks

Coroutine NoxBehavior::Attack2() {
    auto distanceToShip = [](const NoxMeteor* meteor) {
        return Distance(meteor->GetNode()->WorldPosition(), GameController::ShipPosition());
    };
    for (;;) {
        co_await Seconds{detonationCoolDown};
        std::vector<NoxMeteor*> ready;
        // Rebuilt in every round, because meteors go down, return and turn in and out of the
        // allowed area between rounds.
        std::ranges::copy_if(meteorRing, std::back_inserter(ready), &NoxMeteor::Explodeable);
        // std::ranges::min needs a non-empty range. With no meteor ready the round passes without
        // a detonation, and the next choice comes 0.3 + 0.75 = 1.05 s later, as it does after a
        // hit.
        if (!ready.empty()) noxLaser->ShootLaser(*std::ranges::min(ready, {}, distanceToShip));
        co_await Seconds{markTime};
    }
}

Coroutine NoxBehavior::Attack3(float coolDown) {
    for (;;) {
        co_await Seconds{coolDown};
        attack3Charge->Play();
        baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = 1});
        InGameSound::Instance()->MiniBossCharge();
        co_await Seconds{waveChargeTime};
        // Aimed after the charge, not before it, and then fixed: the wave and its lane share this
        // angle and don't follow the ship.
        const float angle = DirectionToShip(Position()).Angle();
        Node* node = Pooling::Instance().SpawnObject("NoxRing", Position(), angle, true, "Bullets/BossBullet/");
        auto* wave = node->Get<NoxBullet>();
        // Runs on the wave itself, so its growth and its return to the pool don't depend on the
        // boss's own coroutines.
        wave->StartCoroutine(wave->ScaleAndFade(waveTime));
        // Shown together with the wave, not ahead of it. The time to react comes from the ring's
        // slow start.
        waveWarning->Warn(Position(), Position() + FromAngle(angle) * laneLength, laneWidth, laneTime);
        InGameSound::Instance()->BossBulletHell();
    }
}

Coroutine NoxBehavior::Attack4(float coolDown) {
    for (;;) {
        co_await Seconds{coolDown};
        pullEffect->Play();
        SlowShip(slowModifier);
        co_await Seconds{pullTime};
        SlowShip(1);
        pullEffect->Stop();
    }
}

void NoxBehavior::SlowShip(float factor) {
    ShipController* ship = GameController::Instance()->playerShip;
    if (ship) ship->SetSlow(factor);
    // Only a real slowdown is remembered. A factor of 1 clears the reference, so a later OnDisable
    // leaves the ship alone.
    slowedShip = factor < 1 ? ship : nullptr;
}

// The rings keep turning, and their meteors go on charging and returning.
void NoxBehavior::PhaseEnd() {
    SetPieceBehavior::PhaseEnd();
    // Ends a pull that the phase's end cuts short, before Attack4 could restore the speed itself.
    SlowShip(1);
}

// It may be removed in the middle of a pull.
void NoxBehavior::OnDisable() {
    SetPieceBehavior::OnDisable();
    // Goes to the remembered ship instead of asking GameController again, and the exchange makes
    // sure that it is restored once only.
    if (ShipController* ship = std::exchange(slowedShip, nullptr)) ship->SetSlow(1);
}

// Death

void NoxBehavior::BossDie() {
    SetPieceBehavior::BossDie();
    // Explode also stops the meteors' coroutines, so a charging one doesn't fire any more and a
    // destroyed one doesn't come back.
    for (NoxMeteor* meteor : meteorRing) meteor->Explode();
    for (const auto& [_, box] : hitboxes) box->DisableHitBox();
}

// The explosions are part of its Die clip.
Coroutine NoxBehavior::DeadAnimation() {
    baseEnemy->PlayAnimationState(AnimatorState::Dead);
    CameraShake::Instance().Shake(collapseTime - 0.1f, 0.1f);
    co_await Seconds{deathSoundDelay};
    InGameSound::Instance()->BossExplodeDead();
    // Counts from the sound, not from the death: 5.25 - 1.4 = 3.85 s more until the nova.
    co_await Seconds{collapseTime - deathSoundDelay};
    CameraShake::Instance().Shake(novaTime, 0.3f);
    ThrowDebris(1.5f);
    // The gold falls with the nova, 3 s before the boss is removed. The removal comes last, 5.25 +
    // 3 = 8.25 s after the start, because the steps above still need the boss.
    GameController::Instance()->DropGold(baseEnemy, Position());
    co_await Seconds{novaTime};
    GameController::Instance()->RemoveEnemy(baseEnemy, false, true);
}
