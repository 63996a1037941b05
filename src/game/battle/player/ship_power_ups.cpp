/*
 * Runs the power-ups: each public call checks whether the ship may receive it, sets the seconds
 * left and starts a coroutine unless one is already running. The coroutines read those fields
 * every frame, so a renewal just raises the number. Overload, shield and magnet each have one
 * method that ends them, used by the timer as well as by death or fly-out, so that timers, effects
 * and displays are reset together. Gun level and overload also affect the drones, whose rate has
 * to be worked out again after either changes.
 */
#include "game/battle/effects/play_effect.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/hud/ui_in_game.h"
#include "game/battle/hud/ui_navi_in_game.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/drones/drone_controller.h"
#include "game/battle/player/lightning_manager.h"
#include "game/battle/player/magnet.h"
#include "game/battle/player/pickups/item_ui.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/heat_seeking_missile.h"
#include "game/core/event_dispatcher.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "game/session/quests/quest_data_collection.h"
#include "game/session/upcalls.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"

constexpr float boostedOverload = 30, boostedShield = 60;   // s, durations with a booster
constexpr float magnetTimeLimit = 10;                       // s
constexpr float widerMagnetRange = 5;                       // units

// Delta time for power-up timers, which pause between waves.
static float PowerUpDelta() { return Time::Delta() * GameController::Instance()->powerupCountDownRate; }

// Guns

void ShipController::PowerUp() {
    if (shipOut) return;
    // With full guns a further upgrade has no level to give, but the third training level turns it
    // into an overload.
    if (currentPowerUp >= maxPowerUp) {
        if (activeOverloadWhenGetGunUpgrade) OverLoad();
        return;
    }
    Vec2 from = GetNode()->WorldPosition(), to = UINaviInGame::Instance()->NextPowerUpPosition();
    Node* spark = Pooling::Instance().SpawnObject("Fx_powerUp_Damage", from, true, "Effects/");
    // A random bend of 8 to 16 degrees to either side, so sparks collected together take different
    // curves.
    int bend = Random::cosmetic.Int(8, 16);
    if (Random::cosmetic.Chance(0.5f)) bend = -bend;
    Vec2 midpoint = from + (to - from).Rotated(static_cast<float>(bend)) * 0.5f;
    // The flight takes 0.125 s per unit, so 8 units take one second. The gun level rises on
    // arrival and not before.
    TweenPath(spark, {midpoint, to}, Distance(from, to) * 0.125f, {},
              {.ease = Ease::InQuad, .onComplete = [this, spark] { ApplyGunUpgrade(spark); }});
}

void ShipController::ApplyGunUpgrade(Node* spark) {
    PlayEffect("Fx_powerUp_Damage_Exp", spark->WorldPosition(), 0.8f);
    Pooling::Instance().ReturnObject(spark);
    // Switching it off and on restarts an effect that is still playing.
    shipGunUpgradeEffect->SetActive(false);
    shipGunUpgradeEffect->SetActive(true);

    currentPowerUp = std::min(currentPowerUp + 1, maxPowerUp);   // several sparks can be in flight at once
    // During an overload the guns already fire at the maximum. CancelOverload applies the new
    // level when it ends.
    if (!overLoading) {
        for (BaseShip* ship : listShips) ship->GunUpgrade(currentPowerUp);
    }
    UINaviInGame::Instance()->InCreaseNumPowerActived();
    // A spark can arrive after the ship has died; it still counts as a level but must not start an
    // overload.
    if (activeOverloadWhenGetGunUpgrade && !isDead) OverLoad();
    else SetDroneAttackSpeed();
}

// Overload: all guns fire at the maximum level for a few seconds.

void ShipController::OverLoad() {
    if (shipOut) return;
    // A renewal never shortens the time: with 20 s left, a 6 s overload leaves 20, and with 2 s
    // left it gives 6. A pending booster sets 30 s instead and is used up by the next line.
    overLoadCoolDown = overloadBooster ? boostedOverload : std::max(overLoadCoolDown, overloadDuration);
    overloadBooster = false;
    shipOverloadEffect->SetActive(true);
    ItemUI::Instance()->OverLoadCoolDown(overLoadCoolDown, overLoading);
    // The running coroutine picks up the new time by itself. A second one would count the same
    // field down twice as fast.
    if (overLoading) {
        UIInGame::Instance()->OverloadOff();
        UIInGame::Instance()->OverloadOn();
        return;
    }
    UIInGame::Instance()->OverloadOn();
    overloadTimer = StartCoroutine(GunOverLoad());
    if (ableToStrikeLightning) lightningTimer = StartCoroutine(StrikeChainLightning());
}

Coroutine ShipController::GunOverLoad() {
    // Set before SetDroneAttackSpeed, which reads it.
    overLoading = true;
    for (BaseShip* ship : listShips) {
        ship->SetOverLoadDamage(overloadDamageMultiply);
        ship->GunUpgrade(maxPowerUp);
    }
    SetDroneAttackSpeed();
    while (overLoadCoolDown > 0) {
        co_await NextFrame{};
        overLoadCoolDown -= PowerUpDelta();
    }
    CancelOverload();
}

