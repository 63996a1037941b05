/*
 * The turret hands its damage and a target to the lightning manager, which strikes along a chain
 * of enemies. In the last form a coroutine also drives the shield through charge, burn, fade and
 * pause, over and over. ShipReady is the one place that starts this cycle, whether the ship flies
 * in, is switched to or changes form. The shield keeps no timing of its own beyond its fade, so
 * its methods rely on being called in the cycle's order, except ShieldOff, which may cut in at any
 * point.
 */
#include "game/battle/effects/play_effect.h"
#include "game/battle/player/lightning_manager.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/battle/projectiles/bullet.h"
#include "game/core/event_dispatcher.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"

// The electric shield's cycle, in seconds.
constexpr float firstChargeDelay = 0.5f, chargeTime = 0.5f, burnTime = 2, lingerTime = 1;

// An electric field around the ship. While it burns, it damages the enemies inside and destroys shots.
class TempestShield : public Component {
public:
    void ShowEffect() { electricShieldCharge->SetActive(true); }
    void ShieldOn(float damagePerSecond);
    void DisableCollider();
    void ShieldOff();

private:
    void OnDisable() override { ShieldOff(); }
    void OnContactBegin(const Contact& contact) override;
    // Damage is per second, so each physics step deals its share: at 50, an enemy inside for the
    // whole 2 s burn takes about 100.
    void OnContactStay(const Contact& contact) override { DamageEnemy(*contact.other, damage * Time::step); }

    float damage = 0;   // per second
    Visual* electricShield = nullptr;
    Node* electricShieldCharge = nullptr;
    Collider* circleCollider = nullptr;
    Tween fade;
    PROPERTIES(Component, electricShield, electricShieldCharge, circleCollider)
};

void TempestShield::ShieldOn(float damagePerSecond) {
    damage = damagePerSecond;
    // The last fade left it at 0, so without this the second pulse would burn unseen.
    electricShield->alpha = 1;
    electricShield->GetNode()->SetActive(true);
    circleCollider->SetEnabled(true);
}

// It fades at once, so that the player doesn't rely on it.
void TempestShield::DisableCollider() {
    circleCollider->SetEnabled(false);
    fade = TweenAlpha(electricShield, 0, lingerTime);
}

void TempestShield::ShieldOff() {
    // A fade still running would go on lowering the alpha after the shield is off.
    fade.Stop();
    electricShield->GetNode()->SetActive(false);
    electricShieldCharge->SetActive(false);
    circleCollider->SetEnabled(false);
}

// Enemies only get a spark here, as their damage comes from OnContactStay. Anything else is
// treated as a possible shot.
void TempestShield::OnContactBegin(const Contact& contact) {
    if (contact.OtherHasTag("Enemy")) PlayEffect("BulletExp_ShieldBlue", contact.other->WorldPosition());
    else DestroyShot(*contact.other);
}

// A harmless bolt that flies vertically and stops where it hits, while its trail dies away.
class TempestBullet : public Bullet {
    void Setup(Vec2 direction, float speed, float) override {
        // The horizontal part and the damage passed in are dropped.
        Bullet::Setup({0, direction.y}, speed, 0);
        // Undoes what HitEnemy switched off when the bolt was last used.
        SetFlying(true);
    }
    void HitEnemy(BaseEnemy*) override {
        direction = {};
        SetFlying(false);
        ShowExplosion(0.5f);
        // The delay keeps the node alive for its trail; the collider is already off, so it can't
        // hit again meanwhile.
        Pooling::Instance().ReturnBullet(this, 0.7f);
    }
    void SetFlying(bool flying) {
        GetNode()->Get<Collider>()->SetEnabled(flying);
        img->SetActive(flying);
    }

    Node* img = nullptr;
    PROPERTIES(Bullet, img)
};

// Wide volleys and chain lightning. Its last form also pulses an electric shield.
class ShipTempest : public BaseShip {
    void OnCreate() override;
    void SetupShip(const std::string& shipId, int shipEvolve, int shipLevel) override;
    void EnableShip() override;
    void TurretGun() override;
    void ShipStop() override;
    void ShipReady();
    Coroutine CoolDownShield();

    TempestShield* tempestShield = nullptr;
    LightningManager* lightningManager = nullptr;
    std::vector<int> turretChainCounts;   // strikes per chain, by evolve step
    CoroutineHandle shieldCycle;
    PROPERTIES(BaseShip, tempestShield, lightningManager, turretChainCounts)
};

void ShipTempest::OnCreate() {
    BaseShip::OnCreate();
    RegisterListener(*this, EventID::SHIP_READY, &ShipTempest::ShipReady);
}

void ShipTempest::SetupShip(const std::string& shipId, int shipEvolve, int shipLevel) {
    BaseShip::SetupShip(shipId, shipEvolve, shipLevel);
    if (shootable) ShipReady();   // the form changed in mid-battle
}

void ShipTempest::EnableShip() {
    BaseShip::EnableShip();
    ShipReady();
}

void ShipTempest::TurretGun() {
    if (auto* sound = InGameSound::Instance()) sound->TempestLightning();
    animator->Play("Turret");
    lightningManager->SetDamage(turretGun.damage);
    int strikes = turretChainCounts[static_cast<size_t>(currentShipEvolve)];
    // Without an enemy the sound and animation still play, but no lightning is made.
    if (Node* enemy = NearestEnemy()) lightningManager->ChainLightning(GetNode(), enemy, strikes, false);
}

void ShipTempest::ShipReady() {
    // The old cycle must stop first, or two would switch the same shield on and off. It may have
    // stopped in mid-burn, hence the ShieldOff.
    shieldCycle.Stop();
    tempestShield->ShieldOff();
    if (IsLastForm() && IsActiveAndEnabled()) shieldCycle = StartCoroutine(CoolDownShield());
}

Coroutine ShipTempest::CoolDownShield() {
    co_await Seconds(firstChargeDelay);
    if (auto* sound = InGameSound::Instance()) sound->TempestShield();
    for (;;) {
        tempestShield->ShowEffect();
        co_await Seconds(chargeTime);
        tempestShield->ShieldOn(subTurretGun.damage);
        co_await Seconds(burnTime);
        tempestShield->DisableCollider();
        co_await Seconds(lingerTime);
        tempestShield->ShieldOff();
        // Charge and fade are taken off so that currentAttackSpeed is the time from the end of one
        // burn to the start of the next. At 10 s the fade takes 1, this pause 8.5 and the charge
        // 0.5, and a whole cycle lasts 12 s with the burn.
        co_await Seconds(subTurretGun.currentAttackSpeed - chargeTime - lingerTime);
    }
}

void ShipTempest::ShipStop() {
    BaseShip::ShipStop();
    tempestShield->ShieldOff();
}

COMPONENT(ShipTempest)
COMPONENT(TempestShield)
COMPONENT(TempestBullet)   // dormant
