#pragma once

#include "platform/animation/clip.h"
#include "platform/scene/node.h"

class Bullet;
class Burst;
class ShipController;
class ShipHull;

// One of a ship's guns: what it fires, how hard and how often. Ships differ in these numbers; what a gun does with them
// is each ship's own.
struct ShipGun {
    std::vector<Node*> points;     // shots begin there and fly along their up direction
    std::vector<Burst*> flashes;   // at the points, if the gun has any

    // Of each shot: the ship's own damage, and what gun level, purchases and overload make of it.
    float baseDamage = 0, damage = 0;
    // s from shot to shot: the ship's own, and what the gun level makes of it. Then the time to the next shot.
    float attackSpeed = 0, currentAttackSpeed = 0, attackCoolDown = 0;

    bool upDamage = false;   // the gun level makes shots heavier, else more frequent
    float damageMultiply = 1, coolDownSpeedMultiple = 1;

    float bulletSpeed = 18;   // units/s
    std::string bulletName;

    RECORD(bulletSpeed, bulletName)
};

// What a model is after so many evolve steps: its looks, where its guns are, and what each of the main guns fires.
struct ShipLevel {
    Node* ship = nullptr;
    std::vector<Node*> mainGuns, turret, subTurrets;
    const Clip* flyInAnimation = nullptr;
    // One for each main gun, where they differ: usual shots, and the heavier ones that some ships fire now and then.
    std::vector<std::string> normalBullets, specialBullets;

    RECORD(ship, mainGuns, turret, subTurrets, flyInAnimation, normalBullets, specialBullets)
};

// A ship model with its three guns, which fire by themselves. The base fires volleys from the main guns; what the
// others do, and what is special about the main guns, is up to each kind of ship.
class BaseShip : public Component {
public:
    // Evolve steps count from 0.
    virtual void SetupShip(const std::string& shipId, int shipEvolve, int shipLevel);

    virtual void MainGun() { Volley(Level().normalBullets, mainGun.bulletName); }
    virtual void OverloadMainGun() { Volley({}, superBulletName); }
    virtual void TurretGun() {}
    virtual void OverloadTurretGun() {}
    virtual void SubTurretGun() {}
    virtual void OverloadSubTurretGun() {}
    virtual void SetGunDamage();

    virtual void EnableShip();
    virtual void DisableShip();
    virtual void ShipStart() { shootable = true; }
    virtual void ShipDie() { ShipStop(); }
    virtual void ShipStop();

    void GunUpgrade(int upgradeLevel);
    void SetCoolDownRate();
    void SetDamageBuff(float buff);
    void SetOverLoadDamage(float overload);

    void PlayFlyinAnimation();
    void PlayFlyOutAnimation();
    void SetShipAlpha(float value);
    Node* ActiveShip() const { return Level().ship; }   // what the drones follow

    void Created() override;
    void PhysicsStep() override;

    ShipController* shipController = nullptr;
    Animator* animator = nullptr;   // of the current evolve step
    ShipHull* hull = nullptr;
    std::vector<ShipLevel> shipLevels;
    int currentShipEvolve = 1, currentShipLevel = 1;
    float shipPower = 0;
    bool shootable = false;

    ShipGun mainGun, turretGun, subTurretGun;
    std::string superBulletName;                // of the main guns in an overload
    float damageBuff = 1, damageOverLoad = 1;   // factors of all damage, from purchases and the overload

protected:
    const ShipLevel& Level() const { return shipLevels[static_cast<size_t>(currentShipEvolve)]; }
    // Gives each point its muzzle flash, from the pool unless it has one.
    static void PrepareFlashes(ShipGun& gun, const std::string& effectName);
    // A shot from one of a gun's points, with its flash.
    static Bullet* Shoot(const ShipGun& gun, size_t point, const std::string& bulletName, float damage);
    // All main guns at once: each fires its own bullet, or the other one if the list names none for it.
    void Volley(const std::vector<std::string>& bulletNames, const std::string& otherwise);

private:
    std::array<ShipGun*, 3> Guns() { return {&mainGun, &turretGun, &subTurretGun}; }
    void CountDown(ShipGun& gun, void (BaseShip::*shoot)(), void (BaseShip::*overloadShoot)());

    AUTHORED(Component, shipLevels, mainGun, turretGun, subTurretGun, superBulletName)
};