void ShipController::CancelOverload() {
    overloadTimer.Stop();
    lightningTimer.Stop();
    overLoadCoolDown = 0;
    overLoading = false;
    for (BaseShip* ship : listShips) {
        ship->SetOverLoadDamage(1);
        // Goes back to currentPowerUp and not to a level saved at the start, so upgrades collected
        // during the overload are kept.
        ship->GunUpgrade(currentPowerUp);
    }
    shipOverloadEffect->SetActive(false);
    UIInGame::Instance()->OverloadOff();
    ItemUI::Instance()->CancelOverloadCoolDown();
    SetDroneAttackSpeed();
}

Coroutine ShipController::StrikeChainLightning() {
    // Has no end of its own; CancelOverload stops it. The first strike comes at once, and without
    // a target the wait is the same.
    while (true) {
        Node* target = GameController::Instance()->EnemyNearestToObject(GetNode());
        if (target) lightningManager->ChainLightning(GetNode(), target, 3, false);
        co_await Seconds(strikeLightningCoolDown);
    }
}

// Shield

void ShipController::ShieldUp() {
    if (shipOut) return;
    // Works like the overload time: with 40 s left of a booster shield, a 15 s pickup keeps the
    // 40.
    shieldCoolDown = shieldBooster ? boostedShield : std::max(shieldCoolDown, shieldDuration);
    shieldBooster = false;
    ItemUI::Instance()->ShieldCoolDown(shieldCoolDown, shielding);
    if (shielding) {
        // Picking up a shield while the old one is broken repairs it, and the time set above
        // applies.
        if (shieldHit) ShieldRecover();
        return;
    }
    shielding = true;
    shieldHit = false;
    Tweens::StopAll(*shipShield);   // the previous shield may still be shrinking
    shipShield->SetActive(true);
    shipShield->Get<Animator>()->Play("Whole");
    shipShield->SetLocalScale(0);
    TweenLocalScale(shipShield, 1, 0.3f, {.ease = Ease::OutBack});
    UIInGame::Instance()->ShieldOn();
    QuestDataCollection::Instance().EnableShield();
    PostEvent(EventID::SHIELD_UP);
    shieldTimer = StartCoroutine(ShieldCoolDownToBreak());
}

Coroutine ShipController::ShieldCoolDownToBreak() {
    // While the shield is broken, the other timer decides when it ends. Without the second
    // condition this loop could switch it off first.
    while (shieldCoolDown > 0 || shieldHit) {
        co_await NextFrame{};
        shieldCoolDown -= PowerUpDelta();
    }
    TurnOffShield();
}

void ShipController::ShieldHit() {
    shieldHit = true;
    brokenShieldTimer = StartCoroutine(ShieldCoolDown());
    // The broken shield does not outlast the time it had: with 10 s left and a limit of 2 it lasts
    // 2 s, with 1.2 s left it lasts 1.2 s.
    ItemUI::Instance()->ShieldCoolDown(std::min(shieldCoolDown, shieldDurationAfterBroken), true);
    if (auto* sound = InGameSound::Instance()) sound->ShieldHitEffect(true);
    UIInGame::Instance()->ShieldBreak(true);
}

// A broken shield's timer keeps running between waves.
Coroutine ShipController::ShieldCoolDown() {
    shipShield->Get<Animator>()->Play("Broken");
    co_await Seconds(std::min(shieldCoolDown, shieldDurationAfterBroken));
    if (auto* sound = InGameSound::Instance()) sound->ShieldDownEffect();
    TurnOffShield();
}

void ShipController::ShieldRecover() {
    shieldHit = false;
    // Otherwise the old timer would still run out and take down the repaired shield.
    brokenShieldTimer.Stop();
    shipShield->Get<Animator>()->Play("Whole");
    if (auto* sound = InGameSound::Instance()) sound->ShieldHitEffect(false);
    UIInGame::Instance()->ShieldBreak(false);
}

void ShipController::TurnOffShield() {
    shieldTimer.Stop();
    brokenShieldTimer.Stop();
    shieldCoolDown = 0;
    shielding = shieldHit = false;
    UIInGame::Instance()->ShieldOff();
    QuestDataCollection::Instance().DisableShield();
    PostEvent(EventID::SHIELD_OFF);
    // The shield may still be growing, and two tweens would fight over its scale.
    Tweens::StopAll(*shipShield);
    TweenLocalScale(shipShield, 0.1f, 0.3f, {.onComplete = [shield = shipShield] { shield->SetActive(false); }});
}

// Magnet

