#include "game/battle/effects/burst.h"
#include "game/battle/effects/play_effect.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/drones/charging_drone.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/battle/projectiles/trajectory.h"
#include "game/data/static.h"

constexpr float throwSpeed = 14, chargedSpeed = 21;       // units/s
constexpr float turnRate = 600, chargedTurnRate = 1200;   // degrees/s
constexpr float chargeTime = 1;                           // s
constexpr float maxThrowTime = 4;                         // s; it can't reach a target at the centre of its turn
constexpr int hitsPerThrow = 2, lastFormHits = 3;
constexpr float minSteerDistance = 1;   // units
constexpr float targetMargin = 0.75f;   // units beyond the screen's edges
constexpr float reappearDepth = 1.5f;   // units below the screen

// Throws itself at enemies, jumping from one to the next, then bursts and comes back from below the screen.
class DroneHornet : public ChargingDrone {
    struct Flight {
        float damage = 0, speed = 0, turnRate = 0;
        bool isCharged = false;
    };

    Coroutine NormalShot() override { return Throw({mainDamage, throwSpeed, turnRate, false}); }
    Coroutine ChargedShot() override { return Throw({secondaryDamage, chargedSpeed, chargedTurnRate, true}); }
    void FixedUpdate() override;
    void LateUpdate() override;
    void OnContactBegin(const Contact& contact) override;
    void OnDisable() override;

    Coroutine Throw(Flight flight);
    Node* GetTarget(const Node* lastTarget) const;
    void SetThrowing(bool value);
    void Reappear();

    bool throwing = false;
    float throwDamage = 0;
    int hitsLeft = 0;
    Ref<Node> target;
    Collider* boxCollider = nullptr;
    Node* trail = nullptr;
    PROPERTIES(ChargingDrone, boxCollider, trail)
};

void DroneHornet::FixedUpdate() {
    if (!throwing) ChargingDrone::FixedUpdate();
}

void DroneHornet::LateUpdate() {
    if (!throwing) MoveDrone();
}

Coroutine DroneHornet::Throw(Flight flight) {
    target = GameController::Instance()->EnemyNearestToObject(GetNode());
    if (!target) co_return;
    if (flight.isCharged) co_await ChargeUp(chargeTime);
    throwDamage = flight.damage;
    hitsLeft = IsLastForm() ? lastFormHits : hitsPerThrow;
    shootEffect->Play();
    SetThrowing(true);

    Vec2 heading{0, 1};
    for (float left = maxThrowTime; hitsLeft > 0 && left > 0; left -= Time::step) {
        if (!target || !target->IsActiveInHierarchy()) target = GetTarget(nullptr);
        if (!target) break;
        Vec2 position = GetNode()->WorldPosition(), toTarget = target->WorldPosition() - position;
        if (toTarget.Length() > minSteerDistance)
            heading = TurnTowards(heading, toTarget, flight.turnRate * Time::step);
        GetNode()->SetWorldRotation(heading.Angle() - 90);
        GetNode()->SetWorldPosition(position + heading * flight.speed * Time::step);
        co_await NextStep{};
    }
    PlayEffect(droneExplodeName, GetNode()->WorldPosition());
    Reappear();
}

void DroneHornet::OnContactBegin(const Contact& contact) {
    Ref<Node> struck = contact.other;
    if (hitsLeft < 1 || !DamageEnemy(*struck, throwDamage, "HornetFxHit")) return;
    --hitsLeft;
    Node* next = GetTarget(target);
    target = next ? next : struck.Get();
    if (!target) hitsLeft = 0;
}

// The only enemy there is, or else the nearest other one around the screen.
Node* DroneHornet::GetTarget(const Node* lastTarget) const {
    std::vector<Node*> enemies = Scene::FindTagged("Enemy");
    if (enemies.size() == 1) return enemies.front();
    Rect area = Rect{{Static::MinX(), Static::MinY()}, {Static::MaxX(), Static::MaxY()}}.Expanded(targetMargin);
    std::erase_if(enemies,
                  [&](const Node* enemy) { return enemy == lastTarget || !area.Contains(enemy->WorldPosition()); });
    if (enemies.empty()) return nullptr;
    return std::ranges::min(enemies, {}, [this](const Node* enemy) {
        return Distance(enemy->WorldPosition(), GetNode()->WorldPosition());
    });
}

void DroneHornet::SetThrowing(bool value) {
    throwing = value;
    boxCollider->SetEnabled(value);
    trail->SetActive(value);
}

void DroneHornet::Reappear() {
    SetThrowing(false);
    attackCoolDown = attackSpeed;
    float x = motherShip ? motherShip->WorldPosition().x + offset.x : 0;
    GetNode()->SetWorldPosition({x, Static::MinY() - reappearDepth});
    GetNode()->SetLocalRotation(0);
    limiting = false;
    SetMoving(moveable);
}

void DroneHornet::OnDisable() {
    ChargingDrone::OnDisable();
    SetThrowing(false);
    attackCoolDown = attackSpeed;
}

COMPONENT(DroneHornet)
