/*
 * Passes what happens to a boss part on to the MobBehavior that runs the fight. Damage and
 * breaking both go through mobBehavior, so Init must have set it before the part can be hit.
 */
#include "game/bosses/framework/boss.h"

#include "game/battle/effects/play_effect.h"
#include "game/bosses/framework/mob_behavior.h"
#include "platform/collision/contacts.h"

namespace {

constexpr float hitEffectTime = 0.5f;   // s

}   // namespace

void BossHitBox::Init(MobBehavior* mobBehavior) {
    Arm();
    this->mobBehavior = mobBehavior;
}

void BossHitBox::OnContactBegin(const Contact& contact) {
    // The deflection effect comes on top of the normal contact handling, which still runs below.
    if (spawnHitEffect && contact.OtherHasTag("Bullet")) {
        PlayEffect(hitEffectName, contact.other->WorldPosition(), hitEffectTime);
    }
    HitBox::OnContactBegin(contact);
}

void BossHitBox::TakeDamage(float damage) {
    // A broken or invulnerable part doesn't even flash, unlike a shielded one.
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
