#include "game/battle/effects/burst.h"
#include "game/battle/effects/rail_trail.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/drones/charging_drone.h"
#include "game/battle/player/drones/drone_bullet.h"
#include "game/data/static.h"
#include "platform/collision/contacts.h"

// Fires hitscan rail shots at the first enemies in line; a charged shot pierces more of them.
class DroneNighthawk : public AimingDrone {
public:
    void OnDisable() override;

private:
    Coroutine NormalShot() override { return RailGun(false); }
    Coroutine ChargedShot() override { return RailGun(true); }
    Coroutine RailGun(bool charge);
    float StrikeAbove(size_t maxHits, float damage);

    RailTrail *normalRailTrail = nullptr, *bigRailTrail = nullptr;
    PROPERTIES(AimingDrone, normalRailTrail, bigRailTrail)
};

void DroneNighthawk::OnDisable() {
    AimingDrone::OnDisable();
    normalRailTrail->SetEnabled(false);
    bigRailTrail->SetEnabled(false);
}

Coroutine DroneNighthawk::RailGun(bool charge) {
    if (charge) co_await ChargeUp();
    float range = charge ? StrikeAbove(4, secondaryDamage) : StrikeAbove(2, mainDamage);
    Vec2 from = gun->WorldPosition(), to = from + gun->Up() * range;
    float time = range / RailTrail::speed;
    shootEffect->Play();
    Bullet* head = Fire(charge ? "NighthawkRailGunBulletBig" : bulletName, 0, 0);
    TweenWorldPosition(head->GetNode(), to, time, {.onComplete = [head] { head->HitEnemy(nullptr); }});
    co_await (charge ? bigRailTrail : normalRailTrail)->Draw(from, to, time);
}

// Damages up to `maxHits` enemies straight above and returns the distance the shot travels.
float DroneNighthawk::StrikeAbove(size_t maxHits, float damage) {
    float range = 2 * Static::MaxY();
    size_t struck = 0;
    for (const auto& hit : Contacts::RaycastAll(gun->WorldPosition(), {0, 1}, range, "Enemy")) {
        auto* enemy = hit.node->Get<BaseEnemy>();
        if (!enemy || !enemy->inScreen) continue;
        float distance = Distance(gun->WorldPosition(), hit.node->WorldPosition());
        enemy->TakeDamage(damage);
        if (++struck == maxHits) return distance;
    }
    return range;
}

// The tip of a rail shot, moved by a tween.
class NighthawkRailBullet : public DroneBullet {
    void FixedUpdate() override {}
    PROPERTIES(DroneBullet)
};

COMPONENT(DroneNighthawk)
COMPONENT(NighthawkRailBullet)
