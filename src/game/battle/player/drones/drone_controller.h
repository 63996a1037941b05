#pragma once

#include "game/battle/player/drones/base_drone.h"

// The player's two drones. Its template holds one of each kind, of which two at most are shown.
class DroneController : public Component {
public:
    void InitDroneController(Node* motherShip, DRONE_NAME left, DRONE_NAME right);
    void ChangeMotherShip(Node* ship);
    void SetupDrone(int evolve, int level);
    void SetupDrone();   // each as the player has it
    void SetDroneDamage(float multiplier);
    void SetDroneAS(float multiplier);
    void MoveDrone(bool moveable);
    void SpawnDrone();
    void SetShooting(bool shooting);
    void DroneDie();
    void ToInfinityAndBeyond(float y, float speed);
    void SwitchDrone(DRONE_NAME droneName, int side);

    void Created() override;

    std::vector<BaseDrone*> drones;
    std::array<BaseDrone*, 2> currentDrones{};   // left and right

    AUTHORED(Component)
};
