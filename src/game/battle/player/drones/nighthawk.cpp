#include "game/battle/effects/burst.h"
#include "game/battle/effects/rail_trail.h"
#include "game/battle/enemies/base_enemy.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/drones/charging_drone.h"
#include "game/battle/player/drones/drone_bullet.h"
#include "game/data/static.h"
#include "platform/collision/contacts.h"

// Fires hitscan rail shots at the first enemies in line; a charged shot pierces more of them.
class DroneNighthawk : public ChargingDrone {
public:
    void Disabled() override;

private:
    Routine OrdinaryShot() override { return RailGun(false); }
    Routine ChargedShot() override { return RailGun(true); }
    Routine RailGun(bool charge);
    float StrikeAbove(size_t maxHits, float damage);

    RailTrail *normalRailTrail = nullptr, *bigRailTrail = nullptr;
    AUTHORED(ChargingDrone, normalRailTrail, bigRailTrail)
};

void DroneNighthawk::Disabled() {
    normalRailTrail->SetEnabled(false);
    bigRailTrail->SetEnabled(false);
}

Routine DroneNighthawk::RailGun(bool charge) {
    if (charge) co_await GatherCharge();
    float range = charge ? StrikeAbove(4, secondaryDamage) : StrikeAbove(2, mainDamage);
    Vec2 from = gun->Position(), to = from + gun->Up() * range;
    float time = range / RailTrail::speed;
    shootEffect->Play();
    Bullet* head = Fire(charge ? "NighthawkRailGunBulletBig" : bulletName, 0, 0);
    MoveTo(head->GetNode(), to, time, {.then = [head] { head->HitEnemy(nullptr); }});
    co_await (charge ? bigRailTrail : normalRailTrail)->Draw(from, to, time);
}

// Damages up to `maxHits` enemies straight above and returns the distance the shot travels.
float DroneNighthawk::StrikeAbove(size_t maxHits, float damage) {
    float range = 2 * Static::MaxY();
    size_t struck = 0;
    for (const auto& hit : Contacts::AlongRay(gun->Position(), {0, 1}, range, "Enemy")) {
        auto* enemy = hit.node->Get<BaseEnemy>();
        if (!enemy || !enemy->inScreen) continue;
        float distance = Distance(gun->Position(), hit.node->Position());
        enemy->TakeDamage(damage);
        if (++struck == maxHits) return distance;
    }
    return range;
}

// The tip of a rail shot, moved by a tween.
class NighthawkRailBullet : public DroneBullet {
    void PhysicsStep() override {}
    AUTHORED(DroneBullet)
};

COMPONENT(DroneNighthawk)
COMPONENT(NighthawkRailBullet)
