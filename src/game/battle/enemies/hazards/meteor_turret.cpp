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

    void Frame() override;
    void BecameVisible() override;
    void BecameInvisible() override;

private:
    Routine RotateShoot();
    Routine LockOnShoot();
    Routine Shoot();
    void ShowCharge(bool value);

    float rotateSpeed = 360;   // degrees/s
    float coolDown = 2;        // s
    Node* turret = nullptr;
    std::vector<Node*> guns;   // the first child of each glows before a shot
    bool randomRotateGun = false;
    AUTHORED(BaseEnemy, rotateSpeed, coolDown, turret, guns, randomRotateGun)
};

void MeteorTurret::Frame() {
    BaseEnemy::Frame();
    if (randomRotateGun) turret->SetTurn(turret->Turn() + rotateSpeed * Time::Delta());
}

void MeteorTurret::BecameVisible() {
    BaseEnemy::BecameVisible();
    Start(randomRotateGun ? RotateShoot() : LockOnShoot());
}

void MeteorTurret::BecameInvisible() {
    BaseEnemy::BecameInvisible();
    StopRoutines();
    ShowCharge(false);
}

Routine MeteorTurret::RotateShoot() {
    for (;;) {
        for (int shot = 0; shot < burstShots; ++shot) {
            co_await Shoot();
            co_await Seconds{burstDelay};
        }
        co_await Seconds{coolDown};
    }
}

Routine MeteorTurret::LockOnShoot() {
    for (;;) {
        Vec2 toShip = GameController::Instance()->ShipTransform()->Position() - GetNode()->Position();
        float angle = ShortWay(toShip.Angle() + 90 - turret->Rotation());
        co_await TurnTo(turret, turret->Turn() + angle, Pace::Speed(rotateSpeed), {.ease = Ease::Linear});
        co_await Shoot();
        co_await Seconds{coolDown};
    }
}

Routine MeteorTurret::Shoot() {
    ShowCharge(true);
    co_await Seconds{chargeTime};
    ShowCharge(false);
    for (Node* gun : guns) {
        Bullet* bullet = Fire(bulletName, gun->Position(), -gun->Up(), bulletSpeed * bulletSpeedFactor);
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
    StopRoutines();
    ShowCharge(false);
    if (!killed) return;
    AnalyticInGame::KillEnemy("creep");
    InGameSound::Instance()->EnemyDie();
}

COMPONENT(MeteorTurret)
