#pragma once

#include "game/battle/player/drones/base_drone.h"

class Bullet;

// From its second evolve step on every fourth shot is a charged one. In the last step it also turns to the nearest
// enemy, if that is almost straight ahead.
class ChargingDrone : public BaseDrone {
protected:
    virtual Routine OrdinaryShot() = 0;
    virtual Routine ChargedShot() = 0;

    // The glow that comes before a charged shot.
    Routine GatherCharge();
    Bullet* Fire(const std::string& bulletName, float speed, float damage);

private:
    void Shoot() override;
    Routine NextShot();
    Routine Evolve4ShootCo(Ref<Node> enemy);

    int normalShotCount = 3;   // left before the next charged one
    AUTHORED(BaseDrone)
};
