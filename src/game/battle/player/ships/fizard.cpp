/*
 * Both kinds of main volley, normal and overload, are followed by a shot from each side gun
 * muzzle, with the side guns' damage and muzzles fixed at set-up. The turret sends one homing
 * missile from each of its muzzles, all at the same target.
 */
#include "game/battle/enemies/dummy_target.h"
#include "game/battle/player/ships/base_ship.h"
#include "game/battle/player/ships/fizard_missile.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"

constexpr float sideGunShare = 0.5f;   // of the main gun's damage at set-up; later multipliers don't apply
constexpr int lastFormPierces = 2;

// Volleys backed by lighter side guns, and homing missiles that pierce in its last form.
class ShipFizard : public BaseShip {
    void SetupShip(const std::string& shipId, int shipEvolve, int shipLevel) override;
    void MainGun() override;
    void OverloadMainGun() override;
    void TurretGun() override;
    void ShootSideGuns();

    ShipGun sideGun;
    std::vector<std::vector<Node*>> subGuns;   // side gun muzzles, by evolve step
    PROPERTIES(BaseShip, sideGun, subGuns)
};

void ShipFizard::SetupShip(const std::string& shipId, int shipEvolve, int shipLevel) {
    BaseShip::SetupShip(shipId, shipEvolve, shipLevel);
    // The base set-up has to run first, as this reads the main gun's damage: 40 there gives 20
    // here.
    sideGun.damage = sideGunShare * mainGun.damage;
    // The index isn't checked, so subGuns needs an entry for each evolve step in use.
    sideGun.muzzles = subGuns[static_cast<size_t>(shipEvolve)];
    PrepareFlashes(sideGun, sideGun.flashName);
}

void ShipFizard::MainGun() {
    BaseShip::MainGun();
    ShootSideGuns();
}

void ShipFizard::OverloadMainGun() {
    BaseShip::OverloadMainGun();
    ShootSideGuns();
}

void ShipFizard::ShootSideGuns() {
    for (size_t point = 0; point < sideGun.muzzles.size(); ++point)
        Shoot(sideGun, point, sideGun.bulletName, sideGun.damage);
}

void ShipFizard::TurretGun() {
    if (auto* sound = InGameSound::Instance()) sound->FizardMissile();
    animator->Play("Turret");
    Node* target = NearestEnemy();
    // With no enemy about, the missiles still get a node to steer for.
    if (!target) target = DummyTarget::Instance()->GetNode();
    for (size_t point = 0; point < turretGun.muzzles.size(); ++point) {
        auto* missile =
            Shoot(turretGun, point, turretGun.bulletName, turretGun.damage)->GetNode()->Get<FizardMissile>();
        // It is set on each launch, even to 0, because hits count it down and the missile doesn't
        // reset it itself.
        missile->SetPiercing(IsLastForm() ? lastFormPierces : 0);
        missile->Shoot(target, turretGun.muzzles[point]->Up(), 0, false);
    }
}

COMPONENT(ShipFizard)
