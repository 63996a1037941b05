/*
 * Implements the two shots that the aiming base class alternates between, each ending with a
 * restart of the attack interval.
 */
#include "game/battle/effects/burst.h"
#include "game/battle/player/drones/charging_drone.h"
#include "game/battle/player/drones/drone_bullet.h"

constexpr int burstBullets = 3;
constexpr float burstDelay = 0.05f;   // s

// Fires short bursts; the charged shot is one big bullet.
class DroneFalcon : public AimingDrone {
    Coroutine NormalShot() override;
    Coroutine ChargedShot() override;
    PROPERTIES(AimingDrone)
};

Coroutine DroneFalcon::NormalShot() {
    for (int shot = 0; shot < burstBullets; ++shot) {
        shootEffect->Play();
        Fire(bulletName, bulletSpeed, mainDamage);
        co_await Seconds(burstDelay);
    }
    // FixedUpdate already set this when the burst began. Setting it again makes the full interval
    // follow the burst, which takes about 0.15 s.
    attackCoolDown = attackSpeed;
}

Coroutine DroneFalcon::ChargedShot() {
    co_await ChargeUp();
    Fire("FalconBigBullet", bulletSpeed, secondaryDamage);
    attackCoolDown = attackSpeed;
}

COMPONENT(DroneFalcon)
COMPONENT(DroneBullet)
