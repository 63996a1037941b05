/*
 * Runs a ship's three guns from setup to shot. SetupShip loads the stats of one evolve step into
 * the guns, switches on the matching model and takes its muzzles; until it has run, the animator
 * and muzzles aren't there to use. FixedUpdate then counts down each gun and calls its virtual
 * shooting method, normal or overload. Main guns go through Volley and a coroutine to Shoot, which
 * takes a bullet from the pool. Damage and fire rate are recomputed from stored base values when a
 * multiplier changes.
 */
#include "game/battle/player/ships/base_ship.h"

#include "game/battle/effects/burst.h"
#include "game/battle/effects/play_effect.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_bullet.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/player/ship_hull.h"
#include "game/battle/pooling.h"
#include "game/core/in_game_sound.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "platform/animation/animator.h"

// Damage or fire rate gained per gun level.
constexpr float gainPerLevel = 0.35f;
// Each evolve step draws the bullets as if their damage were multiplied by this much more.
constexpr float strengthPerForm = 0.1f;

// The ship must sit below a ShipController node, because UpdateGun and PlayFlyinAnimation use the
// pointer unchecked.
void BaseShip::OnCreate() { shipController = GetNode()->GetInParents<ShipController>(); }

// An unknown id is logged and leaves the ship as it was. shipEvolve indexes both shipBaseDamages
// and shipLevels without a check, so it must be valid for both.
void BaseShip::SetupShip(const std::string& shipId, int shipEvolve, int shipLevel) {
    const ShipData* ship = GameData::Instance()->ships.Find(shipId);
    if (!ship) return LogError("Unknown ship " + shipId);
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
    // Level 0 gives a gain of 1. This also fills damage and currentAttackSpeed, so it has to
    // follow the three set calls.
    GunUpgrade(0);

    // Compares addresses, so exactly the entry of the current step is switched on.
    for (const ShipLevel& level : shipLevels) level.ship->SetActive(&level == &Level());
    animator = ActiveShip()->Get<Animator>();
    hull = ActiveShip()->Get<ShipHull>();
    // Muzzles come before PrepareFlashes, which walks them to build the flash list.
    mainGun.muzzles = Level().mainGuns;
    turretGun.muzzles = Level().turret;
    subTurretGun.muzzles = Level().subTurrets;
    PrepareFlashes(mainGun, mainGun.flashName);
    PrepareFlashes(turretGun, Level().turretFlashName.empty() ? turretGun.flashName : Level().turretFlashName);
    PrepareFlashes(subTurretGun, subTurretGun.flashName);
}

Node* BaseShip::NearestEnemy() const { return GameController::Instance()->EnemyNearestToObject(GetNode()); }

const std::string& BaseShip::TurretBullet() const {
    return Level().turretBullet.empty() ? turretGun.bulletName : Level().turretBullet;
}

// The level is absolute, not added to the previous one. Level 2 gives 1 + 2 * 0.35 = 1.7: a gun
// with upDamage goes from 10 to 17 damage, another from 0.34 s to 0.2 s between shots.
void BaseShip::GunUpgrade(int upgradeLevel) {
    float gain = 1 + static_cast<float>(upgradeLevel) * gainPerLevel;
    for (ShipGun* gun : Guns()) (gun->upDamage ? gun->damageMultiply : gun->coolDownSpeedMultiple) = gain;
    SetGunDamage();
    SetCoolDownRate();
}

// Starts from baseDamage each time, so repeated calls don't compound the multipliers.
void BaseShip::SetGunDamage() {
    for (ShipGun* gun : Guns()) gun->damage = gun->baseDamage * gun->damageMultiply * damageBuff * damageOverLoad;
}

// Divides because attackSpeed is an interval. A countdown already running keeps its length; the
// new value applies after the next shot.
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

// While the ship may not shoot, the cooldowns stand still and later resume where they stopped.
void BaseShip::FixedUpdate() {
    if (!shootable) return;
    UpdateGun(mainGun, &BaseShip::MainGun, &BaseShip::OverloadMainGun);
    UpdateGun(turretGun, &BaseShip::TurretGun, &BaseShip::OverloadTurretGun);
    UpdateGun(subTurretGun, &BaseShip::SubTurretGun, &BaseShip::OverloadSubTurretGun);
}

