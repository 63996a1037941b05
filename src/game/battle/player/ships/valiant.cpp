/*
 * The main gun mixes heavy volleys in among normal ones, by a countdown. Up to the last form the
 * turret fires aimed bursts; in the last form it stays quiet and its muzzles serve the rail guns
 * instead. A rail shot does its damage at once through a box test, while a bullet and a trail only
 * show it. Both bursts and rail shots are coroutines that set their gun's cool-down when they end,
 * and railGunShooting keeps rail shots from overlapping.
 */
#include "game/battle/player/ships/valiant.h"

#include "game/battle/effects/rail_trail.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/enemies/dummy_target.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_bullet.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/battle/projectiles/heat_seeking_missile.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/base/random.h"
#include "platform/collision/contacts.h"

constexpr std::array normalVolleys{0, 2, 1, 1};   // between heavy volleys, by evolve step; step 0 has no heavy ones
constexpr int burstBullets = 8;
constexpr float burstDelay = 0.15f;   // s between salvos
constexpr float railWidth = 0.5f;     // units

void ShipValiant::SetupShip(const std::string& shipId, int shipEvolve, int shipLevel) {
    BaseShip::SetupShip(shipId, shipEvolve, shipLevel);
    mainShootCount = normalVolleys[static_cast<size_t>(shipEvolve)];
}

void ShipValiant::MainGun() {
    // At evolve step 1 the count goes 2, 1, 0: two normal volleys, then a heavy one that resets
    // it. At steps 2 and 3 they alternate.
    if (currentShipEvolve == 0 || mainShootCount-- > 0) return BaseShip::MainGun();
    mainShootCount = normalVolleys[static_cast<size_t>(currentShipEvolve)];
    Volley(Level().specialBullets, superBulletName);
}

// The turret

void ShipValiant::TurretGun() {
    if (!IsLastForm()) StartCoroutine(ShootTurretBullet(TurretBullet()));
}

void ShipValiant::OverloadTurretGun() {
    if (!IsLastForm()) StartCoroutine(ShootTurretBullet(superBulletName));
}

// Aims at the nearest enemy, or straight up.
void ShipValiant::AimTurret() {
    Node* turret = turrets[static_cast<size_t>(currentShipEvolve)];
    Node* enemy = NearestEnemy();
    Static::LookAtDirection2DMinus90(*turret, enemy ? enemy->WorldPosition() : turret->WorldPosition() + Vec2{0, 1});
}

// The name is taken by value, since the coroutine outlives the call and a reference could dangle
// after the first wait.
Coroutine ShipValiant::ShootTurretBullet(std::string bulletName) {
    // Whole salvos are fired, so 2 muzzles give 4 salvos, and 3 give 3 salvos with 9 bullets. At
    // least one muzzle is needed for the count to grow.
    for (size_t shot = 0; shot < burstBullets; shot += turretGun.muzzles.size()) {
        // Aiming again before each salvo lets the burst follow a moving enemy.
        AimTurret();
        for (size_t point = 0; point < turretGun.muzzles.size(); ++point) {
            Bullet* bullet = Shoot(turretGun, point, bulletName, turretGun.damage);
            bullet->GetNode()->SetWorldRotation(turretGun.muzzles[point]->WorldRotation());
        }
        // A multiple of 1.5 shortens the gap to 0.1 s.
        co_await Seconds(burstDelay / turretGun.coolDownSpeedMultiple);
    }
    turretGun.attackCoolDown = turretGun.currentAttackSpeed;
}

// The rail guns

void ShipValiant::SubTurretGun() {
    if (IsLastForm() && !railGunShooting) StartCoroutine(RailGun());
}

Coroutine ShipValiant::RailGun() {
    railGunShooting = true;
    AimTurret();
    if (auto* sound = InGameSound::Instance()) sound->ValiantSuperTurretShot();
    float range = 2 * Static::MaxY(), time = range / RailTrail::speed;
    for (size_t point = 0; point < turretGun.muzzles.size(); ++point) {
        Node* muzzle = turretGun.muzzles[point];
        Vec2 from = muzzle->WorldPosition(), to = from + muzzle->Up() * range;
        // It carries no damage because DetectHit deals it.
        Bullet* head = Shoot(turretGun, point, "ValiantRailBullet", 0);
        head->GetNode()->SetWorldRotation(muzzle->WorldRotation());
        TweenWorldPosition(head->GetNode(), to, time);
        Pooling::Instance().ReturnBullet(head, time + 1);
        DetectHit(from, to, railWidth, range);
        // A muzzle without a trail of its own still fires and does damage.
        if (point < railTrails.size()) StartCoroutine(railTrails[point]->Draw(from, to, time));
    }
    // Trails that EndRailShot switches off end this wait too.
    co_await Until([this] { return std::ranges::none_of(railTrails, &RailTrail::IsEnabled); });
    railGunShooting = false;
    subTurretGun.attackCoolDown = subTurretGun.currentAttackSpeed;
}

// Damage is instant; the moving tip and the trail are only visual.
void ShipValiant::DetectHit(Vec2 from, Vec2 to, float width, float length) {
    // The box's length runs along its local y axis, so a shot straight up, at 90 degrees, needs no
    // rotation. Its width is 0.8 * 0.5 = 0.4 units.
    Hits hits =
        Contacts::OverlapBox((from + to) * 0.5f, {0.8f * width, length}, (to - from).Angle() - 90, railGunCollideMask);
    for (const auto& hit : hits) {
        // Enemies off screen are spared, though the rail reaches past them.
        if (auto* enemy = hit.node->Get<BaseEnemy>(); enemy && enemy->inScreen)
            DamageEnemy(*hit.node, subTurretGun.damage, "ValiantRailGun_Hit");
        DestroyShot(*hit.node);
    }
}

void ShipValiant::ShipStop() {
    BaseShip::ShipStop();
    EndRailShot();
}

void ShipValiant::EndRailShot() {
    for (RailTrail* trail : railTrails) trail->SetEnabled(false);
    // If RailGun is stopped during its wait, it never clears the flag, and SubTurretGun would then
    // refuse to fire.
    railGunShooting = false;
}

void ShipValiant::ShootSubTurret() {
    std::vector<Node*> targets = GameController::Instance()->EnemysNearestToObject(GetNode());
    // Pick needs at least one entry.
    if (targets.empty()) targets.push_back(DummyTarget::Instance()->GetNode());
    for (Node* muzzle : subTurretGun.muzzles) {
        Node* node = Pooling::Instance().SpawnObject("ValiantMissile", muzzle->WorldPosition(), true, "Bullets/");
        auto* missile = node->Get<HeatSeekingMissile>();
        // These missiles don't go through Shoot, so their damage is set by hand.
        missile->SetDamage(subTurretGun.damage);
        // Each muzzle picks for itself, so several missiles may chase the same enemy.
        missile->Shoot(Random::gameplay.Pick(targets), muzzle->Up(), 0, false);
    }
}

// The tip of a rail shot, moved by a tween. It ignores collisions.
class ValiantRailBullet : public ShipBullet {
    // The tween in RailGun alone sets the position, and the return is already timed there.
    void FixedUpdate() override {}
    void HitEnemy(BaseEnemy*) override {}
    PROPERTIES(ShipBullet)
};

COMPONENT(ShipValiant)
COMPONENT(ValiantRailBullet)
