#pragma once

#include "game/battle/effects/rail_trail.h"
#include "game/battle/player/ships/base_ship.h"
#include "platform/collision/layers.h"

// The starter ship: straight volleys that get heavier as it evolves, and a turret that fires bursts at the nearest
// enemy. At the last evolve step two rail guns, whose beams cross the screen, replace the turret.
class ShipValiant : public BaseShip {
public:
    void SetupShip(const std::string& shipId, int shipEvolve, int shipLevel) override;

    void MainGun() override;
    void TurretGun() override;
    void OverloadTurretGun() override;
    void SubTurretGun() override;
    void ShipStop() override;
    void OnDisable() override { EndRailShot(); }

    // Launches homing missiles from the sub-turret muzzles. No gun uses this.
    void ShootSubTurret();

private:
    void AimTurret();
    Coroutine ShootTurretBullet(std::string bulletName);
    Coroutine RailGun();
    void DetectHit(Vec2 from, Vec2 to, float width, float length);
    void EndRailShot();

    int mainShootCount = 0;       // volleys left before the next heavy one
    std::vector<Node*> turrets;   // by evolve step
    std::vector<RailTrail*> railTrails;
    LayerMask railGunCollideMask{"Enemy", "EnemyBullet", "EnemyCollisionBullet"};
    bool railGunShooting = false;
    PROPERTIES(BaseShip, turrets, railTrails, railGunCollideMask)
};