// The member pointers dispatch virtually, so a subclass's override is what fires.
void BaseShip::UpdateGun(ShipGun& gun, void (BaseShip::*shoot)(), void (BaseShip::*overloadShoot)()) {
    gun.attackCoolDown -= Time::step;
    if (gun.attackCoolDown >= 0) return;
    (this->*(shipController->overLoading ? overloadShoot : shoot))();
    // Restarts the full interval without carrying over the overshoot, so shots fall on whole
    // steps. With 0.25 s steps, a 0.5 s interval fires on the third step, when the countdown
    // reaches -0.25.
    gun.attackCoolDown = gun.currentAttackSpeed;
}

// Gives each muzzle a flash effect, spawning one from the pool if it has none.
void BaseShip::PrepareFlashes(ShipGun& gun, const std::string& effectName) {
    // Cleared before the early return, so a gun without an effect name doesn't keep the flashes of
    // an earlier model.
    gun.flashes.clear();
    if (effectName.empty()) return;
    for (Node* point : gun.muzzles) {
        // Reusing the first child keeps repeated setups from stacking effects. That child must
        // carry a Burst.
        Node* effect = point->Child(size_t{0});
        if (!effect) effect = AttachEffect(effectName, point);
        gun.flashes.push_back(effect->Get<Burst>());
    }
}

Bullet* BaseShip::Shoot(const ShipGun& gun, size_t point, const std::string& bulletName, float damage) const {
    // The flash list may be empty, but `point` must be a valid muzzle index.
    if (point < gun.flashes.size()) gun.flashes[point]->Play();
    Node* muzzle = gun.muzzles[point];
    Bullet* bullet = Pooling::Instance().SpawnBullet(bulletName, "");
    bullet->GetNode()->SetWorldPosition(muzzle->WorldPosition());
    bullet->GetNode()->SetLocalRotation(muzzle->LocalRotation());
    bullet->Setup(muzzle->Up(), gun.bulletSpeed, damage);
    // Affects only the look. A multiplier of 1.7 at evolve step 2 shows as 1.7 + 0.1 * 2 = 1.9.
    if (auto* shipBullet = dynamic_cast<ShipBullet*>(bullet))
        shipBullet->ShowStrength(gun.damageMultiply + strengthPerForm * static_cast<float>(currentShipEvolve));
    return bullet;
}

void BaseShip::Volley(const std::vector<BulletName>& bulletNames, const std::string& fallback) {
    StartCoroutine(FireMainGuns(bulletNames, fallback));
    if (hull) hull->Recoil();
    if (auto* sound = InGameSound::Instance()) sound->MainGunShot();
}

// Takes its arguments by value because it can outlive the caller's strings and lists while it
// waits between shots.
Coroutine BaseShip::FireMainGuns(std::vector<BulletName> bulletNames, std::string fallback) {
    for (size_t point = 0; point < mainGun.muzzles.size(); ++point) {
        // The first gun fires at once. With no interval there is no wait at all, and the whole
        // volley leaves together.
        if (point > 0 && volleyInterval > 0) co_await Seconds(volleyInterval / mainGun.coolDownSpeedMultiple);
        float share = point < Level().damageShares.size() ? Level().damageShares[point] : 1;
        Shoot(mainGun, point, point < bulletNames.size() ? bulletNames[point] : fallback, mainGun.damage * share);
    }
}

// Ends a volley halfway through as well, since FireMainGuns runs on this component. ShipStart is
// needed to fire again.
void BaseShip::ShipStop() {
    shootable = false;
    StopCoroutines();
    for (ShipGun* gun : Guns()) {
        for (Burst* flash : gun->flashes) flash->Stop();
    }
}

void BaseShip::EnableShip() { GetNode()->SetActive(true); }

void BaseShip::DisableShip() { GetNode()->SetActive(false); }

void BaseShip::PlayFlyinAnimation() {
    GetNode()->SetActive(true);
    animator->Trigger("In");
    // Runs on the controller, so StopCoroutines in ShipStop doesn't cancel it. The current step
    // needs a flyInAnimation.
    shipController->StartCoroutine(shipController->FlyInDone(Level().flyInAnimation->length));
}

void BaseShip::PlayFlyOutAnimation() { animator->Trigger("Out"); }

// Resets the colour too, so a tint on the active model is lost.
void BaseShip::SetShipAlpha(float value) {
    for (Sprite* sprite : ActiveShip()->GetAllInChildren<Sprite>()) {
        sprite->color = {};
        sprite->alpha = value;
    }
}

COMPONENT(BaseShip)
