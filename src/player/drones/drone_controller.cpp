#include "player/drones/drone_controller.h"

void DroneController::InitDroneController(Node*, DRONE_NAME, DRONE_NAME) {}

void DroneController::ChangeMotherShip(Node*) {}

void DroneController::SetupDrone(int, int) {}

void DroneController::SetupDrone() {}

void DroneController::SetDroneDamage(float) {}

void DroneController::SetDroneAS(float) {}

void DroneController::MoveDrone(bool) {}

void DroneController::SpawnDrone() {}

void DroneController::SetShooting(bool) {}

void DroneController::DroneDie() {}

void DroneController::ToInfinityAndBeyond(float, float) {}

void DroneController::SwitchDrone(DRONE_NAME, int) {}

void DroneController::Created() {}

COMPONENT(DroneController)
