#pragma once

#include "game/battle/player/drones/base_drone.h"

// The player's two drones. The prefab contains one drone of each type; at most two are active.
class DroneController : public Component {
public:
    void InitDroneController(Node* motherShip, DRONE_NAME left, DRONE_NAME right);
    void ChangeMotherShip(Node* ship);
    void SetupDrone(int evolve, int level);
    void SetupDrone();   // uses the saved evolve steps and levels
    void SetDroneDamage(float multiplier);
    void SetDroneAS(float multiplier);
    void MoveDrone(bool moveable);
    void SpawnDrone();
    void SetShooting(bool shooting);
    void DroneDie();
    void ToInfinityAndBeyond(float y, float speed);
    void SwitchDrone(DRONE_NAME droneName, int side);

    void OnCreate() override;

    std::vector<BaseDrone*> drones;
    std::array<BaseDrone*, 2> currentDrones{};   // left and right

    PROPERTIES(Component)
};
