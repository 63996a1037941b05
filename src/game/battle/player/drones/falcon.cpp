#include "game/battle/effects/burst.h"
#include "game/battle/player/drones/charging_drone.h"
#include "game/battle/player/drones/drone_bullet.h"

constexpr int burstBullets = 3;
constexpr float burstDelay = 0.05f;   // s

// Fires short bursts; the charged shot is one big bullet.
class DroneFalcon : public ChargingDrone {
    Routine OrdinaryShot() override;
    Routine ChargedShot() override;
    AUTHORED(ChargingDrone)
};

Routine DroneFalcon::OrdinaryShot() {
    for (int shot = 0; shot < burstBullets; ++shot) {
        shootEffect->Play();
        Fire(bulletName, bulletSpeed, mainDamage);
        co_await Seconds(burstDelay);
    }
    attackCoolDown = attackSpeed;
}

Routine DroneFalcon::ChargedShot() {
    co_await GatherCharge();
    Fire("FalconBigBullet", bulletSpeed, secondaryDamage);
    attackCoolDown = attackSpeed;
}

COMPONENT(DroneFalcon)
COMPONENT(DroneBullet)
