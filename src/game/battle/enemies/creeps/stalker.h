#pragma once

#include "game/battle/enemies/creeps/creep.h"

// Doesn't shoot; lunges at the ship instead (see Stalk).
class Stalker : public Creep {
public:
    // While the lunge accelerates, its legs reach out and its eyes glow.
    void TriggerAnim(bool trigger);
    void Die(bool killed) override;

    void OnEnable() override;
    PROPERTIES(Creep)
};
