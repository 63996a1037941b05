#pragma once

#include "game/battle/player/drones/base_drone.h"

class Bullet;

// From evolve step 2, every fourth shot is charged.
class ChargingDrone : public BaseDrone {
public:
    void OnDisable() override;

protected:
    void Shoot() override { StartCoroutine(NextShot()); }
    Coroutine NextShot();
    virtual Coroutine NormalShot() = 0;
    virtual Coroutine ChargedShot() = 0;

    // Plays the glow before a charged shot.
    Coroutine ChargeUp(float seconds = 0.5f);
    Bullet* Fire(const std::string& bulletName, float speed, float damage);

private:
    int normalShotCount = 3;   // remaining before the next charged shot
    PROPERTIES(BaseDrone)
};

// At the last evolve step it also turns towards the nearest enemy if that is almost straight ahead.
class AimingDrone : public ChargingDrone {
private:
    void Shoot() override;
    Coroutine Evolve4ShootCo(Ref<Node> enemy);

    PROPERTIES(ChargingDrone)
};
