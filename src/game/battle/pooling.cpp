#include "game/battle/pooling.h"

#include "game/battle/player/flare.h"
#include "game/battle/pooled.h"
#include "game/battle/projectiles/bullet.h"
#include "game/battle/projectiles/stray_shot.h"
#include "platform/base/log.h"
#include "platform/io/resources.h"

COMPONENT(Pooling)

namespace {

// Out of sight and out of collision range.
constexpr Vec2 aboveScreen{0, 15};

Node* FirstIdle(const Node& container) {
    for (size_t index = 0; index < container.ChildCount(); ++index) {
        if (!container.Child(index)->IsDoomed()) return container.Child(index);
    }
    return nullptr;
}

int CountIdle(const Node& container) {
    int count = 0;
    for (size_t index = 0; index < container.ChildCount(); ++index) count += !container.Child(index)->IsDoomed();
    return count;
}

}   // namespace

Pooling& Pooling::Instance() {
    if (!instance) Node::Make("Pooling")->Add<Pooling>();
    return *instance;
}

void Pooling::Created() {
    instance = this;
    GetNode()->SetPosition(aboveScreen);
}

// Spawning

Pooling::Shelf* Pooling::FindShelf(std::string_view name, std::string_view folder) {
    std::string path = "Prefabs/" + std::string(folder) + std::string(name), key = FoldCase(path);
    auto found = shelves.find(key);
    if (found != shelves.end()) return &found->second;
    const Template* prefab = Template::Load(path);
    if (!prefab) return nullptr;
    std::string prefabName = path.substr(path.rfind('/') + 1);
    Node* container = Node::Make(prefabName, GetNode());
    container->SetActive(false);
    bool isBullet = key.starts_with("prefabs/bullets/"), isFlare = key.starts_with("prefabs/flares/");
    bool isEffect = key.starts_with("prefabs/effects/");
    return &shelves.emplace(key, Shelf{prefab, container, isBullet || isFlare, isBullet || isEffect}).first->second;
}

Node* Pooling::Make(const Shelf& bucket, const std::function<void(Node&)>& prepare) {
    Node* object = bucket.made->Copy(bucket.home);
    object->name = bucket.home->name;
    if (bucket.canStray) object->Add<StrayShot>();
    auto* pooled = object->Add<Pooled>();
    pooled->home = bucket.home;
    pooled->goesHomeWhenOff = bucket.returnsWhenOff;
    object->CreateParts();
    if (prepare) prepare(*object);
    object->SetActive(false);
    pooled->Remember(object, 0);
    return object;
}

// Returns the object inactive, so that it can be positioned before it is drawn or collides.
Node* Pooling::Take(std::string_view name, std::string_view folder) {
    Shelf* bucket = FindShelf(name, folder);
    if (!bucket) return nullptr;
    Node* object = FirstIdle(*bucket->home);
    if (!object) object = Make(*bucket);
    auto* pooled = object->Get<Pooled>();
    pooled->waiting = false;
    object->SetParent(nullptr, Node::Keep::Local);
    object->SetPlace(aboveScreen);
    object->SetTurn(pooled->parts.front().turn);
    object->SetScale(pooled->parts.front().scale);
    object->BeginUse();
    return object;
}

Node* Pooling::SpawnObject(std::string_view name, bool isEnable, std::string_view folder) {
    Node* object = Take(name, folder);
    if (object) object->SetActive(isEnable);
    return object;
}

Node* Pooling::SpawnObject(std::string_view name, Vec2 position, float rotation, bool isEnable,
                           std::string_view folder) {
    Node* object = Take(name, folder);
    if (!object) return nullptr;
    object->SetPlace(position);
    object->SetTurn(rotation);
    object->SetActive(isEnable);
    return object;
}

template <class Type>
Type* Pooling::SpawnShot(std::string_view name, std::string_view folder) {
    Node* object = SpawnObject(name, true, folder);
    Type* shot = object ? object->Get<Type>() : nullptr;
    if (object && !shot) {
        LogFault("Prefabs/" + std::string(folder) + std::string(name) + " lacks the requested projectile component");
        ReturnObject(object);
    }
    return shot;
}

Bullet* Pooling::SpawnBullet(std::string_view name, std::string_view extraFolder) {
    return SpawnShot<Bullet>(name, "Bullets/" + std::string(extraFolder));
}

Flare* Pooling::SpawnFlare(std::string_view name) { return SpawnShot<Flare>(name, "Flares/"); }

// Returning

void Pooling::ReturnObject(Node* object, float delayTime) {
    if (!object) return;
    if (delayTime > 0) {
        Start(ReturnLater(object, delayTime));
    } else if (auto* pooled = object->Get<Pooled>()) {
        pooled->GoHome();
    } else {
        object->Destroy();   // not a pooled object
    }
}

void Pooling::ReturnBullet(Bullet* bullet, float delayTime) {
    if (bullet) ReturnObject(bullet->GetNode(), delayTime);
}

void Pooling::ReturnFlare(Flare* flare, float delayTime) {
    if (flare) ReturnObject(flare->GetNode(), delayTime);
}

Routine Pooling::ReturnLater(Ref<Node> object, float delayTime) {
    co_await RealSeconds(delayTime);
    ReturnObject(object);
}

void Pooling::LateFrame() {
    for (Pooled* pooled : std::exchange(switchedOff, {})) {
        if (pooled && !pooled->GetNode()->IsActive()) pooled->GoHome();
    }
}

// Pool size

int Pooling::ObjectCount(std::string_view name) const {
    int count = 0;
    for (const auto& [path, bucket] : shelves) {
        if (FoldCase(bucket.home->name) == FoldCase(name)) count += CountIdle(*bucket.home);
    }
    return count;
}

void Pooling::ReleseObject(std::string_view name, int count) {
    if (count >= ObjectCount(name)) return;
    for (const auto& [path, bucket] : shelves) {
        if (FoldCase(bucket.home->name) != FoldCase(name)) continue;
        for (size_t index = bucket.home->ChildCount(); index-- > 0 && count > 0;) {
            Node* object = bucket.home->Child(index);
            if (object->IsDoomed()) continue;
            object->Destroy();
            --count;
        }
    }
}

void Pooling::Provide(std::string_view name, std::string_view folder, int count,
                      const std::function<void(Node&)>& prepare) {
    Shelf* bucket = FindShelf(name, folder);
    if (!bucket) return;
    int missing = count - CountIdle(*bucket->home);
    for (int index = 0; index < missing; ++index) Make(*bucket, prepare);
    if (missing < 0) ReleseObject(name, -missing);
}
