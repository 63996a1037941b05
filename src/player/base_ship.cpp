#include "player/base_ship.h"

void BaseShip::SetupShip(const std::string&, int, int) {}

void BaseShip::MainGun() {}

void BaseShip::SetGunDamage() {}

void BaseShip::EnableShip() {}

void BaseShip::DisableShip() {}

void BaseShip::ShipStart() {}

void BaseShip::ShipDie() {}

void BaseShip::ShipStop() {}

void BaseShip::GunUpgrade(int) {}

void BaseShip::SetCoolDownRate() {}

void BaseShip::SetDamageBuff(float) {}

void BaseShip::SetOverLoadDamage(float) {}

void BaseShip::PlayFlyinAnimation() {}

void BaseShip::PlayFlyOutAnimation() {}

void BaseShip::SetShipAlpha(float) {}

Node* BaseShip::ActiveShip() const { return {}; }

void BaseShip::Created() {}

void BaseShip::PhysicsStep() {}

COMPONENT(BaseShip)
