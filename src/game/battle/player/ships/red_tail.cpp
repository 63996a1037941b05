#include "game/battle/player/ship_hull.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"

constexpr float chargeTime = 1, beamTime = 1.25f;   // s; the "Turret" clip matches them

// Slow, heavy volleys, and a turret that charges and then fires laser beams straight ahead.
class ShipRedTail : public BaseShip {
    // Runs on the hull: a charge still fires after ShipStop, but ends when the ship is hidden.
    void TurretGun() override { hull->StartCoroutine(ShootLaser()); }
    void ShipStop() override;
    Coroutine ShootLaser();
    PROPERTIES(BaseShip)
};

static void SetLaserSound(bool play) {
    if (auto* sound = InGameSound::Instance()) sound->RedtailRedLaser(play);
}

Coroutine ShipRedTail::ShootLaser() {
    animator->Play("Turret");
    co_await Seconds(chargeTime);
    if (auto* sound = InGameSound::Instance()) sound->RedtailShootLaser();
    for (Node* muzzle : turretGun.muzzles) {
        muzzle->Get<LaserBeam>()->ShootLaser(
            turretGun.damage, beamTime, false, 0, [] { SetLaserSound(true); }, [] { SetLaserSound(false); });
    }
}

void ShipRedTail::ShipStop() {
    BaseShip::ShipStop();
    for (Node* muzzle : turretGun.muzzles) muzzle->Get<LaserBeam>()->CancelLaser();
}

COMPONENT(ShipRedTail)
