/*
 * Drives a fly boss whose attacks are endless coroutines sharing two guns and two claws. Attacks
 * of the same phase take turns by watching whether a gun is firing and by the flags in life, which
 * are cleared at each spawn and phase end. For a claw strike the boss stops and winds up, then
 * leaves the flight to a coroutine of the claw itself, which detaches, hits the screen edge and
 * returns to its socket. Aiming and flying share one impact calculation, so the warning line
 * follows the coming flight, apart from a small offset when both claws strike.
 */
#include "game/bosses/scaled/diptera.h"

#include "game/battle/effects/camera_shake.h"
#include "game/battle/enemies/dive.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/projectiles/aiming.h"
#include "game/bosses/framework/boss.h"
#include "game/bosses/framework/boss_movement.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/gun.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/animation/clip.h"
#include "platform/base/random.h"
#include "platform/collision/collider.h"
#include "platform/graphics/particles.h"

namespace {

constexpr float handFloor = 1.3f, handSide = 0.4f;   // a claw's margin from the bottom and sides, units
constexpr float impactDepth = 0.05f, impactTime = 0.15f;
constexpr float warningWidth = 1.1f;   // units
constexpr float relaxTime = 0.3f;      // s
constexpr float handShake = 0.1f;      // s
constexpr Vec2 besideShip{0.1f, 0};    // target offset when both claws strike

constexpr float minionHealth = 0.01f;   // fraction of the boss's health
constexpr float minionSpeed = 8;        // units/s, flying into formation
// The x values are world positions, while the heights are added to the boss's own: with the boss
// at y = 3, the middle minion goes to (0, 5).
constexpr Vec2 arch[] = {{-2.5f, 1}, {-1.25f, 1.5f}, {0, 2}, {1.25f, 1.5f}, {2.5f, 1}};   // minion formation

constexpr float retreatHeight = 4.5f, retreatSpeed = 4;   // units above the screen, units/s

}   // namespace

class Diptera : public Boss {
    PROPERTIES(Boss)
};
COMPONENT(Diptera)
COMPONENT(DipteraHand)
COMPONENT(DipteraBehavior)

// The fight

void DipteraBehavior::Validate(Reader& reader) const {
    MobBehavior::Validate(reader);
    if (hands.size() != 2) reader.Error("needs two hands");
    // ShootHand uses animation numbers 1 to 3 as indices 0 to 2 into both lists.
    if (handAttackClips.size() != 3 || handAttackEndClips.size() != 3) reader.Error("needs three clips in each list");
}

void DipteraBehavior::OnSpawn() {
    MobBehavior::OnSpawn();
    life = {};
}

void DipteraBehavior::SpawnBoss() {
    MobBehavior::SpawnBoss();
    // BossDie switches the claws' colliders off, so a new spawn has to switch them on again.
    SetHandsDangerous(true);
    baseEnemy->PlayAnimationState(AnimatorState::Flying);
}

void DipteraBehavior::SetBossScaling(const DifficultScaling& difficultScaling, float difficulty) {
    BossScaling scaling("Diptera", difficultScaling, difficulty);
    scaling.Read("attack1_bulletamount", scatterGun->bulletCount);
    // Only the phases that use an attack are scaled: the scatter attack runs in the second and
    // third, the claws in the first and third.
    scaling.Read("attack1_p2cooldown", attack1CountDowns[1]);
    scaling.Read("attack1_p3cooldown", attack1CountDowns[2]);
    scaling.Read("attack2_accelspeed", lineGun->acceleration);
    scaling.Read("attack3_p1cooldown", attack3CountDowns[0]);
    scaling.Read("attack3_p3cooldown", attack3CountDowns[2]);
    scaling.Read("attack3_p1stepcooldown", handStepCoolDowns[0]);
    scaling.Read("attack3_p3stepcooldown", handStepCoolDowns[2]);
    scaling.Read("attack3_speed", handSpeed);
    scaling.Read("attack4_init_speed", minionInitialSpeed);
    scaling.Read("attack4_accel", minionAccel);
    scaling.Read("attack4_turnspeed", minionTurnSpeed);
}

void DipteraBehavior::StartBehavior() {
    baseEnemy->PlayAnimationState(AnimatorState::Idle);
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 3});   // opening roar
    Roar();
    MobBehavior::StartBehavior();
}

