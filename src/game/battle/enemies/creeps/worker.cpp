#include "game/battle/enemies/creeps/creep.h"

// The plainest of all: whatever shot it is told to fire goes straight down.
class Worker : public Creep {
public:
    void Action(ActionType action) override;
    AUTHORED(Creep)
};

void Worker::Action(ActionType action) {
    Creep::Action(action);
    bool isShot = action == ActionType::Shoot || action == ActionType::ShootFree || action == ActionType::AimShoot;
    if (isShot) Start(ShootStraight());
}

COMPONENT(Worker)
