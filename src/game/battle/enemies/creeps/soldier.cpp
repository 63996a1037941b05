#include "game/battle/enemies/creeps/creep.h"

// The most common formation enemy: soldiers, crabs, dragonlings and so on. Can fire aimed shots.
class Soldier : public Creep {
public:
    void Action(ActionType action) override;
    AUTHORED(Creep)
};

void Soldier::Action(ActionType action) {
    Creep::Action(action);
    if (action == ActionType::AimShoot) Start(ShootAimed());
    if (action == ActionType::Shoot || action == ActionType::ShootFree) Start(ShootStraight());
}

COMPONENT(Soldier)
