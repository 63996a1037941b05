#include "player/ship_controller.h"

void ShipController::SetupShip(const std::string&, int, int) {}

void ShipController::ResetShip() {}

bool ShipController::ChangeControlStyle(bool) { return {}; }

void ShipController::SetSlow(float) {}

void ShipController::ShipGetHit() {}

Routine ShipController::ShipDie() { co_return; }

void ShipController::Revive() {}

void ShipController::ShipRevive() {}

void ShipController::ShipVulnerable() {}

Routine ShipController::FlyInDone(float) { co_return; }

Routine ShipController::ToInfinityAndBeyond() { co_return; }

Routine ShipController::FlyOut() { co_return; }

void ShipController::ShipShoot() {}

void ShipController::ShipStopShooting() {}

void ShipController::DisableAllHitBox() {}

void ShipController::ChangeShip(bool) {}

void ShipController::SwitchShip(int) {}

void ShipController::ChangeShipPower(int) {}

void ShipController::ChangeShipEvolve(int) {}

void ShipController::ChangeShipLevel(int) {}

void ShipController::ChangeDroneMotherShip() {}

void ShipController::InitDrone() {}

void ShipController::DroneShoot() {}

void ShipController::DroneStopShoot() {}

void ShipController::ChangeDrone(int, DRONE_NAME) {}

void ShipController::SetupDrone(int, int) {}

void ShipController::SpawnDrone() {}

void ShipController::MoveDrone() {}

void ShipController::DroneDie() {}

void ShipController::DroneFlyOut(float, float) {}

std::array<BaseDrone*, 2> ShipController::CurrentDrones() const { return {}; }

void ShipController::PowerUp() {}

void ShipController::OverLoad() {}

void ShipController::CancelOverload() {}

void ShipController::ShieldUp() {}

void ShipController::ShieldHit() {}

void ShipController::ShieldRecover() {}

void ShipController::TurnOffShield() {}

void ShipController::MagnetUpgrade() {}

void ShipController::CancelMagnet() {}

void ShipController::SetUseMaxMagnetRange(bool) {}

void ShipController::ShootMissle() {}

void ShipController::ShortTermBuffDamage(float) {}

Routine ShipController::CountDownDamageBuff(float, float) { co_return; }

void ShipController::SetDroneAttackSpeed() {}

void ShipController::SetPilotTraining() {}

void ShipController::SetBooster() {}

void ShipController::UseBooster() {}

COMPONENT(ShipController)
