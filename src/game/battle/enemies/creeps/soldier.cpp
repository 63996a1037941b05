#include "game/battle/enemies/creeps/creep.h"

// What most formations are made of: soldiers, crabs, dragonlings and their like. They aim when told to.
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
