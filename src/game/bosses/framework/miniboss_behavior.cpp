/*
 * Runs a miniboss's fight on top of the phases of PhasedBehavior. SpawnBoss arms the hit boxes,
 * StartPhase gives those of the current phase their health, and each one that breaks reports to
 * HitBoxBroken, which finishes the phase after the last. Repeated attacks take turns through
 * isTurnTaken and highestWaiting, so that one runs at a time. BossDie ends the fight and starts
 * DeadAnimation, which finally removes the boss.
 */
#include "game/bosses/framework/miniboss_behavior.h"

#include "game/battle/effects/camera_shake.h"
#include "game/battle/effects/play_effect.h"
#include "game/battle/effects/warning_line.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/core/in_game_sound.h"
#include "game/session/quests/quest_data_collection.h"
#include "platform/base/random.h"

namespace {

constexpr float ringStep = 71.56505f;   // radians; spreads consecutive points apart
constexpr float blastTime = 0.5f;       // s, of a bomb
constexpr float dyingTime = 2.5f;       // s, between the two explosions
constexpr float lastShake = 1;          // s

constexpr float firstShake = 1;   // s

constexpr int bombsPerRound = 5;
constexpr float ringRadius = 3;                             // units
constexpr float bombPause = 0.3f, bombDelay = 1.5f;         // s
constexpr float warningWidth = 0.15f, warningTime = 0.5f;   // units, s

}   // namespace

void MinibossBehavior::OnCreate() {
    PhasedBehavior::OnCreate();
    Pooling& pool = Pooling::Instance();
    pool.Prewarm(bossExplodeDie1, "Effects/", 1);
    pool.Prewarm(bossExplodeDie2, "Effects/", 1);
    // One broken hit box can play this effect twice at once, at the box and at its damaged part.
    pool.Prewarm(bossExplodeObject, "Effects/", 4);
}

void MinibossBehavior::OnSpawn() {
    PhasedBehavior::OnSpawn();
    // A boss from the pool may have left in the middle of an attack, with the turn still taken.
    StopRepeatedAttacks();
}

void MinibossBehavior::SpawnBoss() {
    // Arms the boxes of all phases, so those of later phases block bullets too, but they stay
    // invulnerable.
    for (const auto& [_, box] : hitboxes) box->EnableHitBox();
    dead = false;
}

void MinibossBehavior::StartPhase() {
    currentPhase->StartPhase();
    StartCoroutine(EnableHitBox(0));
}

Coroutine MinibossBehavior::EnableHitBox(float invulnerableDelay) {
    const std::vector<std::string>& names = currentPhase->hitBoxNames;
    // With a maximum of 1000, a phase of 50 percent and two boxes, each box gets 250. A name that
    // isn't in hitboxes makes at() throw.
    float health =
        baseEnemy->health.maxHealth * currentPhase->phaseHealthPercento / 100 / static_cast<float>(names.size());
    for (const std::string& name : names) hitboxes.at(name)->Init(this, health);
    co_await MakeVulnerable(invulnerableDelay);
}

// Only plays the sound; the hit box has already taken the damage from its own health.
void MinibossBehavior::TakeDamage(float) { InGameSound::Instance()->MiniBossGetHit(); }

void MinibossBehavior::HitBoxBroken(Node* damagedPart, MiniBossHitBox* hitBox) {
    PlayWholeEffect(bossExplodeObject, hitBox->GetNode()->WorldPosition());
    auto found = std::ranges::find(currentPhase->damagedParts, damagedPart, &DamagedPart::damagedParent);
    if (damagedPart && found != currentPhase->damagedParts.end()) {
        found->Show(true);
        PlayWholeEffect(bossExplodeObject, damagedPart->WorldPosition());
    }
    // The phase goes on until its last box is broken.
    if (!currentPhase->HitBoxBroken()) return;
    FinishPhase();
}

void MinibossBehavior::BossDie() {
    EndFight();
    // Must come before DeadAnimation starts, so that it can't stop tweens begun there.
    Tweens::StopAll(*GetNode());
    StartCoroutine(DeadAnimation());
    ReportKill();
}

void MinibossBehavior::ReportKill() { QuestDataCollection::Instance().KillMiniBoss(); }

void MinibossBehavior::ActiveInvulnerableHitBox(const std::string& hitBoxName) {
    // Init arms the box, so it blocks bullets, and a health of 0 keeps its bar hidden. Unknown
    // names are ignored.
    if (MiniBossHitBox* box = FindHitBox(hitBoxName)) box->Init(this, 0);
}

void MinibossBehavior::HealthDrop(float damage) { baseEnemy->health.health -= damage; }

// Compares the phase's first box with the health of the whole miniboss, so it needn't start at 1:
// a box that got 250 of 1000 starts at 0.25. Thresholds for WaitForSecondStage must be chosen on
// that scale.
float MinibossBehavior::HealthFraction() const {
    return hitboxes.at(currentPhase->hitBoxNames.front())->health.health / baseEnemy->health.maxHealth;
}

Coroutine MinibossBehavior::WaitForSecondStage(float threshold) {
    while (HealthFraction() > threshold) co_await Seconds{healthCheckInterval};
    ShowDamage();
}

Coroutine MinibossBehavior::WaitForHalfHealth() {
    const MiniBossHitBox* box = FindHitBox("HitBox");
    // Uses the box's own scale, unlike HealthFraction: a box that started with 250 triggers at
    // 125. Without a box of that name the wait lasts until the coroutine is stopped.
    co_await Until{[box] { return box && box->health.GetHealthLeftPercent() <= 0.5f; }};
    ShowDamage();
}

