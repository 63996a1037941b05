#include "game/battle/player/ships/base_ship.h"

#include "game/battle/effects/burst.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/player/ship_hull.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/bullet.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "platform/animation/animator.h"

// Damage or fire rate gained per gun level.
constexpr float gainPerLevel = 0.35f;

void BaseShip::Created() { shipController = GetNode()->GetAbove<ShipController>(); }

void BaseShip::SetupShip(const std::string& shipId, int shipEvolve, int shipLevel) {
    const ShipData* ship = GameData::Instance()->ships.Find(shipId);
    if (!ship) return LogFault("Unknown ship " + shipId);
    currentShipEvolve = shipEvolve;
    currentShipLevel = shipLevel;
    shipPower = Formula::GetShipPower(shipLevel, shipEvolve, ship->rarityMod);

    float upgrade = Formula::GetShipUpgradeModifier(shipLevel);
    const ShipBaseDamage& base = ship->shipBaseDamages[static_cast<size_t>(shipEvolve)];
    auto set = [&](ShipGun& gun, float damage, float attackSpeed, bool upDamage) {
        gun.baseDamage = upgrade * damage;
        gun.attackSpeed = attackSpeed;
        gun.upDamage = upDamage;
    };
    set(mainGun, base.cannonBaseDamage, base.cannonAttackSpeed, ship->mainGunUpDamage);
    set(turretGun, base.turretBaseDamage, base.turretAttackSpeed, ship->turretGunUpDamage);
    set(subTurretGun, base.subTurretBaseDamage, base.subTurretAttackSpeed, ship->subTurretGunUpDamage);
    GunUpgrade(0);

    for (const ShipLevel& level : shipLevels) level.ship->SetActive(&level == &Level());
    animator = ActiveShip()->Get<Animator>();
    hull = ActiveShip()->Get<ShipHull>();
    mainGun.points = Level().mainGuns;
    turretGun.points = Level().turret;
    subTurretGun.points = Level().subTurrets;
}

void BaseShip::GunUpgrade(int upgradeLevel) {
    float gain = 1 + static_cast<float>(upgradeLevel) * gainPerLevel;
    for (ShipGun* gun : Guns()) (gun->upDamage ? gun->damageMultiply : gun->coolDownSpeedMultiple) = gain;
    SetGunDamage();
    SetCoolDownRate();
}

void BaseShip::SetGunDamage() {
    for (ShipGun* gun : Guns()) gun->damage = gun->baseDamage * gun->damageMultiply * damageBuff * damageOverLoad;
}

void BaseShip::SetCoolDownRate() {
    for (ShipGun* gun : Guns()) gun->currentAttackSpeed = gun->attackSpeed / gun->coolDownSpeedMultiple;
}

void BaseShip::SetDamageBuff(float buff) {
    damageBuff = buff;
    SetGunDamage();
}

void BaseShip::SetOverLoadDamage(float overload) {
    damageOverLoad = overload;
    SetGunDamage();
}

void BaseShip::PhysicsStep() {
    if (!shootable) return;
    CountDown(mainGun, &BaseShip::MainGun, &BaseShip::OverloadMainGun);
    CountDown(turretGun, &BaseShip::TurretGun, &BaseShip::OverloadTurretGun);
    CountDown(subTurretGun, &BaseShip::SubTurretGun, &BaseShip::OverloadSubTurretGun);
}

void BaseShip::CountDown(ShipGun& gun, void (BaseShip::*shoot)(), void (BaseShip::*overloadShoot)()) {
    gun.attackCoolDown -= Time::step;
    if (gun.attackCoolDown >= 0) return;
    (this->*(shipController->overLoading ? overloadShoot : shoot))();
    gun.attackCoolDown = gun.currentAttackSpeed;
}

void BaseShip::PrepareFlashes(ShipGun& gun, const std::string& effectName) {
    gun.flashes.clear();
    for (Node* point : gun.points) {
        Node* effect = point->Child(size_t{0});
        if (!effect) {
            effect = Pooling::Instance().SpawnObject(effectName, "Effects/");
            effect->SetParent(point, Node::Keep::Local);
            effect->SetPlace({});
        }
        gun.flashes.push_back(effect->Get<Burst>());
    }
}

Bullet* BaseShip::Shoot(const ShipGun& gun, size_t point, const std::string& bulletName, float damage) {
    if (point < gun.flashes.size()) gun.flashes[point]->Play();
    Node* muzzle = gun.points[point];
    Bullet* bullet = Pooling::Instance().SpawnBullet(bulletName, "");
    bullet->GetNode()->SetPosition(muzzle->Position());
    bullet->GetNode()->SetTurn(muzzle->Turn());
    bullet->Setup(muzzle->Up(), gun.bulletSpeed, damage);
    return bullet;
}

void BaseShip::Volley(const std::vector<std::string>& bulletNames, const std::string& fallback) {
    for (size_t point = 0; point < mainGun.points.size(); ++point)
        Shoot(mainGun, point, point < bulletNames.size() ? bulletNames[point] : fallback, mainGun.damage);
    if (hull) hull->Recoil();
}

void BaseShip::ShipStop() {
    shootable = false;
    for (ShipGun* gun : {&mainGun, &turretGun}) {
        for (Burst* flash : gun->flashes) flash->Stop();
    }
}

void BaseShip::EnableShip() { GetNode()->SetActive(true); }

void BaseShip::DisableShip() { GetNode()->SetActive(false); }

void BaseShip::PlayFlyinAnimation() {
    GetNode()->SetActive(true);
    animator->Trigger("In");
    Start(shipController->FlyInDone(Level().flyInAnimation->length));
}

void BaseShip::PlayFlyOutAnimation() { animator->Trigger("Out"); }

void BaseShip::SetShipAlpha(float value) {
    for (Sprite* sprite : ActiveShip()->AllBelow<Sprite>()) {
        sprite->color = {};
        sprite->alpha = value;
    }
}

COMPONENT(BaseShip)
