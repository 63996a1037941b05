#pragma once

#include "game/battle/projectiles/bullet.h"

// A straight shot that also deals half its damage to the enemies around the one it hits.
class AoeBullet : public Bullet {
public:
    void SetAOE(float radius) { aoe = radius; }
    void HitEnemy(BaseEnemy* enemy) override;

private:
    float aoe = 1;   // radius, units
    PROPERTIES(Bullet, aoe)
};