void MinibossBehavior::ShowDamage() {
    if (!damageVisuals) return;
    damageVisuals->SetActive(true);
    PlayWholeEffect(bossExplodeObject, damageVisuals->WorldPosition());
    InGameSound::Instance()->BossPartExplode();
}

Coroutine MinibossBehavior::Announce(int attackIndex) {
    baseEnemy->PlayAnimationState(AnimatorState::Attack, {.index = attackIndex});
    co_await Seconds{tellTime};
}

Coroutine MinibossBehavior::WaitForTurn(int priority) {
    // While one attack runs, waiting attacks of priority 1 and 2 raise highestWaiting to 2. When
    // the turn is free, the first still sees 1 < 2 and waits, and the second goes ahead. Equal
    // priorities are served in the order in which their coroutines resume.
    for (; isTurnTaken || priority < highestWaiting; co_await NextFrame{})
        highestWaiting = std::max(highestWaiting, priority);
    isTurnTaken = true;
    highestWaiting = 0;   // the others raise it again
}

void MinibossBehavior::RepeatInTurn(std::function<Coroutine()> attack, float coolDown, int priority) {
    repeatedAttacks.push_back(StartCoroutine(Repeat(std::move(attack), coolDown, priority)));
}

// The attack is taken by value so that its captures live in this coroutine's frame for as long as
// the coroutines it returns are running.
Coroutine MinibossBehavior::Repeat(std::function<Coroutine()> attack, float coolDown, int priority) {
    for (;;) {
        co_await WaitForTurn(priority);
        co_await attack();
        // The turn ends before the cooldown, so other attacks can run during it.
        EndTurn();
        co_await Seconds{coolDown};
    }
}

void MinibossBehavior::StopRepeatedAttacks() {
    for (CoroutineHandle& attack : std::exchange(repeatedAttacks, {})) attack.Stop();
    // A stopped attack can't tidy up after itself: a leftover highestWaiting would block lower
    // priorities for good, and a turn that was never ended would block everyone.
    highestWaiting = 0;
    EndTurn();
}

void MinibossBehavior::MoveFlight(const std::string& pathName, float lapTime) {
    TweenPath(GetNode(), PathFromOriginalPath(pathName, GetNode()), lapTime, {}, {.ease = Ease::Linear, .loops = 0});
}

std::vector<Vec2> MinibossBehavior::FivePointRing(Vec2 center, float radius) {
    std::vector<Vec2> points;
    for (int point = 0; point < 5; ++point) {
        // The step is about 4100.4 degrees, or 140.4 after whole turns, so the points lie at about
        // 0, 140, 281, 61 and 201 degrees and neighbours in the list are far apart.
        points.push_back(center + FromAngle(ringStep * static_cast<float>(point) * degreesPerRadian) * radius);
    }
    return points;
}

void MinibossBehavior::CreateBoomBullet(Vec2 position, float delay) {
    Node* bomb = Pooling::Instance().SpawnObject("SuperShooterBulletRing", position, true, "Bullets/");
    if (!bomb) return;
    bomb->Get<ToxicZone>()->StartFloating({0, -1}, 0, true, delay, blastTime);
    InGameSound::Instance()->MiniBossTargetBomb();
}

// Drops the bombs in rounds of up to five, each around the ship's position at its start: a count
// of 7 gives rounds of 5 and 2. The aimedIndex must be below 5, or at() throws.
Coroutine MinibossBehavior::DropBombs(int count, WarningLine* warning, size_t aimedIndex) {
    for (; count > 0; count -= bombsPerRound) {
        const Vec2 ship = GameController::ShipPosition();
        std::vector<Vec2> targets = FivePointRing(ship, ringRadius);
        Random::gameplay.Shuffle(targets);
        // Set after the shuffle, so the bomb on the ship has a fixed place in the order while the
        // others are random.
        targets.at(aimedIndex) = ship;
        targets.resize(static_cast<size_t>(std::min(count, bombsPerRound)));
        for (Vec2 target : targets) {
            warning->Warn(warning->GetNode()->WorldPosition(), target, warningWidth, warningTime);
            CreateBoomBullet(target, bombDelay);
            co_await Seconds{bombPause};
        }
    }
}

Coroutine MinibossBehavior::DeadAnimation() {
    baseEnemy->PlayAnimationState(AnimatorState::Dead);
    InGameSound::Instance()->MiniBossDie();
    PlayWholeEffect(bossExplodeDie1, Position());
    co_await Seconds{dyingTime};
    CameraShake::Instance().Shake(lastShake, 0.2f);
    PlayWholeEffect(bossExplodeDie2, Position());
    BreakApart();
    GameController::Instance()->DropGold(baseEnemy, Position());
    // Comes last, because the steps above still need the boss and its position.
    GameController::Instance()->RemoveEnemy(baseEnemy, false, true);
}

void SwingingMinibossBehavior::StartMoving() {
    baseEnemy->PlayAnimationState(AnimatorState::Idle);
    MinibossBehavior::StartMoving();
}

Coroutine SwingingMinibossBehavior::DeadAnimation() {
    // Bobbing is stopped first, so the boss doesn't keep swaying through the wait between the two
    // explosions.
    baseEnemy->Bob(false, false);
    CameraShake::Instance().Shake(firstShake, 0.1f);
    co_await MinibossBehavior::DeadAnimation();
}
