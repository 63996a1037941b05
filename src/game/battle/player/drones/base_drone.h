#pragma once

#include "game/core/references.h"
#include "game/data/names.h"
#include "platform/scene/node.h"

class Burst;

// A drone's model at one evolve step. Its "charge" node glows before a charged shot.
struct DroneForm {
    Node* drone = nullptr;
    float muzzle = 0.3f;   // units above the center
    RECORD(drone, muzzle)
};

// A drone flies beside the ship and fires automatically. Subclasses implement the shots.
class BaseDrone : public Component {
public:
    virtual void SetupDrone(int evolve, int level);   // evolve steps count from 1
    virtual void DroneDie();

    void SetMotherShip(Node* ship) { motherShip = ship; }
    void SetSide(bool onTheLeft) { offset = {onTheLeft ? -1.2f : 1.2f, -0.2f}; }
    void SetDroneDamage(float multiply);
    void SetDroneAttackSpeed(float multiply) { attackSpeed = baseAttackSpeed * multiply; }   // scales the interval
    void SpawnDrone();   // moves it below the screen
    void SetMoving(bool moveable);
    void Limit();   // on arrival: keeps it on screen and allows firing
    void ToInfinityAndBeyond(float y, float speed);
    void StartShoot() { shootable = true; }
    void StopShoot() { shootable = false; }

    void FixedUpdate() override;
    void LateUpdate() override { MoveDrone(); }

    DRONE_NAME droneName = DRONE_NAME::Falcon;
    int droneLevel = 1, droneEvolve = 1;
    Optional<PrefabName<"Prefabs/Bullets/DroneBullet/">> bulletName;
    EffectName droneExplodeName = "EliteEnemiesExplode";

protected:
    virtual void Shoot() {}
    bool IsLastForm() const { return droneEvolve == static_cast<int>(forms.size()); }
    void MoveDrone();
    Node* ChargeGlow() const;   // the glow shown before a charged shot

    Node* gun = nullptr;   // muzzle; shots fly along its up vector
    EffectName shootEffectName = "ValiantGunShoot";
    Burst* shootEffect = nullptr;
    std::vector<DroneForm> forms;

    float bulletSpeed = 18;                                           // units/s
    float baseAttackSpeed = 0, attackSpeed = 0, attackCoolDown = 0;   // s
    float mainBaseDamage = 0, mainDamage = 0;                         // normal shot
    float secondaryBaseDamage = 0, secondaryDamage = 0;               // charged shot
    bool shootable = false, moveable = false, limiting = false;

    Ref<Node> motherShip;
    Vec2 offset;                // from the ship
    Vec2 moveDirection;         // normalized
    float droneMaxSpeed = 20;   // units/s

    METHODS(Limit)
    PROPERTIES(Component, droneName, gun, shootEffectName, forms, bulletName, droneExplodeName, bulletSpeed)
};
