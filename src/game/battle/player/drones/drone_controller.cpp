/*
 * Passes the ship's commands on to the drones and tracks which of them fly in the left and right
 * slots. Setup, damage and shooting state go to inactive drones as well, so SwitchDrone can bring
 * one in without preparing it again. InitDroneController fills the slots and places the drones
 * below the screen; SpawnDrone repeats the placement and activates the chosen ones.
 */
#include "game/battle/player/drones/drone_controller.h"

#include "game/data/game_data.h"

void DroneController::OnCreate() { drones = GetNode()->GetAllInChildren<BaseDrone>(); }

// If both slots name the same drone, it flies on the left.
void DroneController::InitDroneController(Node* motherShip, DRONE_NAME left, DRONE_NAME right) {
    currentDrones = {};
    for (BaseDrone* drone : drones) {
        drone->SetMotherShip(motherShip);
        bool isLeft = drone->droneName == left;
        if (isLeft || drone->droneName == right) {
            // A drone named for both sides takes slot 0 and leaves slot 1 null, which is why loops
            // over the slots check for null.
            currentDrones[isLeft ? 0 : 1] = drone;
            drone->SetSide(isLeft);
        } else {
            drone->GetNode()->SetActive(false);
        }
        // Comes after SetSide, because the start position depends on the side.
        drone->SpawnDrone();
    }
}

void DroneController::ChangeMotherShip(Node* ship) {
    for (BaseDrone* drone : drones) drone->SetMotherShip(ship);
}

void DroneController::SetupDrone(int evolve, int level) {
    for (BaseDrone* drone : drones) drone->SetupDrone(evolve, level);
}

void DroneController::SetupDrone() {
    for (BaseDrone* drone : drones) {
        const DroneI* owned = Save().GetDroneI(drone->droneName);
        // A drone that the player doesn't own gets step 1 and level 1.
        drone->SetupDrone(owned ? owned->evolve : 1, owned ? owned->level : 1);
    }
}

void DroneController::SetDroneDamage(float multiplier) {
    for (BaseDrone* drone : drones) drone->SetDroneDamage(multiplier);
}

void DroneController::SetDroneAS(float multiplier) {
    for (BaseDrone* drone : drones) drone->SetDroneAttackSpeed(multiplier);
}

void DroneController::MoveDrone(bool moveable) {
    for (BaseDrone* drone : drones) drone->SetMoving(moveable);
}

void DroneController::SpawnDrone() {
    for (BaseDrone* drone : drones) drone->SpawnDrone();
    // Reactivates drones that DroneDie switched off. They still need MoveDrone and SetShooting,
    // since dying cleared both states.
    for (BaseDrone* drone : currentDrones) {
        if (drone) drone->GetNode()->SetActive(true);
    }
}

void DroneController::SetShooting(bool shooting) {
    for (BaseDrone* drone : drones) {
        if (shooting) drone->StartShoot();
        else drone->StopShoot();
    }
}

void DroneController::DroneDie() {
    for (BaseDrone* drone : drones) drone->DroneDie();
}

void DroneController::ToInfinityAndBeyond(float y, float speed) {
    for (BaseDrone* drone : currentDrones) {
        if (drone) drone->ToInfinityAndBeyond(y, speed);
    }
}

void DroneController::SwitchDrone(DRONE_NAME droneName, int side) {
    // A reference, so the assignment in the loop changes the slot itself. The side must be 0 or 1.
    // If no drone has the name, the slot keeps its drone.
    BaseDrone*& current = currentDrones[static_cast<size_t>(side)];
    if (current && current->droneName == droneName) return;
    for (BaseDrone* drone : drones) {
        if (drone->droneName != droneName) continue;
        if (current) {
            // The new drone takes over the old one's place instead of flying in from below.
            drone->GetNode()->SetWorldPosition(current->GetNode()->WorldPosition());
            current->GetNode()->SetActive(false);
        }
        drone->GetNode()->SetActive(true);
        drone->SetSide(side == 0);
        current = drone;
    }
}

COMPONENT(DroneController)
