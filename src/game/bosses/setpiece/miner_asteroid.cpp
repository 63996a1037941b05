#include "game/bosses/setpiece/miner_asteroid.h"

#include "game/battle/effects/play_effect.h"
#include "game/battle/modes/game_controller.h"
#include "game/core/in_game_sound.h"
#include "game/data/static.h"
#include "platform/base/random.h"
#include "platform/collision/contacts.h"

namespace {

constexpr float weldTime = 2.5f;        // s
constexpr float border = 5;             // units beyond the screen at which it leaves play
constexpr float explosionTime = 1.5f;   // s

}   // namespace

COMPONENT(MinerAsteroid)

void MinerAsteroid::SetProp(float meteorHealth, float bulletSpeed) {
    SetMiniProp(meteorHealth);
    this->bulletSpeed = bulletSpeed;
}

void MinerAsteroid::SetUpData(Course course) {
    this->course = course;
    isImmortal = false;
    rockSpin = Random::gameplay.Float(rotateRange.x, rotateRange.y);
    weldSpark->SetActive(false);
    CustomAsteroid(false);
    GetNode()->SetActive(true);
}

void MinerAsteroid::CustomAsteroid(bool isTurret) {
    objAsteroid->SetActive(!isTurret);
    for (Node* part : objAsteroidTurret) part->SetActive(isTurret && course.isHard);
    for (Node* part : objAsteroidTurretHard) part->SetActive(isTurret && !course.isHard);
    if (!isTurret) return;
    if (course.lockShot) StartCoroutine(LockOnShoot());
    else if (randomRotateGun) StartCoroutine(RotateShoot());
}

void MinerAsteroid::Update() {
    if (weldSpark->IsActive() || Time::Delta() == 0) return;
    const Vec2 position = GetNode()->WorldPosition() + course.dirMove * Time::Delta();
    GetNode()->SetWorldPosition(position);
    if (objAsteroid->IsActive() && (position.y - course.rebuildLine) * course.dirMove.y >= 0) {
        StartCoroutine(ReBuild());
    } else if (std::abs(position.y) > Static::MaxY() + border) {
        GameController::Instance()->RemoveEnemy(this, false, true);
    } else if (randomRotateGun) {
        if (!course.lockShot) turret->SetLocalRotation(Random::gameplay.Float(0, 360));
        stone->SetLocalRotation(stone->LocalRotation() + rockSpin * Time::Delta());
    }
}

Coroutine MinerAsteroid::ReBuild() {
    weldSpark->SetActive(true);
    InGameSound::Instance()->TempestLightning();
    co_await Seconds{weldTime};
    weldSpark->SetActive(false);
    CustomAsteroid(true);
}

void MinerAsteroid::TakeDamage(float damage) {
    if (!isImmortal) MeteorTurret::TakeDamage(damage);
}

void MinerAsteroid::DestroyEnemy() {
    PlayEffect(nameExplodeEffectTurret, GetNode()->WorldPosition(), explosionTime);
    GameController::Instance()->RemoveEnemy(this, false, false);
}

// The part of an asteroid that the rail shot can hit.
class MinnerGetHitBoxGun : public Component {
public:
    void DestroyEnemy() {
        if (!baseEnemy->isImmortal) baseEnemy->DestroyEnemy();
    }

private:
    MinerAsteroid* baseEnemy = nullptr;
    PROPERTIES(Component, baseEnemy)
};
COMPONENT(MinnerGetHitBoxGun)

// The part of the rail shot that breaks asteroids.
class MinnerRailGunAsteroid : public Component {
public:
    void OnContactBegin(const Contact& contact) override {
        if (auto* part = contact.other->Get<MinnerGetHitBoxGun>()) part->DestroyEnemy();
    }
    PROPERTIES(Component)
};
COMPONENT(MinnerRailGunAsteroid)

// Marks an asteroid's turret in a prefab. The asteroid itself aims and fires it.
class MinerAsteroidTurret : public Component {
    PROPERTIES(Component)
};
COMPONENT(MinerAsteroidTurret)
