#include "game/battle/effects/play_effect.h"
#include "game/battle/enemies/elites/gunner_elite.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/animation/animator.h"
#include "platform/collision/collider.h"

namespace {

constexpr float shieldGap = 1.5f;         // units below the lowest enemy
constexpr float travelSpeed = 10;         // units/s
constexpr float swingMargin = 1.2f;       // units from the side edges
constexpr float breakEffectTime = 1.3f;   // s

}   // namespace

// A marker without behaviour; BearerShield is the shield that absorbs shots.
class Shield : public Component {
    PROPERTIES(Component)
};

// Unfolds, then swings across the screen and absorbs shots. It isn't a live enemy, so it never holds up a wave.
class BearerShield : public BaseEnemy {
public:
    void ShieldOn(float strength);
    void ShieldBreak();
    void TakeDamage(float damage) override;

    void OnSpawn() override;

private:
    Coroutine DeployAndSwing();
    void ShowCracks(bool value);

    Node *intact = nullptr, *cracked = nullptr;
    float swingMaxSpeed = 1.5f;   // units/s
    PROPERTIES(BaseEnemy, intact, cracked, swingMaxSpeed)
};

// Sends a shield below its formation, and a new one some time after it breaks.
class ShieldBearer : public GunnerElite {
public:
    void StartSelfBehavior() override { StartCoroutine(ShieldBearerActionShield()); }
    void Die(bool killed) override;

private:
    Coroutine ShieldBearerActionShield();
    Vec2 ShieldDestination() const;

    EnemyName shieldName = "ShieldBearerShield";
    float shieldCoolDown = 7;    // s
    float shieldHealth = 3000;   // before the wave's factor
    Ref<BearerShield> bearerShield;
    PROPERTIES(GunnerElite, shieldName, shieldCoolDown, shieldHealth)
};

void BearerShield::OnSpawn() {
    boxCollider->SetEnabled(false);
    ShowCracks(false);
}

void BearerShield::ShieldOn(float strength) {
    health.Set(strength);
    StartCoroutine(DeployAndSwing());
}

// Full speed over the middle half of the range, braking towards both ends.
Coroutine BearerShield::DeployAndSwing() {
    animator->Trigger("Deploy");
    co_await Seconds{animator->Length("Deploy")};
    boxCollider->SetEnabled(true);
    const float range = Static::MaxX() - swingMargin, braking = swingMaxSpeed * swingMaxSpeed / range;
    for (float speed = swingMaxSpeed, side = -1;;) {
        GetNode()->SetWorldPosition(GetNode()->WorldPosition() + Vec2{side * speed * Time::Delta(), 0});
        const float ahead = GetNode()->WorldPosition().x * side;
        if (std::abs(ahead) > range / 2) speed -= std::copysign(braking * Time::Delta(), ahead);
        if (ahead > range) side = -side;
        co_await NextFrame{};
    }
}

void BearerShield::TakeDamage(float damage) {
    HitFlash();
    if (health.TakeDamage(damage)) ShieldBreak();
    else ShowCracks(health.GetHealthLeftPercent() < 0.5f);
}

void BearerShield::ShowCracks(bool value) {
    intact->SetActive(!value);
    cracked->SetActive(value);
}

void BearerShield::ShieldBreak() {
    if (boxCollider->IsEnabled()) PlayEffect(explodeEffectName, GetNode()->WorldPosition(), breakEffectTime);
    boxCollider->SetEnabled(false);
    Pooling::Instance().ReturnObject(GetNode());
}

Coroutine ShieldBearer::ShieldBearerActionShield() {
    for (;;) {
        const Vec2 destination = ShieldDestination();
        Node* shield = Pooling::Instance().SpawnObject(shieldName, GetNode()->WorldPosition(), true, "Enemies/");
        bearerShield = shield->Get<BearerShield>();
        animator->Trigger("SendShield");
        InGameSound::Instance()->EliteShoot();
        const float travelTime = Distance(GetNode()->WorldPosition(), destination) / travelSpeed;
        auto travel = [this, shield, destination](float share) {
            shield->SetWorldPosition(Lerp(GetNode()->WorldPosition(), destination, share));
        };
        co_await TweenValue(this, 0, 1, travelTime, travel, {.ease = Ease::Linear});
        const float factor = GameController::Instance()->CurrentGameWave().waveDifficult.mobHP;
        if (bearerShield) bearerShield->ShieldOn(shieldHealth * factor);
        co_await Until{[this] { return !bearerShield; }};
        animator->Trigger("GrowShield");
        co_await Seconds{shieldCoolDown};
    }
}

Vec2 ShieldBearer::ShieldDestination() const {
    Vec2 lowest = GetNode()->WorldPosition();
    for (const BaseEnemy* enemy : GameController::Instance()->Enemies()) {
        if (enemy->isFree()) lowest.y = std::min(lowest.y, enemy->GetNode()->WorldPosition().y);
    }
    return lowest - Vec2{0, shieldGap};
}

void ShieldBearer::Die(bool killed) {
    GunnerElite::Die(killed);
    if (bearerShield) bearerShield->ShieldBreak();
}

COMPONENT(Shield)
COMPONENT(BearerShield)
COMPONENT(ShieldBearer)
