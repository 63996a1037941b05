#pragma once

#include "game/battle/enemies/creeps/creep.h"

// Fires nothing: it lunges at the ship, see Stalk.
class Stalker : public Creep {
public:
    // While the lunge gains speed its legs reach out and its eyes glow.
    void TriggerAnim(bool trigger);
    void Die(bool killed) override;

    void Enabled() override;
    AUTHORED(Creep)
};
