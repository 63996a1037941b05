#include "game/battle/player/drones/charging_drone.h"

#include "game/battle/modes/game_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/bullet.h"
#include "game/data/static.h"

constexpr int normalShots = 3;       // between charged shots
constexpr float chargeTime = 0.5f;   // s
constexpr float aimingAngle = 10;    // degrees to each side

void ChargingDrone::Shoot() {
    Node* enemy = droneEvolve == 4 ? GameController::Instance()->EnemyNearestToObject(GetNode()) : nullptr;
    if (enemy) {
        float angle = ShortWay((enemy->Position() - GetNode()->Position()).Angle() - GetNode()->Up().Angle());
        if (std::abs(angle) < aimingAngle) {
            Start(Evolve4ShootCo(enemy));
            return;
        }
    }
    Start(NextShot());
}

Routine ChargingDrone::NextShot() {
    if (droneEvolve == 1) return OrdinaryShot();
    if (normalShotCount-- > 0) return OrdinaryShot();
    normalShotCount = normalShots;
    return ChargedShot();
}

Routine ChargingDrone::Evolve4ShootCo(Ref<Node> enemy) {
    Static::LookAtDirection2DMinus90(*GetNode(), enemy->Position());
    co_await NextShot();
    GetNode()->SetTurn(0);
}

Routine ChargingDrone::GatherCharge() {
    Node* charge = Charge();
    charge->SetActive(true);
    charge->SetScale(0.3f);
    co_await ScaleTo(charge, 1, chargeTime, {.ease = Ease::InQuad});
    charge->SetActive(false);
}

Bullet* ChargingDrone::Fire(const std::string& bulletName, float speed, float damage) {
    Bullet* bullet = Pooling::Instance().SpawnBullet(bulletName, "DroneBullet/");
    bullet->GetNode()->SetPosition(gun->Position());
    bullet->GetNode()->SetRotation(gun->Rotation());
    bullet->Setup(gun->Up(), speed, damage);
    return bullet;
}
