#pragma once

#include "platform/scene/node.h"

class Animator;
class ShipController;

// One of a ship's guns: what it fires, how hard and how often. Ships differ in these numbers; what a gun does with them
// is each ship's own.
struct ShipGun {
    std::vector<Node*> points;   // shots begin there and fly along their up direction

    // For each shot: the ship's own damage, and what the gun level, purchases and the overload make of it.
    float baseDamage = 0, damage = 0;
    // s from shot to shot: the ship's own, and what the gun level makes of it; then the time to the next shot.
    float attackSpeed = 0, currentAttackSpeed = 0, attackCoolDown = 0;

    bool upDamage = false;   // the gun level makes shots heavier, else more frequent
    float damageMultiply = 1, coolDownSpeedMultiple = 1;

    float bulletSpeed = 18;   // units/s
    std::string bulletName = "Bullet";
};

// What a model looks like, and where its guns are, after so many evolve steps.
struct ShipLevel {
    Node* ship = nullptr;
    std::vector<Node*> mainGuns, turret, subTurrets;
    std::string flyInAnimation = "In";   // the clip whose length the fly-in takes

    RECORD(ship, mainGuns, turret, subTurrets, flyInAnimation)
};

// A ship model with its three guns, which fire by themselves. The base fires straight shots from the main guns; each
// kind of ship has its own patterns.
class BaseShip : public Component {
public:
    virtual void SetupShip(const std::string& shipId, int shipEvolve, int shipLevel);

    virtual void MainGun();
    virtual void OverloadMainGun() {}
    virtual void TurretGun() {}
    virtual void OverloadTurretGun() {}
    virtual void SubTurretGun() {}
    virtual void OverloadSubTurretGun() {}
    virtual void SetGunDamage();

    virtual void EnableShip();
    virtual void DisableShip();
    virtual void ShipStart();
    virtual void ShipDie();
    virtual void ShipStop();

    void GunUpgrade(int upgradeLevel);
    void SetCoolDownRate();
    void SetDamageBuff(float buff);
    void SetOverLoadDamage(float overload);

    void PlayFlyinAnimation();
    void PlayFlyOutAnimation();
    void SetShipAlpha(float value);
    Node* ActiveShip() const;   // what the drones follow

    void Created() override;
    void PhysicsStep() override;

    ShipController* shipController = nullptr;
    Animator* animator = nullptr;   // of the current evolve step
    std::vector<ShipLevel> shipLevels;
    int currentShipEvolve = 1, currentShipLevel = 1;
    float shipPower = 0;
    bool shootable = false;

    ShipGun mainGun, turretGun, subTurretGun;
    std::string superBulletName = "Bullet";   // of the heaviest shots of the main guns
    float damageBuff = 1, damageOverLoad = 1;

    AUTHORED(Component, shipLevels)
};
