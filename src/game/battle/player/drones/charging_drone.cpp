/*
 * Chooses between normal and charged shots and, for aiming drones, turns the drone before firing.
 * Shoot starts a coroutine that runs NextShot, which picks the subclass's NormalShot or
 * ChargedShot; those can use ChargeUp and Fire. An aimed shot wraps the same NextShot, so it
 * shares the shot count.
 */
#include "game/battle/player/drones/charging_drone.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/bullet.h"
#include "game/data/static.h"

constexpr int normalShots = 3;      // between charged shots
constexpr float aimingAngle = 10;   // degrees to each side

// The drone may be switched off in the middle of a charge or an aimed shot.
void ChargingDrone::OnDisable() {
    if (Node* glow = ChargeGlow()) glow->SetActive(false);   // null while the scene is destroyed
    GetNode()->SetLocalRotation(0);
}

void AimingDrone::Shoot() {
    Node* enemy = IsLastForm() ? GameController::Instance()->EnemyNearestToObject(GetNode()) : nullptr;
    if (enemy) {
        // Wrapping matters where angles jump: 175 and -175 degrees are 10 apart, not 350.
        float angle =
            WrapAngle((enemy->WorldPosition() - GetNode()->WorldPosition()).Angle() - GetNode()->Up().Angle());
        if (std::abs(angle) < aimingAngle) {
            StartCoroutine(Evolve4ShootCo(enemy));
            return;
        }
    }
    StartCoroutine(NextShot());
}

Coroutine ChargingDrone::NextShot() {
    if (droneEvolve == 1) return NormalShot();
    // Counts 3, 2, 1 for normal shots; at 0 the charged shot follows and the count is refilled.
    if (normalShotCount-- > 0) return NormalShot();
    normalShotCount = normalShots;
    return ChargedShot();
}

Coroutine AimingDrone::Evolve4ShootCo(Ref<Node> enemy) {
    Static::LookAtDirection2DMinus90(*GetNode(), enemy->WorldPosition());
    // Waits for the whole shot, so that a burst keeps its direction until the last bullet.
    co_await NextShot();
    GetNode()->SetLocalRotation(0);
}

Coroutine ChargingDrone::ChargeUp(float seconds) {
    Node* charge = ChargeGlow();
    charge->SetActive(true);
    // The previous charge left the glow at full size.
    charge->SetLocalScale(0.3f);
    co_await TweenLocalScale(charge, 1, seconds, {.ease = Ease::InQuad});
    charge->SetActive(false);
}

Bullet* ChargingDrone::Fire(const std::string& bulletName, float speed, float damage) {
    Bullet* bullet = Pooling::Instance().SpawnBullet(bulletName, "DroneBullet/");
    bullet->GetNode()->SetWorldPosition(gun->WorldPosition());
    bullet->GetNode()->SetWorldRotation(gun->WorldRotation());
    bullet->Setup(gun->Up(), speed, damage);
    return bullet;
}
