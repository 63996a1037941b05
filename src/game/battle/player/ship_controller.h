#pragma once

#include "game/data/names.h"
#include "platform/scene/node.h"

class BaseDrone;
class BaseShip;
class DroneController;
class LightningManager;
class Magnet;

// The player in battle: holds the ship models, turns the finger into flight, is hit, dies and comes back, and carries
// the power-ups. Its second child is the group of models, which is hidden while it is dead.
class ShipController : public Component {
public:
    // At the start of a battle, before the current model's fly-in; the model named like the ship's record is shown.
    void SetupShip(const std::string& shipId, int shipLevel, int evolveLevel);
    void ResetShip();   // for a battle that begins again

    bool ChangeControlStyle(bool styleA);   // kept as a setting
    // Below 1 it flies more slowly; 1 ends that.
    void SetSlow(float value);

    // The one entry of every hit.
    void ShipGetHit();
    Routine ShipDie();
    void Revive();
    void ShipRevive();       // it is in play: the finger has it
    void ShipVulnerable();   // what a revive has spared it is over

    // From the start of the model's fly-in, which takes so many seconds, to the start of the level.
    Routine FlyInDone(float time);
    // After the last wave: waits for the last enemy, flies out and wins the level.
    Routine ToInfinityAndBeyond();
    Routine FlyOut();

    void ShipShoot();
    void ShipStopShooting();
    void DisableAllHitBox();

    void ChangeShip(bool isNext);
    void SwitchShip(int shipId);
    void ChangeShipPower(int power);
    void ChangeShipEvolve(int evolve);
    void ChangeShipLevel(int level);
    void ChangeDroneMotherShip();

    void InitDrone();
    void DroneShoot();
    void DroneStopShoot();
    void ChangeDrone(int side, DRONE_NAME droneName);   // 0 is left, 1 right
    void SetupDrone(int evolve, int level);
    void SpawnDrone();
    void MoveDrone();
    void DroneDie();
    void DroneFlyOut(float y, float speed);
    std::array<BaseDrone*, 2> CurrentDrones() const;   // left and right; none where no drone flies

    // Power-ups. Each call begins one or renews it; none has an effect once the fly-out has begun.
    void PowerUp();   // a spark flies to the power bar and raises the guns when it arrives
    void OverLoad();
    void CancelOverload();
    void ShieldUp();
    void ShieldHit();       // the first hit breaks it; what is left takes the others for a short time
    void ShieldRecover();   // a broken one is whole again
    void TurnOffShield();
    void MagnetUpgrade();
    void CancelMagnet();
    void SetUseMaxMagnetRange(bool useIt);
    void ShootMissle();
    // A factor of all guns' damage, from purchases; the second one falls to 1 within so many seconds.
    void ShortTermBuffDamage(float buffPercent);
    Routine CountDownDamageBuff(float buffPercent, float expireTime);
    void SetDroneAttackSpeed();

    // What the player has prepared outside the battle.
    void SetPilotTraining();
    void SetBooster();
    void UseBooster();

    void Created() override;
    void Started() override;
    void Frame() override;
    void ContactBegan(const Contact& contact) override;

    std::vector<BaseShip*> listShips;   // by ship id
    BaseShip* currentShip = nullptr;
    int currentShipIndex = 0;
    int currentShipLevel = 1, currentEvolveLevel = 0;

    bool moveAble = false;       // in both directions; while it isn't, the finger moves the ship sideways only
    bool controlStyleA = true;   // it keeps its distance from the finger; in the other style it flies just above it
    float movingSpeed = 35;      // units/s
    bool beingSlowed = false;
    float slowModifier = 1;
    bool invulnerable = true;   // hits don't count
    bool isDead = false;
    bool shipOut = false;   // flying out, or gone

    int currentPowerUp = 0, maxPowerUp = 5;   // of the guns
    bool overLoading = false;
    bool shielding = false, shieldHit = false;   // up; broken
    bool magnetUpgrading = false;

    Magnet* magnet = nullptr;
    Ref<DroneController> droneController;
    LightningManager* lightningManager = nullptr;

private:
    void ShowShip(int index);
    void SetupModels();
    void Move(Vec2 target);
    void Explode();
    Routine FlyBack();
    void ShowItemText(const std::string& key);

    Routine GunOverLoad();
    Routine StrikeChainLightning();
    Routine ShieldCoolDownToBreak();
    Routine ShieldCoolDown();
    Routine MagnetUpgradeCountDown();
    void RaiseGuns(Node* spark);
    void ShootHeatSeekingMissle();
    Routine ApplyBooster();

    Node* ships = nullptr;   // the models
    Collider* boxCollider = nullptr;
    Vec2 transVector;   // from the ship to the finger that steers it
    Running dying, revival;
    bool leaving = false;   // the fly-out has been asked for

    // s that are left of each power-up, and what counts them down.
    float overLoadCoolDown = 0, shieldCoolDown = 0, magnetUpgradeCoolDown = 0;
    Running overLoadTime, lightningTime, shieldTime, brokenShieldTime, magnetTime;

    // By training.
    bool activeOverloadWhenGetGunUpgrade = false;
    float powerUpDamagePercento = 0;
    float overloadDuration = 6, overloadDamageMultiply = 1;   // s
    bool ableToStrikeLightning = false;
    float shieldDuration = 15, shieldDurationAfterBroken = 2;   // s
    bool gainShieldOnRevive = false;
    float missileDamageMultiply = 1;
    int missileCount = 6;
    bool missileDoSplashDamage = false;
    float magnetDefaultRadius = 1.2f;   // units
    float droneDamageMultiplier = 1;
    bool gunUpgradeEffectDrone = false, overloadEffectDrone = false;

    // Boosters that are still to come.
    bool gunBooster = false, overloadBooster = false, shieldBooster = false;

    Vec2 inScreenPosition, startPosition;   // where it plays, and where it comes from after a death
    float lightningBaseDamage = 10;
    float strikeLightningCoolDown = 2.5f;   // s
    Node *shipMagnetEffect = nullptr, *shipShield = nullptr, *shipGunUpgradeEffect = nullptr;
    Node *shipOverloadEffect = nullptr, *reviveShield = nullptr;
    CALLED(ShipVulnerable)
    AUTHORED(Component, movingSpeed, inScreenPosition, startPosition, lightningBaseDamage, strikeLightningCoolDown,
             shipMagnetEffect, shipShield, shipGunUpgradeEffect, shipOverloadEffect, reviveShield)
};
