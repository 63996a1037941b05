#pragma once

#include "game/battle/player/drones/base_drone.h"

class Bullet;

// From evolve step 2, every fourth shot is charged. At the last step the drone also aims at the nearest enemy if it is
// almost straight ahead.
class ChargingDrone : public BaseDrone {
protected:
    virtual Coroutine NormalShot() = 0;
    virtual Coroutine ChargedShot() = 0;

    // Plays the glow before a charged shot.
    Coroutine ChargeUp();
    Bullet* Fire(const std::string& bulletName, float speed, float damage);

private:
    void Shoot() override;
    Coroutine NextShot();
    Coroutine Evolve4ShootCo(Ref<Node> enemy);

    int normalShotCount = 3;   // remaining before the next charged shot
    PROPERTIES(BaseDrone)
};
