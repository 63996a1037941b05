/*
 * Flies missiles that chase a target through a Seeking component, or go their own way when there
 * is none. Shoot picks the mode and starts the `timeLife` clock, and FixedUpdate runs it down.
 * Explode stops the seeker before the node goes back to the pool. The subclasses change what
 * happens without a target, when time runs out, off screen, or to the turn rate during flight.
 */
#include "game/battle/projectiles/heat_seeking_missile.h"

#include "game/battle/effects/play_effect.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/battle/projectiles/seeking.h"
#include "game/battle/projectiles/trajectory.h"
#include "game/data/formula.h"
#include "game/data/static.h"
#include "platform/base/random.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/camera.h"

namespace {

constexpr float steeringTime = 3;           // s
constexpr float longestChase = 6;           // s, of a power-up's missile
constexpr float idleTurnShare = 1 / 1.9f;   // of the turn rate, without a target
constexpr float edgeMargin = 0.1f;          // units

Vec2 RandomEdgePoint() {
    Random& random = Random::gameplay;
    const bool isTopOrBottom = random.Chance(0.5f);
    const float along = random.Float(-1, 1);
    const float side = random.Chance(0.5f) ? 1 : -1;
    // Picks a side, then a spot along it: top or bottom with `along` 0.5 and `side` -1 is on the
    // bottom edge, halfway from the centre to the right corner.
    return (isTopOrBottom ? Vec2{along, side} : Vec2{side, along}) * Vec2{Static::MaxX(), Static::MaxY()};
}

}   // namespace

void HeatSeekingMissile::OnCreate() {
    Bullet::OnCreate();
    // Used later without a null check, so the prefab must carry a Seeking component.
    seeking = GetNode()->Get<Seeking>();
}

void HeatSeekingMissile::SetDamage(int shipLevel, float damageMultiply) {
    // Starts from `baseDamage` rather than the current damage, so repeated calls on a reused
    // missile do not compound. A base of 20, a modifier of 1.5 and a multiplier of 2 give 60.
    damage = baseDamage * Formula::GetShipUpgradeModifier(shipLevel) * damageMultiply;
}

void HeatSeekingMissile::Shoot(Node* target, Vec2 initDirection, float acceleration, bool splashDamage) {
    timeLife = steeringTime;
    doSplashDamage = splashDamage;
    nonTarget = target == nullptr;
    if (target) {
        seeking->TargetSeeking(
            target,
            {.turnRate = rotateSpeed, .speed = speed, .direction = initDirection, .acceleration = acceleration});
    } else {
        GetNode()->SetWorldRotation(initDirection.Angle());
        // Already a displacement per step, as Bullet::FixedUpdate adds it unchanged.
        direction = initDirection * speed * Time::step;
    }
}

void HeatSeekingMissile::ShootAtShip(Vec2 initDirection) {
    Shoot(GameController::Instance()->ShipTransform(), initDirection, 0, false);
}

void HeatSeekingMissile::FixedUpdate() {
    // With a target, the seeker moves the missile, and moving it here too would add a second
    // motion.
    if (nonTarget) Bullet::FixedUpdate();
    if (timeLife <= 0) return;
    timeLife -= Time::step;
    // Reached once per shot, because later steps return above. The missile is not removed here.
    if (timeLife <= 0) seeking->stopSeeking = true;
}

void HeatSeekingMissile::HitEnemy(BaseEnemy* enemy) {
    // Without an enemy, as when it hits the ship or another shot, there is no splash.
    if (!enemy || !doSplashDamage) return Explode(bullletExplodeName);
    // Neighbours take the full damage, not a share as with AoeBullet. The enemy that was hit is
    // left out.
    DamageEnemies(
        {.center = GetNode()->WorldPosition(), .radius = splashRange, .damage = damage, .except = enemy->GetNode()});
    Explode("SpitfireMissleExplode");
}

void HeatSeekingMissile::Explode(const std::string& effectName) {
    PlayEffect(effectName, GetNode()->WorldPosition(), 1.5f);
    // The seeker must let go first, or it could keep steering a node that is back in the pool.
    seeking->Cancel();
    Pooling::Instance().ReturnObject(GetNode());
}

