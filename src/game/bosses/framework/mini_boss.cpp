/*
 * Gives each miniboss part its own health and bar, and reports hits and breaks to the
 * MinibossBehavior that was passed to Init.
 */
#include "game/bosses/framework/mini_boss.h"

#include "game/bosses/framework/miniboss_behavior.h"
#include "game/services/analytics/analytic_in_game.h"

// The base version isn't called: this only reports the kill, and MinibossBehavior::DeadAnimation
// removes the boss.
void MiniBoss::Die(bool) { AnalyticInGame::KillEnemy("MiniBoss"); }

void MiniBossHitBox::Validate(Reader& reader) const {
    if (healthBar && !healthBar->Child("Fill")) reader.Error("the health bar has no child \"Fill\"");
}

void MiniBossHitBox::OnCreate() {
    HitBox::OnCreate();
    healthFill = healthBar ? healthBar->Child("Fill") : nullptr;
    if (healthBar) healthBar->SetActive(false);
}

void MiniBossHitBox::Init(MinibossBehavior* mobBehavior, float health) {
    Arm();
    this->mobBehavior = mobBehavior;
    this->health.Set(health);
    ShowHealth();
}

void MiniBossHitBox::ShowHealth() {
    if (!healthBar) return;
    healthBar->SetActive(!isBroken && health.maxHealth > 0);
    // The last hit can take health below zero, which would flip the bar without the clamp.
    healthFill->SetLocalScale({std::max(health.GetHealthLeftPercent(), 0.0f), 1});
}

// Keeps the health bar horizontal while the miniboss rotates.
void MiniBossHitBox::LateUpdate() {
    if (healthBar) healthBar->SetWorldRotation(0);
}

void MiniBossHitBox::TakeDamage(float damage) {
    if (isBroken || invulnerable) return;
    HitFlash();
    bool isDepleted = health.TakeDamage(damage);
    if (isDepleted) Break();
    // Must follow Break, because a broken part hides its bar.
    ShowHealth();
    if (isDepleted) {
        mobBehavior->HealthDrop(damage);
        // This can finish the phase, so the part's own state and the boss's health are already up
        // to date by now.
        mobBehavior->HitBoxBroken(vulnerablePart, this);
    }
    mobBehavior->TakeDamage(damage);
}

COMPONENT(MiniBoss)
COMPONENT(MiniBossHitBox)
