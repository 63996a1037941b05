/*
 * Takes a bullet through its life in one coroutine that Setup starts. FloatAndExplode moves the
 * node frame by frame, while FixedUpdate merely spins it. A hit during the drift and the end of
 * the spiral both finish in BulletExplode, which returns the node to the pool.
 */
#include "game/battle/pooling.h"
#include "game/battle/projectiles/bullet.h"
#include "game/bosses/framework/gun.h"
#include "platform/base/random.h"
#include "platform/collision/collider.h"
#include "platform/graphics/particles.h"

constexpr float chargeTime = 1.2f;   // s, at the end of the drift

// An orb that drifts, charges, fires a spiral of bullets and bursts. If it hits something first, it only bursts.
class EnergyBlastBullet : public Bullet {
public:
    void Setup(Vec2 direction, float speed, float damage) override;
    void HitEnemy(BaseEnemy*) override { BulletExplode(); }

    void FixedUpdate() override {
        GetNode()->SetLocalRotation(GetNode()->LocalRotation() + rotationSpeed * Time::step);
    }

private:
    Coroutine FloatAndExplode(Vec2 velocity);
    void BulletExplode();

    Gun* spiralShot = nullptr;
    Particles* chargeEffect = nullptr;
    Collider* boxCollider = nullptr;
    std::vector<float> randomTimes;   // minimum and maximum floatTime
    float floatTime = 2;              // s
    float rotationSpeed = 90;         // degrees/s
    PROPERTIES(Bullet, spiralShot, chargeEffect, boxCollider, randomTimes, floatTime, rotationSpeed)
};

void EnergyBlastBullet::Setup(Vec2 direction, float speed, float damage) {
    Bullet::Setup(direction, speed, damage);
    // With fewer than two entries, floatTime keeps its present value.
    if (randomTimes.size() >= 2) floatTime = Random::gameplay.Float(randomTimes[0], randomTimes[1]);
    StartCoroutine(FloatAndExplode(direction * speed));
}

Coroutine EnergyBlastBullet::FloatAndExplode(Vec2 velocity) {
    // A reused orb comes back from the pool with the collider that its last flight switched off.
    boxCollider->SetEnabled(true);
    bool isCharge = false;
    float timeLeft = floatTime;
    do {
        GetNode()->SetWorldPosition(GetNode()->WorldPosition() + velocity * Time::Delta());
        timeLeft -= Time::Delta();
        // The exchange sets the flag the first time this is reached, so the effect starts once.
        // With a floatTime of 2 that is after about 0.8 s; a floatTime below chargeTime charges
        // from the first frame.
        if (timeLeft <= chargeTime && !std::exchange(isCharge, true)) chargeEffect->Play();
        co_await NextFrame{};
    } while (timeLeft > 0);
    // From here on nothing may hit the orb: HitEnemy would return it to the pool in the middle of
    // the spiral, and the end of this coroutine would return it again.
    boxCollider->SetEnabled(false);
    spiralShot->Fire();
    co_await Until{[this] { return !spiralShot->isShooting; }};
    BulletExplode();
}

void EnergyBlastBullet::BulletExplode() {
    ShowExplosion(1);
    Pooling::Instance().ReturnObject(GetNode());
}

COMPONENT(EnergyBlastBullet)
