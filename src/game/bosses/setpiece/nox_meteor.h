#pragma once

#include "game/battle/enemies/base_enemy.h"
#include "game/bosses/framework/gun.h"

// A rock on one of Nox's rings. The player can shoot it and the boss can set it off; either way it flies back into its
// slot later. It is not one of the battle's enemies, and gives neither gold nor a kill.
class NoxMeteor : public BaseEnemy {
public:
    struct Burst {
        float minSpeed, maxSpeed;   // units/s
        int bullets;
    };
    void SetProp(float meteorHealth, Burst burst);
    // Flies into its slot from far outside the ring.
    void ToPosition();
    bool Explodeable() const;
    // Charges, then bursts into bullets.
    void ShootAndExplode();
    // Goes down for good.
    void Explode();
    void TakeDamage(float damage) override;

    void OnCreate() override;
    void OnEnable() override;
    void Update() override;

    float respawnCoolDown = 10;   // s

private:
    Coroutine FlyIn();
    Coroutine ChargeAndExplode();
    Coroutine Revive();
    void GoDown();

    Vec2 myLocalPosition;   // its slot
    bool available = false;
    float rotateSpeed = 0;   // degrees/s

    Vec2 rotateRange;   // minimum and maximum spin, degrees/s
    Node* stone = nullptr;
    Node* chargeEffect = nullptr;
    Gun* randomShot = nullptr;
    PROPERTIES(BaseEnemy, rotateRange, stone, chargeEffect, randomShot)
};
