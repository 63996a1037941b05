#pragma once

#include "game/data/names.h"
#include "platform/scene/node.h"

class Burst;

// What a drone looks like after so many evolve steps. Its part "charge" glows before a charged shot.
struct DroneForm {
    Node* drone = nullptr;
    float muzzle = 0.3f;   // units above its middle
    RECORD(drone, muzzle)
};

// A drone: keeps to its side of the ship and fires by itself. What it fires is each kind's own.
class BaseDrone : public Component {
public:
    virtual void SetupDrone(int evolve, int level);   // evolve steps count from 1
    virtual void DroneDie();

    void SetMotherShip(Node* ship) { motherShip = ship; }
    void SetSide(bool onTheLeft) { offset = {onTheLeft ? -1.2f : 1.2f, -0.2f}; }
    void SetDroneDamage(float multiply);
    void SetDroneAttackSpeed(float multiply) { attackSpeed = baseAttackSpeed * multiply; }   // s from shot to shot
    void SpawnDrone();   // it waits below the screen
    void SetMoving(bool moveable);
    void Limit();   // it has arrived: stays within the screen and may fire
    void ToInfinityAndBeyond(float y, float speed);
    void StartShoot() { shootable = true; }
    void StopShoot() { shootable = false; }

    void PhysicsStep() override;
    void LateFrame() override { MoveDrone(); }

    DRONE_NAME droneName = DRONE_NAME::Falcon;
    int droneLevel = 1, droneEvolve = 1;
    std::string bulletName;
    std::string droneExplodeName = "EliteEnemiesExplode";

protected:
    virtual void Shoot() {}   // as its evolve step does it
    void MoveDrone();
    Node* Charge() const;   // what glows before a charged shot

    Node* gun = nullptr;   // shots begin there and fly along its up direction
    std::string shootEffectName = "ValiantGunShoot";
    Burst* shootEffect = nullptr;
    std::vector<DroneForm> forms;

    float bulletSpeed = 18;                                           // units/s
    float baseAttackSpeed = 0, attackSpeed = 0, attackCoolDown = 0;   // s
    float mainBaseDamage = 0, mainDamage = 0;                         // of an ordinary shot
    float secondaryBaseDamage = 0, secondaryDamage = 0;               // of a charged one
    bool shootable = false, moveable = false, limiting = false;

    Ref<Node> motherShip;
    Vec2 offset;                // of its place from the ship
    Vec2 moveDirection;         // about length 1
    float droneMaxSpeed = 20;   // units/s

    CALLED(Limit)
    AUTHORED(Component, droneName, gun, shootEffectName, forms, bulletName, droneExplodeName, bulletSpeed)
};
