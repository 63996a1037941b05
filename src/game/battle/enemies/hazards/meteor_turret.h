#pragma once

#include "game/battle/enemies/base_enemy.h"

// A rock with guns: it either spins and fires bursts, or aims at the ship and fires.
class MeteorTurret : public BaseEnemy {
public:
    void Die(bool killed) override;

    void Update() override;
    void OnBecameVisible() override;
    void OnBecameInvisible() override;

protected:
    Coroutine RotateShoot();
    Coroutine LockOnShoot();
    void ShowCharge(bool value);

    float rotateSpeed = 360;   // degrees/s
    float coolDown = 2;        // s
    Node* turret = nullptr;
    std::vector<Node*> guns;   // the first child of each glows before a shot
    bool randomRotateGun = false;

private:
    Coroutine Shoot();

    PROPERTIES(BaseEnemy, rotateSpeed, coolDown, turret, guns, randomRotateGun)
};
