#include "game/battle/enemies/creeps/creep.h"

// The most common formation enemy: soldiers, crabs, dragonlings and so on. Can fire aimed shots.
class Soldier : public Creep {
public:
    void Action(ActionType action) override;
    PROPERTIES(Creep)
};

void Soldier::Action(ActionType action) {
    Creep::Action(action);
    if (action == ActionType::AimShoot) StartCoroutine(ShootAimed());
    if (action == ActionType::Shoot || action == ActionType::ShootFree) StartCoroutine(ShootStraight());
}

COMPONENT(Soldier)