Coroutine DipteraBehavior::Phase1Action() {
    co_await MobBehavior::Phase1Action();
    // The first phase is the one that runs these two attacks together, so both get isSequence and
    // wait for each other.
    StartCoroutine(Attack2(attack2CountDowns[0], true));
    StartCoroutine(Attack3(attack3CountDowns[0], handStepCoolDowns[0], false, true));
}

// An ordinary function, not a coroutine: it picks one and returns it. Only level 1 in normal mode
// without a test ship leads to the retreat.
Coroutine DipteraBehavior::Phase2Action() {
    const GameController& battle = *GameController::Instance();
    bool isFirstVisit = battle.currentLevelNumber == 1 && !battle.isTestShip() && !battle.isHardMode();
    return isFirstVisit ? Retreat() : FightPhase2();
}

Coroutine DipteraBehavior::Phase3Action() {
    co_await MobBehavior::Phase3Action();
    StartCoroutine(Attack1(attack1CountDowns[2]));
    StartCoroutine(Attack3(attack3CountDowns[2], handStepCoolDowns[2], true, false));
}

Coroutine DipteraBehavior::Phase1ActionHard() {
    baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 1});
    co_await Seconds{0.1f};
    ShowHardModeParts(true);
    co_await Seconds{2.5f};
    co_await Phase1Action();
}

Coroutine DipteraBehavior::FightPhase2() {
    co_await MobBehavior::Phase2Action();
    StartCoroutine(Attack1(attack1CountDowns[1]));
    StartCoroutine(Attack2(attack2CountDowns[1], false));
}

// The minions get a head start of 1 s. Attack4 holds spawningMinion for about 2.2 s, so the claws,
// started 1 s after it, wait roughly another 1.2 s before their first strike.
Coroutine DipteraBehavior::Phase3ActionHard() {
    co_await Stunned();
    StartPhase();
    co_await Seconds{1};
    StartCoroutine(Attack4(5));
    co_await Seconds{1};
    StartCoroutine(Attack1(attack1CountDowns[2]));
    StartCoroutine(Attack3(attack3CountDowns[2], handStepCoolDowns[2], true, false));
}

// Attacks. Each loops until its phase ends, and waits for conflicting attacks to finish.

Coroutine DipteraBehavior::Attack1(float coolDown) {
    auto isDone = [this] { return !GunIsShooting(scatterGun); };
    for (;;) {
        co_await Until{[this] { return !GunIsShooting(lineGun); }};
        scatterGun->Fire();
        mussoShootEffect->Play();
        {
            // The block ends the sound's lifetime right after the burst, before the cooldown
            // begins.
            LoopingSound sound(&InGameSound::BossBulletSmall);
            co_await Until{isDone};
        }
        mussoShootEffect->Stop();
        co_await Seconds{coolDown};
    }
}

Coroutine DipteraBehavior::Attack2(float coolDown, bool isSequence) {
    for (;;) {
        if (isSequence) co_await Until{[this] { return !life.handShooting; }};
        co_await Until{[this] { return !GunIsShooting(scatterGun); }};
        baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 4});
        chargeEffect->Play();
        co_await Seconds{chargeEffect->duration};
        lineGun->Fire();
        InGameSound::Instance()->BossBulletMedium();
        co_await Until{[this] { return !GunIsShooting(lineGun); }};
        co_await Seconds{coolDown};
    }
}

Coroutine DipteraBehavior::Attack3(float coolDown, float step, bool useBothHand, bool isSequence) {
    // Lets the line attack go first when both start together.
    if (isSequence) co_await Seconds{1.5f};
    for (;;) {
        co_await Until{[this] { return !life.spawningMinion; }};
        baseEnemy->Bob(false, true);
        life.handShooting = true;
        co_await ShootHand({hands[0]}, 1);
        // Cleared during the pause between the two claws, so that a waiting line or minion attack
        // can start there. The checks after the pause then hold back the second claw until it is
        // done.
        life.handShooting = false;
        co_await Seconds{step};
        if (isSequence) co_await Until{[this] { return !GunIsShooting(lineGun); }};
        co_await Until{[this] { return !life.spawningMinion; }};
        life.handShooting = true;
        co_await ShootHand({hands[1]}, 2);
        if (useBothHand) {
            // Unlike the first pause, this one keeps handShooting set, so no minions are called
            // between the second claw and the double strike.
            co_await Seconds{step};
            co_await ShootHand(hands, 3);
        }
        baseEnemy->Bob(true, false);
        life.handShooting = false;
        co_await Seconds{coolDown};
    }
}