void ItemHeatSeekingMissile::Shoot(Node* target, Vec2 initDirection, float acceleration, bool splashDamage) {
    HeatSeekingMissile::Shoot(target, initDirection, acceleration, splashDamage);
    // Set after the base call, which would overwrite it with the shorter steering time.
    timeLife = longestChase;
    randomHit = nonTarget;
    if (!randomHit) return;
    // Here `direction` is a unit vector, replacing the per-step displacement from the base call;
    // FixedUpdate below applies the speed itself.
    direction = initDirection;
    destination = RandomEdgePoint();
}

void ItemHeatSeekingMissile::FixedUpdate() {
    if (!randomHit) {
        // The base FixedUpdate is not called, so steering is not cut off after 3 s. The missile
        // chases for up to 6 s and then explodes.
        timeLife -= Time::step;
        if (timeLife <= 0) HitEnemy(nullptr);
        return;
    }
    Vec2 position = GetNode()->WorldPosition();
    // A turn rate of 190 degrees/s becomes 100, or 2 degrees in a step of 0.02 s.
    direction = SteerTowards(direction, destination - position, rotateSpeed * idleTurnShare * Time::step);
    position += direction * speed * Time::step;
    GetNode()->SetWorldRotation(direction.Angle());
    GetNode()->SetWorldPosition(position);
    // The negative margin shrinks the area, so the missile goes off 0.1 units before the edge.
    if (Camera::PlayArea().Expanded(-edgeMargin).Contains(position)) return;
    randomHit = false;
    HitEnemy(nullptr);
}

void HomingMissile::OnBecameInvisible() {
    // Already removed, so it must not be returned again. Otherwise it leaves without an explosion.
    if (!GetNode()->IsActiveInHierarchy()) return;
    seeking->Cancel();
    Pooling::Instance().ReturnObject(GetNode());
}

void RocketeerHomingMissile::Shoot(Node* target, Vec2 initDirection, float acceleration, bool splashDamage) {
    // The last flight wore this down, so it is restored first, before the base call hands it to
    // the seeker.
    rotateSpeed = startingRotateSpeed;
    HeatSeekingMissile::Shoot(target, initDirection, acceleration, splashDamage);
    StartCoroutine(DecreaseTurnRate());
}

Coroutine RocketeerHomingMissile::DecreaseTurnRate() {
    constexpr float cruiseTurnRate = 200;   // degrees/s, after the initial sharp turn
    auto reduce = [this](float rate) {
        rotateSpeed -= rate * Time::Delta();
        // The seeker has to be told of each new rate, as it works from values computed from it.
        seeking->CalculateSinCos(rotateSpeed);
    };
    // The turn rate falls in two stages. From 600 to a normal 200 over 0.5 s is 800 degrees/s of
    // loss. The starting rate must be above the normal one, or this loss is not positive and the
    // first loop would not finish.
    float rate = (rotateSpeed - normalRotateSpeed) / startingRotateDuration;
    while (rotateSpeed > cruiseTurnRate) {
        reduce(rate);
        co_await NextFrame{};
    }
    // Computed from the rate actually reached: 200 over 4 s loses 50 degrees/s, after which the
    // missile flies straight.
    rate = rotateSpeed / normalRotateDuration;
    while (rotateSpeed > 0) {
        reduce(rate);
        co_await NextFrame{};
    }
}

// Ignores the splash setting given to Shoot.
void RocketeerHomingMissile::HitEnemy(BaseEnemy*) { Explode(bullletExplodeName); }

void DarkValiantMissile::OnCreate() {
    RocketeerHomingMissile::OnCreate();
    // Saved at creation, before a user of the missile can change `speed`.
    prefabSpeed = speed;
}

COMPONENT(HeatSeekingMissile)
COMPONENT(ItemHeatSeekingMissile)
COMPONENT(HomingMissile)
COMPONENT(RocketeerHomingMissile)
COMPONENT(DarkValiantMissile)
