#pragma once

#include "game/battle/player/drones/base_drone.h"

class Bullet;

// From evolve step 2, every fourth shot is charged. At the last step the drone also aims at the nearest enemy if it is
// almost straight ahead.
class ChargingDrone : public BaseDrone {
protected:
    virtual Routine OrdinaryShot() = 0;
    virtual Routine ChargedShot() = 0;

    // Plays the glow before a charged shot.
    Routine GatherCharge();
    Bullet* Fire(const std::string& bulletName, float speed, float damage);

private:
    void Shoot() override;
    Routine NextShot();
    Routine Evolve4ShootCo(Ref<Node> enemy);

    int normalShotCount = 3;   // remaining before the next charged shot
    AUTHORED(BaseDrone)
};