// Targets the ship's current position; the player has the length of the wind-up clip to dodge.
Coroutine DipteraBehavior::ShootHand(std::vector<DipteraHand*> striking, int animIndex) {
    const Vec2 target = GameController::ShipPosition();
    const auto clip = static_cast<size_t>(animIndex - 1);
    bossMovement->PauseMovement();
    baseEnemy->PlayAnimationState(AnimatorState::Attack,
                                  {.index = animIndex, .looping = true, .hasFinishAnimation = true});
    for (DipteraHand* hand : striking) hand->Aim(target, handAttackClips[clip]->length);
    co_await Seconds{handAttackClips[clip]->length};
    InGameSound::Instance()->BossClawThrough();
    // A pair is spread around the ship: with the ship at x = 1, the first claw goes for 0.9 and
    // the second for 1.1. A single claw gets no offset.
    float side = striking.size() > 1 ? -1 : 0;
    for (DipteraHand* hand : striking) {
        hand->Strike(target + besideShip * side, handSpeed);
        side = -side;
    }
    // IsFlying covers the way back too, so the boss stays in the attack loop until each claw is in
    // its socket again.
    co_await Until{[striking] { return std::ranges::none_of(striking, &DipteraHand::IsFlying); }};
    baseEnemy->ExitAttackLoop();
    if (clip < handAttackEndClips.size()) co_await Seconds{handAttackEndClips[clip]->length};
    bossMovement->PlayMovement();
}

Coroutine DipteraBehavior::Attack4(float coolDown) {
    std::vector<Vec2> positions;
    // Computed once, so later waves form up at the same height even if the boss has moved since.
    for (Vec2 position : arch) positions.push_back({position.x, GetNode()->WorldPosition().y + position.y});
    for (;;) {
        co_await Until{[this] { return !life.handShooting; }};
        baseEnemy->PlayAnimationState(AnimatorState::Action, {.index = 2});
        // Nothing is awaited between the check of handShooting and this line except the check
        // itself, so the claws can't start in between. The flag stays set until the formation
        // stands.
        life.spawningMinion = true;
        co_await Seconds{1.2f};
        co_await SpawnMinions(positions);
        life.spawningMinion = false;
        co_await Seconds{1};
        co_await SendMinions();
        co_await Seconds{coolDown};
    }
}

Coroutine DipteraBehavior::SpawnMinions(std::vector<Vec2> positions) {
    for (Vec2 position : positions) {
        // Each minion has a hundredth of the boss's maximum health: 20 for a boss with 2000.
        BaseEnemy* minion = SpawnMinion(minionName, baseEnemy->health.maxHealth * minionHealth);
        TweenWorldPosition(minion->GetNode(), position, TweenDuration::FromSpeed(minionSpeed));
        life.minions.push_back(minion);
    }
    co_await Seconds{1};
}

Coroutine DipteraBehavior::SendMinions() {
    Random::gameplay.Shuffle(life.minions);
    for (;;) {
        // Minions can be destroyed during the pauses between dives, which leaves null references.
        // Removing them on each pass ensures that the one taken below exists, and a wave with no
        // survivors ends at once.
        std::erase_if(life.minions, [](BaseEnemy* minion) { return !minion; });
        if (life.minions.empty()) break;
        BaseEnemy* minion = life.minions.back();
        life.minions.pop_back();
        auto* dive = static_cast<Dive*>(minion->behaviors.at(BehaviorType::Dive));
        dive->SetDiveStat(minionInitialSpeed, minionTurnSpeed, minionAccel);
        dive->SpecialAction();
        co_await Seconds{0.7f};
    }
}

// Claws

void DipteraHand::Aim(Vec2 target, float seconds) {
    const float angle = AngleToFace(*GetNode(), target - GetNode()->WorldPosition());
    TweenLocalRotation(GetNode(), GetNode()->LocalRotation() + angle, seconds, {.ease = Ease::OutBack});
    // The claw sits beside the wrist, so the line is moved sideways to run where the claw will
    // pass, not the wrist.
    const Vec2 from = GetNode()->WorldPosition(), shift = ClawShift(target - from);
    warning->Warn(from + shift, ImpactPoint(from, target) + shift, warningWidth, seconds);
}

Vec2 DipteraHand::ClawShift(Vec2 direction) const { return direction.Normalized().Rotated(90) * clawOffset; }

void DipteraHand::CancelAim() {
    // Stopping the tweens in mid-flight would break off the trip and strand the claw away from its
    // socket. A flying claw turns back to rest by itself at the end of Fly.
    if (IsFlying()) return;
    Tweens::StopAll(*GetNode());
    TweenLocalRotation(GetNode(), 0, relaxTime);
}

