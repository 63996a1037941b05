#include "player/drones/base_drone.h"

void BaseDrone::SetupDrone(int, int) {}

void BaseDrone::DroneDie() {}

void BaseDrone::SetSide(bool) {}

void BaseDrone::SetDroneDamage(float) {}

void BaseDrone::SetDroneAttackSpeed(float) {}

void BaseDrone::SpawnDrone() {}

void BaseDrone::SetMoving(bool) {}

void BaseDrone::Limit() {}

void BaseDrone::ToInfinityAndBeyond(float, float) {}

void BaseDrone::PhysicsStep() {}

void BaseDrone::LateFrame() {}

void BaseDrone::MoveDrone() {}

COMPONENT(BaseDrone)