void ShipController::MagnetUpgrade() {
    if (shipOut) return;
    magnetUpgradeCoolDown = magnetTimeLimit;
    // There are three cases. A working magnet gets its display renewed, one whose effect is still
    // opening just takes the new time, and otherwise the countdown starts.
    if (magnetUpgrading) ItemUI::Instance()->MagnetCoolDown(magnetTimeLimit, true);
    else if (!magnetTimer.IsRunning()) magnetTimer = StartCoroutine(MagnetUpgradeCountDown());
}

Coroutine ShipController::MagnetUpgradeCountDown() {
    Tweens::StopAll(*shipMagnetEffect);
    shipMagnetEffect->SetActive(true);
    shipMagnetEffect->SetLocalScale(0);
    co_await TweenLocalScale(shipMagnetEffect, 1, 0.5f);
    ItemUI::Instance()->MagnetCoolDown(magnetUpgradeCoolDown, false);
    // MagnetUpgrade does not check for death, so a dead ship gets this far; it then skips the
    // wider range and goes straight to the cleanup.
    if (!isDead) {
        magnetUpgrading = true;
        magnet->magnetRange = widerMagnetRange;
        while (magnetUpgradeCoolDown > 0) {
            co_await NextFrame{};
            magnetUpgradeCoolDown -= PowerUpDelta();
        }
    }
    CancelMagnet();
}

void ShipController::CancelMagnet() {
    magnetTimer.Stop();
    magnetUpgrading = false;
    // Returns to the trained radius, which may be larger than the untrained one.
    magnet->magnetRange = magnetDefaultRadius;
    if (auto* sound = InGameSound::Instance()) sound->StopMagnetLoop();
    ItemUI::Instance()->CancelMagnetCoolDown();
    Tweens::StopAll(*shipMagnetEffect);
    TweenLocalScale(shipMagnetEffect, 0, 0.5f,
                    {.onComplete = [effect = shipMagnetEffect] { effect->SetActive(false); }});
}

void ShipController::SetUseMaxMagnetRange(bool useIt) { magnet->useMaxRange = useIt; }

// Missiles: launched in a full circle, the first straight up.

void ShipController::ShootMissle() {
    if (isDead) return;
    if (auto* sound = InGameSound::Instance()) sound->RocketLaunch();
    std::vector<BaseEnemy*> targets;
    for (BaseEnemy* enemy : GameController::Instance()->Enemies()) {
        if (enemy->inScreen) targets.push_back(enemy);
    }
    for (int count = 0; count < missileCount; ++count) {
        Node* node =
            Pooling::Instance().SpawnObject("HeatSeekingMissile", GetNode()->WorldPosition(), true, "Bullets/");
        auto* missile = node->Get<HeatSeekingMissile>();
        missile->SetDamage(currentShip->currentShipLevel, missileDamageMultiply);
        // Several missiles may pick the same enemy. With none on screen they are launched without
        // a target.
        Node* target = targets.empty() ? nullptr : Random::gameplay.Pick(targets)->GetNode();
        // Six missiles leave 60 degrees apart, eight leave 45 degrees apart.
        float angle = 360 * static_cast<float>(count) / static_cast<float>(missileCount);
        missile->Shoot(target, Vec2{0, 1}.Rotated(angle), 0, missileDoSplashDamage);
    }
}

// Multipliers

void ShipController::ShortTermBuffDamage(float buffPercent) {
    for (BaseShip* ship : listShips) ship->SetDamageBuff(buffPercent);
}

BIND_UPCALL(setShipDamageFactor, [](float factor) {
    // The call may come when no battle or no ship exists; the factor is then dropped and not kept
    // for later.
    const GameController* battle = GameController::Instance();
    if (battle && battle->playerShip) battle->playerShip->ShortTermBuffDamage(factor);
})

Coroutine ShipController::CountDownDamageBuff(float buffPercent, float expireTime) {
    // From 1.5 over 10 s the rate is 0.05 per second, so after 4 s the multiplier is 1.3. With a
    // time of zero the loop is skipped and the rate is not used.
    float rate = (buffPercent - 1) / expireTime;
    while (expireTime > 0) {
        buffPercent -= rate * Time::Delta();
        ShortTermBuffDamage(buffPercent);
        expireTime -= Time::Delta();
        co_await NextFrame{};
    }
    // Removes what rounding or a long last frame has left above or below 1.
    ShortTermBuffDamage(1);
}

void ShipController::SetDroneAttackSpeed() {
    if (!droneController) return;
    float rate = overLoading && overloadEffectDrone ? 1.3f : 1;
    // Each gun level adds 3 percent, up to 15 at level 5. Level 4 during an overload, with both
    // trainings, gives 1.3 * 1.12 = 1.456, so the time between shots shrinks to about 0.69 of
    // normal.
    if (gunUpgradeEffectDrone) rate *= 1 + std::min(static_cast<float>(currentPowerUp) * 0.03f, 0.15f);
    droneController->SetDroneAS(1 / rate);   // scales the time between shots
}
