#pragma once

#include "game/battle/projectiles/bullet.h"

// A bullet moved by its shooter: a Gun launches it with Fly, or a boss drives it with a coroutine or tween. The player
// can't shoot it down.
class BossBullet : public Bullet {
public:
    struct Flight {
        float speed = 0, acceleration = 0;   // units/s, units/s²
        float minSpeed = 0, maxSpeed = 0;    // acceleration stops here; an initial speed beyond them is kept
    };
    // `direction` must be normalized.
    void Fly(Vec2 direction, Flight flight);

    void HitEnemy(BaseEnemy* enemy) override;
    void OnSpawn() override { flight = {}; }
    void FixedUpdate() override;
    void OnBecameInvisible() override;

private:
    Flight flight;
    PROPERTIES(Bullet)
};

// Spawns a prefab from Prefabs/Bullets/BossBullet and lists it as an enemy bullet in flight. The caller launches it.
Node* SpawnBossBullet(std::string_view name, Vec2 position);
template <class Type>
Type* SpawnBossBullet(std::string_view name, Vec2 position) {
    return SpawnBossBullet(name, position)->Get<Type>();
}
using BossBulletName = PrefabName<"Prefabs/Bullets/BossBullet/">;
