#include "game/battle/player/drones/charging_drone.h"
#include "game/battle/projectiles/laser_beam.h"
#include "game/data/static.h"

constexpr float range = 3;           // units
constexpr float edgeMargin = 0.2f;   // units; it ignores what is this close to the screen's edges
constexpr float laserTime = 0.2f, volleyInterval = 0.22f, turnBackTime = 0.35f;   // s
constexpr std::array volleyLasers{1, 2, 3, 3};                                    // by form

// Close defence: short lasers at the nearest enemy or enemy shot ahead of it. The charged shot is a volley.
class DroneKestrel : public ChargingDrone {
    void FixedUpdate() override;
    Coroutine NormalShot() override { return Lasers(1, mainDamage); }
    Coroutine ChargedShot() override;
    Coroutine Lasers(int count, float damage);
    Node* FindTarget() const;

    LaserBeam* laserBeam = nullptr;
    Tween turningBack;
    PROPERTIES(ChargingDrone, laserBeam)
};

// It holds its fire until there is a target.
void DroneKestrel::FixedUpdate() {
    if (attackCoolDown >= Time::step || FindTarget()) ChargingDrone::FixedUpdate();
}

Coroutine DroneKestrel::ChargedShot() {
    co_await Lasers(volleyLasers[static_cast<size_t>(droneEvolve - 1)], secondaryDamage);
    attackCoolDown = attackSpeed;
}

Coroutine DroneKestrel::Lasers(int count, float damage) {
    turningBack.Stop();
    for (; count > 0; --count) {
        Ref<Node> target = FindTarget();
        if (target) {
            Static::LookAtDirection2DMinus90(*GetNode(), target->WorldPosition());
            laserBeam->ShootAtTarget(target, damage, laserTime, false, 0);
        }
        for (float left = volleyInterval; left > Time::frame / 2; left -= Time::Delta()) {
            if (target) Static::LookAtDirection2DMinus90(*GetNode(), target->WorldPosition());
            co_await NextFrame{};
        }
    }
    turningBack = TweenLocalRotation(GetNode(), 0, turnBackTime);
}

Node* DroneKestrel::FindTarget() const {
    Vec2 origin = laserBeam->GetNode()->WorldPosition(), corner{Static::MaxX(), Static::MaxY()};
    Rect area = Rect{-corner, corner}.Expanded(-edgeMargin);
    area.min.y = std::max(area.min.y, origin.y);
    LayerMask layers{"Enemy", "EnemyBullet", "EnemyCollisionBullet"};
    Node* nearest = nullptr;
    for (const Hit& hit : Contacts::OverlapCircle(GetNode()->WorldPosition(), range, layers)) {
        Vec2 position = hit.node->WorldPosition();
        bool isNearer = !nearest || Distance(origin, position) < Distance(origin, nearest->WorldPosition());
        if (isNearer && area.Contains(position)) nearest = hit.node;
    }
    return nearest;
}

COMPONENT(DroneKestrel)
