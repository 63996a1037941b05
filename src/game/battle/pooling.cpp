/*
 * Turns prefab names into paths and hands out pooled nodes for them. Every spawn ends in Acquire;
 * bullets and flares also pass through SpawnShot, which looks up the component the caller wants.
 * Configure decides from the path how an object finds its way back.
 */
#include "game/battle/pooling.h"

#include "game/battle/player/flare.h"
#include "game/battle/projectiles/bullet.h"
#include "game/battle/projectiles/stray_shot.h"
#include "platform/base/log.h"

COMPONENT(Pooling)

namespace {

// Off screen and out of collision range.
constexpr Vec2 aboveScreen{0, 15};

// Adds no separator: "ExplodeZone" in "Bullets/" gives "Prefabs/Bullets/ExplodeZone", and without
// the slash the two names would run together.
std::string PathInFolder(std::string_view name, std::string_view folder) {
    return "Prefabs/" + std::string(folder) + std::string(name);
}

}   // namespace

Pooling* Pooling::CreateSingleton() {
    Pooling* placed = Scene::Find<Pooling>();
    return placed ? placed : Node::Create("Pooling")->Add<Pooling>();
}

void Pooling::OnCreate() {
    TSingleton::OnCreate();
    GetNode()->SetWorldPosition(aboveScreen);
}

void Pooling::Configure(Pooled& pooled, std::string_view path) {
    // These prefixes are lower case while PathInFolder writes "Prefabs/", so the path has to
    // arrive already lowered.
    bool isBullet = path.starts_with("prefabs/bullets/");
    if (isBullet || path.starts_with("prefabs/flares/")) pooled.GetNode()->Add<StrayShot>();
    // Flares get a StrayShot but do not return when disabled; effects are the opposite, and
    // bullets have both.
    pooled.returnsOnDisable = isBullet || path.starts_with("prefabs/effects/");
}

void Pooling::Prewarm(std::string_view name, std::string_view folder, int count,
                      const std::function<void(Node&)>& prepare) {
    Reserve(PathInFolder(name, folder), count, prepare);
}

// Spawning

Node* Pooling::SpawnObject(std::string_view name, bool isEnable, std::string_view folder) {
    Node* object = Acquire(PathInFolder(name, folder));
    if (object) object->SetActive(isEnable);
    return object;
}

Node* Pooling::SpawnObject(std::string_view name, Vec2 position, float rotation, bool isEnable,
                           std::string_view folder) {
    Node* object = Acquire(PathInFolder(name, folder));
    if (!object) return nullptr;
    // The transform is set before activation, so code that runs on enabling already sees it.
    object->SetLocalPosition(position);
    object->SetLocalRotation(rotation);
    object->SetActive(isEnable);
    return object;
}

template <class Type>
Type* Pooling::SpawnShot(std::string_view name, std::string_view folder) {
    Node* object = SpawnObject(name, true, folder);
    Type* shot = object ? object->Get<Type>() : nullptr;
    if (object && !shot) {
        LogError(PathInFolder(name, folder) + " lacks the requested projectile component");
        // The caller gets null and could never return the object itself.
        ReturnObject(object);
    }
    return shot;
}

Bullet* Pooling::SpawnBullet(std::string_view name, std::string_view extraFolder) {
    // `extraFolder` needs its own trailing slash. The path still starts with the bullets folder,
    // so Configure treats these as bullets too.
    return SpawnShot<Bullet>(name, "Bullets/" + std::string(extraFolder));
}

Flare* Pooling::SpawnFlare(std::string_view name) { return SpawnShot<Flare>(name, "Flares/"); }

// Returning

void Pooling::ReturnBullet(Bullet* bullet, float delayTime) {
    if (bullet) ReturnObject(bullet->GetNode(), delayTime);
}

void Pooling::ReturnFlare(Flare* flare, float delayTime) {
    if (flare) ReturnObject(flare->GetNode(), delayTime);
}
