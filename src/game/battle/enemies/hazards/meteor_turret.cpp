#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/bullet.h"
#include "game/core/in_game_sound.h"
#include "game/services/analytics/analytic_in_game.h"

namespace {

constexpr float chargeTime = 0.25f;         // s
constexpr float bulletSpeedFactor = 0.6f;   // multiplies bulletSpeed
constexpr int burstShots = 3;
constexpr float burstDelay = 0.1f;   // s

}   // namespace

// A rock with guns: it either spins and fires bursts, or aims at the ship and fires.
class MeteorTurret : public BaseEnemy {
public:
    void Die(bool killed) override;

    void Update() override;
    void OnBecameVisible() override;
    void OnBecameInvisible() override;

private:
    Coroutine RotateShoot();
    Coroutine LockOnShoot();
    Coroutine Shoot();
    void ShowCharge(bool value);

    float rotateSpeed = 360;   // degrees/s
    float coolDown = 2;        // s
    Node* turret = nullptr;
    std::vector<Node*> guns;   // the first child of each glows before a shot
    bool randomRotateGun = false;
    PROPERTIES(BaseEnemy, rotateSpeed, coolDown, turret, guns, randomRotateGun)
};

void MeteorTurret::Update() {
    BaseEnemy::Update();
    if (randomRotateGun) turret->SetLocalRotation(turret->LocalRotation() + rotateSpeed * Time::Delta());
}

void MeteorTurret::OnBecameVisible() {
    BaseEnemy::OnBecameVisible();
    StartCoroutine(randomRotateGun ? RotateShoot() : LockOnShoot());
}

void MeteorTurret::OnBecameInvisible() {
    BaseEnemy::OnBecameInvisible();
    StopCoroutines();
    ShowCharge(false);
}

Coroutine MeteorTurret::RotateShoot() {
    for (;;) {
        for (int shot = 0; shot < burstShots; ++shot) {
            co_await Shoot();
            co_await Seconds{burstDelay};
        }
        co_await Seconds{coolDown};
    }
}

Coroutine MeteorTurret::LockOnShoot() {
    for (;;) {
        Vec2 toShip = GameController::ShipPosition() - GetNode()->WorldPosition();
        float angle = WrapAngle(toShip.Angle() + 90 - turret->WorldRotation());
        co_await TweenLocalRotation(turret, turret->LocalRotation() + angle, TweenDuration::FromSpeed(rotateSpeed),
                                    {.ease = Ease::Linear});
        co_await Shoot();
        co_await Seconds{coolDown};
    }
}

Coroutine MeteorTurret::Shoot() {
    ShowCharge(true);
    co_await Seconds{chargeTime};
    ShowCharge(false);
    for (Node* gun : guns) {
        Bullet* bullet = Fire(bulletName, gun->WorldPosition(), -gun->Up(), bulletSpeed * bulletSpeedFactor);
        bullet->Floating(isFloating, floatSpeed);
    }
}

void MeteorTurret::ShowCharge(bool value) {
    for (Node* gun : guns) {
        if (Node* charge = gun->Child(size_t{0})) charge->SetActive(value);
    }
}

void MeteorTurret::Die(bool killed) {
    BaseEnemy::Die(killed);
    StopCoroutines();
    ShowCharge(false);
    if (!killed) return;
    AnalyticInGame::KillEnemy("creep");
    InGameSound::Instance()->EnemyDie();
}

COMPONENT(MeteorTurret)
