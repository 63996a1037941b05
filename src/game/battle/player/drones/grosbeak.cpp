#include "game/battle/effects/burst.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/drones/charging_drone.h"
#include "game/battle/player/ships/fizard_missile.h"

constexpr int volleyMissiles = 3;
constexpr float volleyInterval = 0.15f;                  // s
constexpr float turnRate = 90, lastFormTurnRate = 180;   // degrees/s

// Fires homing missiles; the charged shot is a volley of three.
class DroneGrosbeak : public ChargingDrone {
    Coroutine NormalShot() override;
    Coroutine ChargedShot() override;
    void LaunchMissile(float damage);
    PROPERTIES(ChargingDrone)
};

Coroutine DroneGrosbeak::NormalShot() {
    LaunchMissile(mainDamage);
    co_return;
}

Coroutine DroneGrosbeak::ChargedShot() {
    co_await ChargeUp();
    for (int count = 0; count < volleyMissiles; ++count) {
        LaunchMissile(secondaryDamage);
        co_await Seconds(volleyInterval);
    }
    attackCoolDown = attackSpeed;
}

void DroneGrosbeak::LaunchMissile(float damage) {
    shootEffect->Play();
    auto* missile = Fire(bulletName, bulletSpeed, damage)->GetNode()->Get<FizardMissile>();
    missile->SetRotateSpeed(IsLastForm() ? lastFormTurnRate : turnRate);
    missile->SetPiercing(0);
    missile->Shoot(GameController::Instance()->EnemyNearestToObject(GetNode()), gun->Up(), 0, false);
}

COMPONENT(DroneGrosbeak)
