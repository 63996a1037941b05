#include "game/battle/enemies/creeps/creep.h"

// The simplest creep: always fires straight down, even when told to aim.
class Worker : public Creep {
public:
    void Action(ActionType action) override;
    PROPERTIES(Creep)
};

void Worker::Action(ActionType action) {
    Creep::Action(action);
    bool isShot = action == ActionType::Shoot || action == ActionType::ShootFree || action == ActionType::AimShoot;
    if (isShot) StartCoroutine(ShootStraight());
}

COMPONENT(Worker)
