#pragma once

#include "game/core/singleton.h"
#include "platform/scene/object_pool.h"
#include "platform/scene/scene.h"

class Bullet;
class Flare;

// The object pool for shots, effects, enemies and pickups. Each battle has its own, destroyed with the scene.
//
// Shots that have left the screen for good return automatically, and so do bullets and effects that deactivate
// themselves. Enemies never do.
class Pooling : public TSingleton<Pooling, ObjectPool> {
public:
    // In the scene, so that it ends with the battle.
    static Pooling* CreateSingleton();

    // Spawns the prefab "Prefabs/" + folder + name; the folder ends with "/". Logs an error and returns null if there
    // is no such prefab. The default position is above the screen.
    Node* SpawnObject(std::string_view name, std::string_view folder) { return SpawnObject(name, true, folder); }
    Node* SpawnObject(std::string_view name, bool isEnable, std::string_view folder);
    Node* SpawnObject(std::string_view name, Vec2 position, bool isEnable, std::string_view folder) {
        return SpawnObject(name, position, 0, isEnable, folder);
    }
    Node* SpawnObject(std::string_view name, Vec2 position, float rotation, bool isEnable, std::string_view folder);
    Node* SpawnEnemy(std::string_view name, bool active) { return SpawnObject(name, active, "Enemies/"); }
    Bullet* SpawnBullet(std::string_view name, std::string_view extraFolder = "");
    Flare* SpawnFlare(std::string_view name);
    Node* SpawnBulletExplode(std::string_view name, Vec2 position) {
        return SpawnObject(name, position, true, "Effects/");
    }
    Node* SpawnFlareExplode(std::string_view name, Vec2 position) { return SpawnBulletExplode(name, position); }
    Node* SpawnEnemyExplode(std::string_view name, Vec2 position) { return SpawnBulletExplode(name, position); }

    // The delay is in real-time seconds. Null is ignored.
    void ReturnObject(Node* object, float delayTime = 0) { Release(object, delayTime); }
    void ReturnBullet(Bullet* bullet, float delayTime = 0);
    void ReturnFlare(Flare* flare, float delayTime = 0);
    void ReturnBulletExplode(Node* effect, float delayTime = 0) { ReturnObject(effect, delayTime); }
    void ReturnFlareExplode(Node* effect, float delayTime = 0) { ReturnObject(effect, delayTime); }
    void ReturnEnemyExplode(Node* effect, float delayTime = 0) { ReturnObject(effect, delayTime); }

    // Number of idle objects with this name.
    int ObjectCount(std::string_view name) const { return IdleCount(name); }
    // Destroys `count` idle objects, unless that would leave none.
    void ReleseObject(std::string_view name, int count) { Shrink(name, count); }
    // Grows or shrinks the pool to `count` idle objects. `prepare` is called once on each new one.
    void Prewarm(std::string_view name, std::string_view folder, int count,
                 const std::function<void(Node&)>& prepare = {});

    void OnCreate() override;

private:
    void Configure(Pooled& pooled, std::string_view path) override;
    template <class Type>
    Type* SpawnShot(std::string_view name, std::string_view folder);

    PROPERTIES(TSingleton)
};
