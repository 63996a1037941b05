#pragma once

#include "data/names.h"
#include "platform/scene/node.h"

// A drone: keeps to its side of the ship and fires by itself. What it fires is each kind's own.
class BaseDrone : public Component {
public:
    virtual void SetupDrone(int evolve, int level);   // evolve steps count from 1
    virtual void DroneDie();

    void SetMotherShip(Node* ship) { motherShip = ship; }
    void SetSide(bool onTheLeft);
    void SetDroneDamage(float multiply);
    void SetDroneAttackSpeed(float multiply);   // of the time from shot to shot
    void SpawnDrone();                          // waits below the screen
    void SetMoving(bool moveable);
    void Limit();   // it has arrived: stays within the screen and may fire
    void ToInfinityAndBeyond(float y, float speed);
    void StartShoot() { shootable = true; }
    void StopShoot() { shootable = false; }

    void PhysicsStep() override;
    void LateFrame() override;

    DRONE_NAME droneName = DRONE_NAME::Falcon;
    int droneLevel = 1, droneEvolve = 1;
    std::string bulletName = "Bullet";
    std::string droneExplodeName = "EliteEnemiesExplode";

protected:
    virtual void Shoot() {}   // of its evolve step
    void MoveDrone();

    Ref<Node> motherShip;
    Node* gun = nullptr;      // shots begin there and fly along its up direction
    float bulletSpeed = 18;   // units/s
    float baseAttackSpeed = 0, attackSpeed = 0, attackCoolDown = 0;   // s
    float mainBaseDamage = 0, mainDamage = 0;                         // of an ordinary shot
    float secondaryBaseDamage = 0, secondaryDamage = 0;               // of a charged one
    bool shootable = false, moveable = false, limiting = false;
    float droneMaxSpeed = 20;   // units/s
    Vec2 moveDirection;
    Vec2 offset;   // of its place from the ship

    CALLED(Limit)
    AUTHORED(Component, droneName, gun, bulletName, droneExplodeName, bulletSpeed)
};