void DipteraHand::Strike(Vec2 target, float speed) {
    // Runs on the claw, not on the boss, so it outlives the boss's attack coroutines. A strike
    // during a flight is ignored.
    if (!IsFlying()) flight = StartCoroutine(Fly(target, speed));
}

Vec2 DipteraHand::ImpactPoint(Vec2 from, Vec2 target) {
    Vec2 direction = (target - from).Normalized();
    float floor = Static::MinY() + handFloor, side = Static::MaxX() - handSide;
    // Follows the line down to the floor height. With the floor at -3.7 and the sides at 2.6, a
    // claw from (0, 3) aimed at (1, -1) stops at (1.675, -3.7). A level direction divides by zero
    // here, but the test below discards that result.
    Vec2 end{from.x + direction.x * (floor - from.y) / direction.y, floor};
    if (direction.y < 0 && std::abs(end.x) <= side) return end;
    // Too flat or upward paths end at a side, chosen by the sign of the target's x. With the same
    // bounds, a claw from (0, 3) aimed at (2, 1) would reach the floor at x = 6.7, so it stops at
    // (2.6, 0.4) instead.
    end.x = target.x > 0 ? side : -side;
    return {end.x, direction.x == 0 ? floor : from.y + direction.y * (end.x - from.x) / direction.x};
}

Coroutine DipteraHand::Fly(Vec2 target, float speed) {
    Node* hand = GetNode();
    Node* socket = hand->Parent();
    const Vec2 from = hand->WorldPosition(), end = ImpactPoint(from, target), direction = (end - from).Normalized();
    const float time = Static::DurationFromSpeed(from, end, speed);
    // Without a parent the claw flies in world space, unaffected by any movement of the boss. The
    // socket was saved above for the return.
    hand->SetParent(nullptr);
    fire->Play();
    co_await TweenWorldPosition(hand, end, time);
    CameraShake::Instance().Shake(handShake, 0.3f);
    const Vec2 shift = ClawShift(direction);
    // Lasts for the rest of the flight: if the way out took 0.8 s, 0.15 s of impact and 0.8 s of
    // return make 0.95 s.
    warning->Warn(end + shift, socket->WorldPosition() + shift, warningWidth, impactTime + time);   // the return path
    hand->SetParent(socket);
    co_await TweenLocalPosition(hand, hand->LocalPosition() + direction * impactDepth, impactTime);
    TweenLocalRotation(hand, 0, time);
    // The local origin is the socket, so the claw comes home even if the boss has moved. The
    // rotation above runs alongside for the same time.
    co_await TweenLocalPosition(hand, {}, time, {.ease = Ease::InQuad});
    fire->Stop();
}

// Phase transitions and death

Coroutine DipteraBehavior::Stunned() {
    SetHandsDangerous(false);
    co_await MobBehavior::Stunned();
    SetHandsDangerous(true);
}

// In level 1 the boss retreats after its first phase.
Coroutine DipteraBehavior::Retreat() {
    // The fight is ended before the stun, ahead of the slow departure. With the screen's top at 5
    // and the boss at 3, it rises 6.5 units to 9.5, which takes about 1.6 s.
    EndFight();
    co_await Stunned();
    bossMovement->StopMovement();
    baseEnemy->Bob(false, true);
    Vec2 above{GetNode()->WorldPosition().x, Static::MaxY() + retreatHeight};
    co_await TweenWorldPosition(GetNode(), above, TweenDuration::FromSpeed(retreatSpeed));
    GameController::Instance()->RemoveEnemy(baseEnemy, false, true);
}

void DipteraBehavior::PhaseEnd() {
    MobBehavior::PhaseEnd();
    for (DipteraHand* hand : hands) hand->CancelAim();
    // An attack cut off by the phase end never reaches the line that clears its flag. A leftover
    // handShooting would keep Attack4 waiting for good.
    life = {};
}

void DipteraBehavior::BossDie() {
    MobBehavior::BossDie();
    SetHandsDangerous(false);
}

void DipteraBehavior::SetHandsDangerous(bool value) {
    for (DipteraHand* hand : hands) {
        // Searches from each claw's own node, so a claw that is detached in flight is switched as
        // well.
        for (Collider* collider : hand->GetNode()->GetAllInChildren<Collider>()) collider->SetEnabled(value);
    }
}
