#pragma once

#include "game/battle/projectiles/heat_seeking_missile.h"

// The homing missile of the Fizard and the Grosbeak. It can survive hits and turn to the next enemy.
class FizardMissile : public HeatSeekingMissile {
public:
    void SetPiercing(int count) { pierceCount = count; }
    void HitEnemy(BaseEnemy* enemy) override;

private:
    int pierceCount = 0;   // hits that it still survives
    PROPERTIES(HeatSeekingMissile)
};
