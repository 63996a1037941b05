#pragma once

#include "game/battle/pooling.h"
#include "game/core/references.h"
#include "platform/engine.h"
#include "platform/scene/node.h"

using FlareName = PrefabName<"Prefabs/Flares/">;

// A ship or boss projectile that is not a Bullet: what it hits doesn't remove it; it decides when it ends.
class Flare : public Component {
public:
    template <class Type>
    static Type* Spawn(std::string_view name, Vec2 position) {
        return Pooling::Instance().SpawnObject(name, position, true, "Flares/")->Get<Type>();
    }

    virtual void Setup(float damage) { this->damage = damage; }
    // Spawns the explosion and returns the flare to the pool.
    virtual void FlareExplode();

    void OnCreate() override;

    Collider* boxCollider = nullptr;
    Sprite* spr = nullptr;
    float damage = 0;
    Vec2 direction;
    EffectName flareExplodeName = "BulletExplode";

protected:
    void Head(Vec2 direction);     // sets the direction and points the sprite that way
    void Advance(Vec2 velocity);   // moves it by one physics step
    // Damages an enemy or destroys a shot.
    void Strike(Node& other, std::string_view effect = {}) const;

    PROPERTIES(Component, flareExplodeName)
};
