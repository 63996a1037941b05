#include "game/bosses/framework/boss.h"

#include "game/battle/effects/play_effect.h"
#include "game/bosses/framework/boss_scaling.h"
#include "game/bosses/framework/mob_behavior.h"
#include "game/data/game_data.h"
#include "platform/collision/contacts.h"

namespace {

constexpr float hitEffectTime = 0.5f;   // s

}   // namespace

void Boss::OnCreate() {
    BaseEnemy::OnCreate();
    if (boxCollider)
        std::exchange(boxCollider, nullptr)->SetEnabled(false);   // permanently: the pointer is cleared too
    mobBehavior = GetNode()->Get<MobBehavior>();
}

void Boss::SpawnBoss() { mobBehavior->SpawnBoss(); }

void Boss::StartSelfBehavior() {
    float difficulty = BossScaling::ClampBattleDifficulty();
    mobBehavior->SetBossScaling(GameData::Instance()->difficultScaling, difficulty);
    mobBehavior->StartBehavior();
    inScreen = true;
}

bool Boss::IsBeaten() const { return mobBehavior->Dead(); }

int Boss::PhaseIndex() const { return mobBehavior->CurrentPhaseIndex(); }

void BossHitBox::Init(MobBehavior* mobBehavior) {
    Arm();
    this->mobBehavior = mobBehavior;
}

void BossHitBox::OnContactBegin(const Contact& contact) {
    if (spawnHitEffect && contact.OtherHasTag("Bullet")) {
        PlayEffect(hitEffectName, contact.other->WorldPosition(), hitEffectTime);
    }
    HitBox::OnContactBegin(contact);
}

void BossHitBox::TakeDamage(float damage) {
    if (isBroken || invulnerable) return;
    HitFlash();
    if (isTakingDamage) mobBehavior->TakeDamage(damage);
}

void BossHitBox::HitBoxExplode() {
    Break();
    mobBehavior->HitBoxBroken(vulnerablePart, this);
}

COMPONENT(Boss)
COMPONENT(BossHitBox)
