#include "game/bosses/framework/miniboss_behavior.h"

#include "game/battle/effects/camera_shake.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/toxic_zone.h"
#include "game/bosses/framework/mini_boss.h"
#include "game/core/in_game_sound.h"

namespace {

constexpr float ringStep = 71.56505f;   // radians; spreads consecutive points apart
constexpr float blastTime = 0.5f;       // s, of a bomb
constexpr float dyingTime = 2.5f;       // s, between the two explosions
constexpr float lastShake = 1;          // s

}   // namespace

void MinibossBehavior::Validate(Reader& reader) const { ValidatePhases<MiniBossHitBox>(phases, reader); }

void MinibossBehavior::OnCreate() {
    FightBehavior::OnCreate();
    for (MiniBossHitBox* box : GetNode()->GetAllInChildren<MiniBossHitBox>())
        hitboxes.emplace(box->GetNode()->name, box);
    Pooling& pool = Pooling::Instance();
    pool.Prewarm(bossExplodeDie1, "Effects/", 1);
    pool.Prewarm(bossExplodeDie2, "Effects/", 1);
    pool.Prewarm(bossExplodeObject, "Effects/", 4);
}

void MinibossBehavior::OnSpawn() {
    dead = false;
    currentPhaseIndex = 0;
    currentPhase = nullptr;
    for (const MiniBossPhase& phase : phases) {
        for (const DamagedPart& part : phase.damagedParts) part.Show(false);
    }
}

void MinibossBehavior::SpawnMiniBoss() {
    for (const auto& [_, box] : hitboxes) box->EnableHitBox();
    dead = false;
}

void MinibossBehavior::StartBehavior() {
    currentPhaseIndex = 0;
    currentPhase = &phases.front();
    dead = false;
    StartNewPhase();
}

void MinibossBehavior::StartPhase() {
    currentPhase->StartPhase();
    StartCoroutine(EnableHitBox(0));
}

Coroutine MinibossBehavior::EnableHitBox(float invulnerableDelay) {
    const std::vector<std::string> names = currentPhase->hitBoxNames;
    float health =
        baseEnemy->health.maxHealth * currentPhase->phaseHealthPercento / 100 / static_cast<float>(names.size());
    for (const std::string& name : names) hitboxes.at(name)->Init(this, health);
    if (invulnerableDelay > 0) currentPhase->invulnerableHitBoxDelay = invulnerableDelay;
    co_await Seconds{currentPhase->invulnerableHitBoxDelay};
    for (const std::string& name : names) SetHitBoxInVulnerable(name, false);
}

void MinibossBehavior::PhaseEnd() {
    baseEnemy->ExitAttackLoop();
    baseEnemy->ExitActionLoop();
}

void MinibossBehavior::HitBoxBroken(Node* damagedPart, MiniBossHitBox* hitBox) {
    ShowEffect(bossExplodeObject, hitBox->GetNode()->WorldPosition());
    auto found = std::ranges::find(currentPhase->damagedParts, damagedPart, &DamagedPart::damagedParent);
    if (damagedPart && found != currentPhase->damagedParts.end()) {
        found->Show(true);
        ShowEffect(bossExplodeObject, damagedPart->WorldPosition());
    }
    if (!currentPhase->HitBoxBroken()) return;
    ++currentPhaseIndex;
    PhaseEnd();
    if (currentPhaseIndex >= static_cast<int>(phases.size())) return BossDie();
    currentPhase = &phases[static_cast<size_t>(currentPhaseIndex)];
    StartNewPhase();
}

void MinibossBehavior::ActiveInvulnerableHitBox(const std::string& hitBoxName) {
    if (MiniBossHitBox* box = FindHitBox(hitboxes, hitBoxName)) box->Init(this, 0);
}

void MinibossBehavior::SetHitBoxInVulnerable(const std::string& hitBoxName, bool invulnerable) {
    if (MiniBossHitBox* box = FindHitBox(hitboxes, hitBoxName)) box->invulnerable = invulnerable;
}

void MinibossBehavior::HealthDrop(float damage) { baseEnemy->health.health -= damage; }

float MinibossBehavior::HealthFraction() const {
    return hitboxes.at(currentPhase->hitBoxNames.front())->health.health / baseEnemy->health.maxHealth;
}

void MinibossBehavior::MoveFlight(const std::string& pathName, float lapTime) {
    TweenPath(GetNode(), PathFromOriginalPath(pathName, GetNode()), lapTime, {}, {.ease = Ease::Linear, .loops = 0});
}

std::vector<Vec2> MinibossBehavior::FivePointRing(Vec2 center, float radius) {
    std::vector<Vec2> points;
    for (int point = 0; point < 5; ++point) {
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

Coroutine MinibossBehavior::DeadAnimation() {
    baseEnemy->PlayAnimationState(AnimatorState::Dead);
    InGameSound::Instance()->MiniBossDie();
    ShowEffect(bossExplodeDie1, GetNode()->WorldPosition());
    co_await Seconds{dyingTime};
    CameraShake::Instance().Shake(lastShake, 0.2f);
    ShowEffect(bossExplodeDie2, GetNode()->WorldPosition());
    GameController::Instance()->DropGold(baseEnemy, GetNode()->WorldPosition());
    GameController::Instance()->RemoveEnemy(baseEnemy, false, true);
}
