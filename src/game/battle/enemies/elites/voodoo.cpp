#include "game/battle/enemies/elites/elite.h"
#include "game/battle/enemies/elites/voodoo_bullets.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/player/ship_controller.h"
#include "game/battle/pooling.h"
#include "game/battle/projectiles/heat_seeking_missile.h"
#include "game/core/event_dispatcher.h"
#include "game/core/in_game_sound.h"
#include "platform/base/random.h"

namespace {

constexpr float chargeTime = 0.75f;   // s
constexpr float burstPause = 7;       // s from one burst to the next charge
constexpr Vec2 orbHeadings[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
constexpr float orbInterval = 0.35f;   // s between two orbs' darts
constexpr float slowFactor = 0.1f;     // of the ship's speed
constexpr float zoneTime = 10;         // s
constexpr float castTime = 1.5f;       // s
constexpr int missileCount = 3;
constexpr float missileInterval = 0.55f;   // s
constexpr float missileRecovery = 0.5f;    // s

}   // namespace

// Throws four orbs that dart at the ship in turn. An animation clip can also start its slowing zones or its missiles.
class Voodoo : public Elite {
public:
    void StartSelfBehavior() override { StartCoroutine(Attack1()); }
    void Die(bool killed) override;
    Coroutine AttackSlowZone(float coolDown);
    Coroutine ShootHomingMissile();

    void OnEnable() override;

private:
    Coroutine Attack1();
    void SetSlowShip(bool slow);
    Coroutine SetNormalSlowShip();

    Node* pointShooting = nullptr;
    bool isCasting = false;   // a zone or a missile volley; they exclude each other
    std::vector<Ref<Node>> slowZones;
    CoroutineHandle corSlowShip;
    METHODS(AttackSlowZone, ShootHomingMissile)
    PROPERTIES(Elite, pointShooting)
};

void Voodoo::OnEnable() {
    Elite::OnEnable();
    isCasting = false;
    RegisterListener(*this, EventID::REVIVE_SHIP, &Voodoo::SetSlowShip);
}

Coroutine Voodoo::Attack1() {
    for (;;) {
        co_await Charge(chargeTime);
        float delay = 0;
        for (Vec2 heading : orbHeadings) {
            Node* orb = Pooling::Instance().SpawnObject(bulletName, GetNode()->WorldPosition(), true, "Bullets/");
            orb->Get<VoodooBullet2>()->Attack1(heading, delay);
            delay += orbInterval;
        }
        co_await Seconds{burstPause};
    }
}

Coroutine Voodoo::AttackSlowZone(float coolDown) {
    for (;;) {
        co_await Until{[this] { return !isCasting; }};
        isCasting = true;
        TriggerAttack({.index = 2});
        std::erase_if(slowZones, [](const Ref<Node>& zone) { return !zone; });
        slowZones.emplace_back(
            CreateSlowZone(GameController::ShipPosition(), zoneTime, [self = Ref<Voodoo>(this)](bool isInside) {
                if (self) self->SetSlowShip(isInside);
            }));
        co_await Seconds{castTime};
        isCasting = false;
        co_await Seconds{coolDown};
    }
}

Coroutine Voodoo::ShootHomingMissile() {
    for (;;) {
        co_await Until{[this] { return !isCasting; }};
        isCasting = true;
        for (int count = 0; count < missileCount; ++count) {
            TriggerAttack({.index = 1});
            InGameSound::Instance()->EliteShoot();
            Pooling::Instance()
                .SpawnObject("VoodooMissile", pointShooting->WorldPosition(), true, "Bullets/")
                ->Get<HeatSeekingMissile>()
                ->ShootAtShip(-pointShooting->Up());
            co_await Seconds{missileInterval};
        }
        co_await Seconds{missileRecovery};
        isCasting = false;
        co_await Seconds{2 + Random::gameplay.Int(-30, 30) * 0.02f};
    }
}

void Voodoo::SetSlowShip(bool slow) {
    const GameController* battle = GameController::Instance();
    if (!battle || !battle->playerShip) return;
    corSlowShip.Stop();
    if (slow) battle->playerShip->SetSlow(slowFactor);
    else if (IsActiveAndEnabled()) corSlowShip = StartCoroutine(SetNormalSlowShip());
}

Coroutine Voodoo::SetNormalSlowShip() {
    for (Ref<ShipController> ship = GameController::Instance()->playerShip; ship && ship->slowModifier < 1;) {
        ship->SetSlow(ship->slowModifier + Time::Delta());
        co_await NextFrame{};
    }
}

void Voodoo::Die(bool killed) {
    for (Node* zone : std::exchange(slowZones, {})) Pooling::Instance().ReturnObject(zone);
    Elite::Die(killed);
    if (ShipController* ship = GameController::Instance()->playerShip) ship->SetSlow(1);
}

COMPONENT(Voodoo)
