#pragma once

#include "game/data/names.h"
#include "platform/engine.h"
#include "platform/scene/node.h"

class BaseDrone;
class BaseShip;
class DroneController;
class LightningManager;
class Magnet;

// The player in battle: owns the ship models and handles touch movement, hits, death, revival and power-ups. Its second
// child is the parent of the models and is hidden while the player is dead.
class ShipController : public Component {
public:
    // Call at battle start, before the fly-in. Selects the model whose node name matches the ship's record.
    void SetupShip(int shipId, int shipLevel, int evolveLevel);
    void ResetShip();   // when the battle restarts

    bool ChangeControlStyle(bool styleA);   // saved in the preferences
    // A value below 1 slows the ship; 1 restores normal speed.
    void SetSlow(float value);

    // Every hit on the player goes through here.
    void ShipGetHit();
    Coroutine ShipDie();
    void Revive();
    void ShipRevive();       // gives control to the player
    void ShipVulnerable();   // ends the invulnerability after a revive

    // Waits `time` seconds for the fly-in animation, then starts the level.
    Coroutine FlyInDone(float time);
    // After the last wave: waits for the last enemy, flies out and wins the level.
    Coroutine ToInfinityAndBeyond();
    Coroutine FlyOut();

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
    std::array<BaseDrone*, 2> CurrentDrones() const;   // left and right; null for an empty slot

    // Power-ups. Each call starts or renews one. Ignored once the fly-out has begun.
    void PowerUp();   // a spark flies to the power bar and upgrades the guns on arrival
    void OverLoad();
    void CancelOverload();
    void ShieldUp();
    void ShieldHit();       // the first hit breaks it; it then absorbs hits for a short time
    void ShieldRecover();   // repairs a broken shield
    void TurnOffShield();
    void MagnetUpgrade();
    void CancelMagnet();
    void SetUseMaxMagnetRange(bool useIt);
    void ShootMissle();
    // Damage multiplier for all guns, from purchases. CountDownDamageBuff decays it to 1 over `expireTime` seconds.
    void ShortTermBuffDamage(float buffPercent);
    Coroutine CountDownDamageBuff(float buffPercent, float expireTime);
    void SetDroneAttackSpeed();

    // Training and boosters chosen before the battle.
    void SetPilotTraining();
    void SetBooster();
    void UseBooster();

    void OnCreate() override;
    void Start() override;
    void Update() override;
    void OnContactBegin(const Contact& contact) override;

    std::vector<BaseShip*> listShips;   // the models, each named like its ship's record
    BaseShip* currentShip = nullptr;
    int currentShipIndex = 0;
    int currentShipLevel = 1, currentEvolveLevel = 0;

    bool moveAble = false;       // when false, touch moves the ship horizontally only
    bool controlStyleA = true;   // true: keeps its offset from the finger; false: flies just above it
    float movingSpeed = 35;      // units/s
    bool beingSlowed = false;
    float slowModifier = 1;
    bool invulnerable = true;
    bool isDead = false;
    bool shipOut = false;   // flying out, or gone

    int currentPowerUp = 0, maxPowerUp = 5;   // gun level
    bool overLoading = false;
    bool shielding = false, shieldHit = false;   // shield is active; shield is broken
    bool magnetUpgrading = false;

    Magnet* magnet = nullptr;
    Ref<DroneController> droneController;
    LightningManager* lightningManager = nullptr;

private:
    BaseShip* FindModel(int shipId) const;   // null if there is none
    void ShowShip(int shipId);
    void SetupModels();
    void Move(Vec2 target);
    void Explode();
    Coroutine FlyBack();
    void ShowItemText(const std::string& key);

    Coroutine GunOverLoad();
    Coroutine StrikeChainLightning();
    Coroutine ShieldCoolDownToBreak();
    Coroutine ShieldCoolDown();
    Coroutine MagnetUpgradeCountDown();
    void ApplyGunUpgrade(Node* spark);
    Coroutine ApplyBooster();

    Node* ships = nullptr;   // parent of the models
    Collider* boxCollider = nullptr;
    std::optional<int> steeringFinger;
    Vec2 transVector;   // offset from the ship to the steering finger
    CoroutineHandle deathCoroutine, reviveCoroutine;
    bool flyOutRequested = false;

    // Seconds left of each power-up, and the coroutines that count them down.
    float overLoadCoolDown = 0, shieldCoolDown = 0, magnetUpgradeCoolDown = 0;
    CoroutineHandle overloadTimer, lightningTimer, shieldTimer, brokenShieldTimer, magnetTimer;

    // Set by pilot training.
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

    // Boosters not yet applied.
    bool gunBooster = false, overloadBooster = false, shieldBooster = false;

    Vec2 inScreenPosition, startPosition;   // where a revived ship flies to, and from
    float lightningBaseDamage = 10;
    float strikeLightningCoolDown = 2.5f;   // s
    Node *shipMagnetEffect = nullptr, *shipShield = nullptr, *shipGunUpgradeEffect = nullptr;
    Node *shipOverloadEffect = nullptr, *reviveShield = nullptr;
    METHODS(ShipVulnerable)
    PROPERTIES(Component, movingSpeed, inScreenPosition, startPosition, lightningBaseDamage, strikeLightningCoolDown,
               shipMagnetEffect, shipShield, shipGunUpgradeEffect, shipOverloadEffect, reviveShield)
};
