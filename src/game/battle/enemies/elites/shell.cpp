#include "game/battle/effects/play_effect.h"
#include "game/battle/enemies/elites/elite.h"
#include "game/battle/modes/game_controller.h"
#include "game/battle/projectiles/aiming.h"
#include "game/battle/projectiles/area_damage.h"
#include "game/battle/projectiles/bullet.h"
#include "game/core/in_game_sound.h"
#include "platform/animation/animator.h"
#include "platform/base/random.h"
#include "platform/collision/contacts.h"
#include "platform/graphics/camera.h"

namespace {

constexpr int salvoShots = 3;
constexpr float turnTime = 0.15f;      // s
constexpr float shotDelay = 0.3f;      // s
constexpr float salvoSpeed = 5;        // units/s
constexpr float chargeTime = 1;        // s
constexpr float recoverTime = 1;       // s after a heavy shot
constexpr float bigShotSpeed = 1.5f;   // multiplies bulletSpeed
constexpr float edgeMargin = 0.15f;    // units
constexpr float burstTime = 0.3f;      // s
constexpr float burstScale = 0.8f;

}   // namespace

// Fires salvos of aimed double shots, and a charged heavy shot in some of the pauses.
class Shell : public Elite {
public:
    void StartSelfBehavior() override;
    void Die(bool killed) override;
    void Shoot();

private:
    Coroutine StartShooting();
    Coroutine BigShot();
    Tween TurnToTarget();

    std::vector<Node*> guns;
    Node* shootPoint = nullptr;
    Vec2 target;                   // where the ship was at the last salvo shot
    bool isShooting = false;       // waiting for the attack clip's event
    bool isBothShooting = false;   // a salvo is under way
    bool isBigShooting = false;
    METHODS(Shoot)
    REQUIRED_EVENTS(Shoot)
    PROPERTIES(Elite, guns, shootPoint)
};

// Swallows the player's shots, and bursts just before it leaves the screen.
class ShellBullet : public Bullet {
public:
    void HitEnemy(BaseEnemy* enemy) override;
    void FixedUpdate() override;
    void OnContactBegin(const Contact& contact) override;
    PROPERTIES(Bullet)
};

void Shell::StartSelfBehavior() {
    animator->SetEnabled(true);
    isBothShooting = true;
    isBigShooting = false;
    StartCoroutine(StartShooting());
    StartCoroutine(BigShot());
}

Coroutine Shell::StartShooting() {
    for (;;) {
        co_await Until{[this] { return !isBigShooting; }};
        isBothShooting = true;
        for (int shot = 1; shot <= salvoShots; ++shot) {
            target = GameController::ShipPosition();
            co_await TurnToTarget();
            isShooting = true;
            TriggerAttack({.index = 1});
            co_await Until{[this] { return !isShooting; }};
            co_await Seconds{shotDelay};
            if (shot == salvoShots) TweenLocalRotation(Body(), 0, turnTime);
            co_await Seconds{turnTime};
        }
        if (Random::gameplay.Chance(0.5f)) animator->Trigger("Idle2");
        isBothShooting = false;
        co_await Seconds{1 + Random::gameplay.Int(-20, 20) * 0.01f};
    }
}

void Shell::Shoot() {
    InGameSound::Instance()->EliteShoot();
    for (const Node* gun : guns) {
        const Vec2 toTarget = target - gun->WorldPosition();
        FireBullet(bulletName, gun->WorldPosition(), FromAngle(toTarget.Angle()), salvoSpeed);
    }
    isShooting = false;
}

Coroutine Shell::BigShot() {
    for (;;) {
        co_await Until{[this] { return !isBothShooting; }};
        isBigShooting = true;
        co_await TurnToTarget();
        co_await Charge(chargeTime);
        FireBullet("TankerBullet", shootPoint->WorldPosition(), -shootPoint->Up(), bulletSpeed * bigShotSpeed);
        co_await Seconds{recoverTime};
        isBigShooting = false;
        co_await Seconds{5 + Random::gameplay.Int(-20, 20) * 0.05f};
    }
}

Tween Shell::TurnToTarget() {
    return TweenLocalRotation(Body(), Facing(target - GetNode()->WorldPosition()), turnTime);
}

void Shell::Die(bool killed) {
    Elite::Die(killed);
    Body()->SetLocalRotation(0);
}

void ShellBullet::HitEnemy(BaseEnemy*) {
    Node* burst = PlayEffect(bullletExplodeName, GetNode()->WorldPosition(), burstTime);
    burst->SetLocalScale(burst->LocalScale() * burstScale);   // it has begun to grow
    GameController::Instance()->RemoveBullet(this);
}

void ShellBullet::FixedUpdate() {
    Bullet::FixedUpdate();
    const Vec2 position = GetNode()->WorldPosition();
    if (!Camera::PlayArea().Expanded(-edgeMargin).Contains(position)) HitEnemy(nullptr);
}

void ShellBullet::OnContactBegin(const Contact& contact) { DestroyShot(*contact.other); }

COMPONENT(Shell)
COMPONENT(ShellBullet)
