#pragma once

#include "game/core/references.h"
#include "platform/animation/clip.h"
#include "platform/engine.h"
#include "platform/scene/node.h"

class Bullet;
class Burst;
class ShipController;
class ShipHull;

// Stats and state of one ship gun. Each ship class implements how the gun fires.
struct ShipGun {
    std::vector<Node*> muzzles;    // muzzles; shots fly along their up vector
    std::vector<Burst*> flashes;   // one per muzzle, or empty

    // Damage per shot, before and after the gun level, purchase and overload multipliers.
    float baseDamage = 0, damage = 0;
    // Seconds between shots, before and after the gun level multiplier, and seconds until the next shot.
    float attackSpeed = 0, currentAttackSpeed = 0, attackCoolDown = 0;

    bool upDamage = false;   // gun levels raise the damage if true, the fire rate if false
    float damageMultiply = 1, coolDownSpeedMultiple = 1;

    float bulletSpeed = 18;   // units/s
    Optional<BulletName> bulletName;
    Optional<EffectName> flashName;   // muzzle flash

    RECORD(bulletSpeed, bulletName, flashName)
};

// A ship at one evolve step: its model, muzzles and main gun bullets.
struct ShipLevel {
    Node* ship = nullptr;
    std::vector<Node*> mainGuns, turret, subTurrets;
    const Clip* flyInAnimation = nullptr;
    // Optional bullet name per main gun: for normal volleys, the periodic heavy volleys of some ships, and overload.
    std::vector<BulletName> normalBullets, specialBullets, overloadBullets;
    std::vector<float> damageShares;        // per main gun; 1 where missing
    Optional<BulletName> turretBullet;      // replaces the turret's bullet
    Optional<EffectName> turretFlashName;   // replaces the turret's flash

    RECORD(ship, mainGuns, turret, subTurrets, flyInAnimation, normalBullets, specialBullets, overloadBullets,
           damageShares, turretBullet, turretFlashName)
};

// A ship model with three automatic guns. The base class fires main gun volleys; subclasses add the turrets and special
// shots.
class BaseShip : public Component {
public:
    // Evolve steps count from 0.
    virtual void SetupShip(const std::string& shipId, int shipEvolve, int shipLevel);

    virtual void MainGun() { Volley(Level().normalBullets, mainGun.bulletName); }
    virtual void OverloadMainGun() { Volley(Level().overloadBullets, superBulletName); }
    virtual void TurretGun() {}
    virtual void OverloadTurretGun() { TurretGun(); }
    virtual void SubTurretGun() {}
    virtual void OverloadSubTurretGun() { SubTurretGun(); }
    virtual void SetGunDamage();

    virtual void EnableShip();
    virtual void DisableShip();
    virtual void ShipStart() { shootable = true; }
    virtual void ShipDie() { ShipStop(); }
    // Stops firing, including bursts that are under way.
    virtual void ShipStop();

    void GunUpgrade(int upgradeLevel);
    void SetCoolDownRate();
    void SetDamageBuff(float buff);
    void SetOverLoadDamage(float overload);

    void PlayFlyinAnimation();
    void PlayFlyOutAnimation();
    void SetShipAlpha(float value);
    Node* ActiveShip() const { return Level().ship; }   // the node the drones follow

    void OnCreate() override;
    void FixedUpdate() override;

    ShipController* shipController = nullptr;
    Animator* animator = nullptr;   // of the current evolve step
    ShipHull* hull = nullptr;
    std::vector<ShipLevel> shipLevels;
    int currentShipEvolve = 1, currentShipLevel = 1;
    float shipPower = 0;
    bool shootable = false;

    ShipGun mainGun, turretGun, subTurretGun;
    BulletName superBulletName;                 // main gun bullet during overload
    float damageBuff = 1, damageOverLoad = 1;   // multipliers from purchases and overload

protected:
    const ShipLevel& Level() const { return shipLevels[static_cast<size_t>(currentShipEvolve)]; }
    bool IsLastForm() const { return &Level() == &shipLevels.back(); }
    Node* NearestEnemy() const;   // on screen; null if there is none
    const std::string& TurretBullet() const;
    static void PrepareFlashes(ShipGun& gun, const std::string& effectName);
    // Fires one bullet from a muzzle and plays its flash.
    Bullet* Shoot(const ShipGun& gun, size_t point, const std::string& bulletName, float damage) const;
    // Fires all main guns, at once or in turn (see volleyInterval). Those without an entry in `bulletNames` fire `fallback`.
    void Volley(const std::vector<BulletName>& bulletNames, const std::string& fallback);

private:
    Coroutine FireMainGuns(std::vector<BulletName> bulletNames, std::string fallback);
    std::array<ShipGun*, 3> Guns() { return {&mainGun, &turretGun, &subTurretGun}; }
    void UpdateGun(ShipGun& gun, void (BaseShip::*shoot)(), void (BaseShip::*overloadShoot)());

    float volleyInterval = 0;   // s between the main guns of one volley, before the gun level multiplier
    PROPERTIES(Component, shipLevels, volleyInterval, mainGun, turretGun, subTurretGun, superBulletName)
};
