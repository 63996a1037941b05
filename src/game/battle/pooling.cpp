#include "game/battle/pooling.h"

#include "game/battle/player/flare.h"
#include "game/battle/pooled.h"
#include "game/battle/projectiles/bullet.h"
#include "game/battle/projectiles/stray_shot.h"
#include "platform/base/log.h"
#include "platform/io/resources.h"

COMPONENT(Pooling)

namespace {

// Off screen and out of collision range.
constexpr Vec2 aboveScreen{0, 15};

Node* FirstIdle(const Node& container) {
    for (size_t index = 0; index < container.ChildCount(); ++index) {
        if (!container.Child(index)->IsPendingDestroy()) return container.Child(index);
    }
    return nullptr;
}

int CountIdle(const Node& container) {
    int count = 0;
    for (size_t index = 0; index < container.ChildCount(); ++index)
        count += !container.Child(index)->IsPendingDestroy();
    return count;
}

}   // namespace

Pooling& Pooling::Instance() {
    if (!instance) Node::Create("Pooling")->Add<Pooling>();
    return *instance;
}

void Pooling::OnCreate() {
    instance = this;
    GetNode()->SetWorldPosition(aboveScreen);
}

// Spawning

Pooling::Bucket* Pooling::FindBucket(std::string_view name, std::string_view folder) {
    std::string path = "Prefabs/" + std::string(folder) + std::string(name), key = FoldCase(path);
    auto found = buckets.find(key);
    if (found != buckets.end()) return &found->second;
    const Prefab* prefab = Prefab::Load(path);
    if (!prefab) return nullptr;
    std::string prefabName = path.substr(path.rfind('/') + 1);
    Node* container = Node::Create(prefabName, GetNode());
    container->SetActive(false);
    bool isBullet = key.starts_with("prefabs/bullets/"), isFlare = key.starts_with("prefabs/flares/");
    bool isEffect = key.starts_with("prefabs/effects/");
    return &buckets.emplace(key, Bucket{prefab, container, isBullet || isFlare, isBullet || isEffect}).first->second;
}

Node* Pooling::CreateInstance(const Bucket& bucket, const std::function<void(Node&)>& prepare) {
    Node* object = bucket.prefab->Instantiate(bucket.container);
    object->name = bucket.container->name;
    if (bucket.canStray) object->Add<StrayShot>();
    auto* pooled = object->Add<Pooled>();
    pooled->container = bucket.container;
    pooled->returnsOnDisable = bucket.returnsOnDisable;
    object->CreateComponents();
    if (prepare) prepare(*object);
    object->SetActive(false);
    pooled->RecordParts(object, 0);
    return object;
}

// Returns the object inactive, so that it can be positioned before it is drawn or collides.
Node* Pooling::Acquire(std::string_view name, std::string_view folder) {
    Bucket* bucket = FindBucket(name, folder);
    if (!bucket) return nullptr;
    Node* object = FirstIdle(*bucket->container);
    if (!object) object = CreateInstance(*bucket);
    auto* pooled = object->Get<Pooled>();
    pooled->inPool = false;
    object->SetParent(nullptr, Node::Keep::Local);
    object->SetLocalPosition(aboveScreen);
    object->SetLocalRotation(pooled->parts.front().rotation);
    object->SetLocalScale(pooled->parts.front().scale);
    object->NotifySpawn();
    return object;
}

Node* Pooling::SpawnObject(std::string_view name, bool isEnable, std::string_view folder) {
    Node* object = Acquire(name, folder);
    if (object) object->SetActive(isEnable);
    return object;
}

Node* Pooling::SpawnObject(std::string_view name, Vec2 position, float rotation, bool isEnable,
                           std::string_view folder) {
    Node* object = Acquire(name, folder);
    if (!object) return nullptr;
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
        LogError("Prefabs/" + std::string(folder) + std::string(name) + " lacks the requested projectile component");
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
        StartCoroutine(ReturnLater(object, delayTime));
    } else if (auto* pooled = object->Get<Pooled>()) {
        pooled->ReturnToPool();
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

Coroutine Pooling::ReturnLater(Ref<Node> object, float delayTime) {
    co_await RealSeconds(delayTime);
    ReturnObject(object);
}

void Pooling::LateUpdate() {
    for (Pooled* pooled : std::exchange(deactivated, {})) {
        if (pooled && !pooled->GetNode()->IsActive()) pooled->ReturnToPool();
    }
}

// Pool size

int Pooling::ObjectCount(std::string_view name) const {
    int count = 0;
    for (const auto& [path, bucket] : buckets) {
        if (FoldCase(bucket.container->name) == FoldCase(name)) count += CountIdle(*bucket.container);
    }
    return count;
}

void Pooling::ReleseObject(std::string_view name, int count) {
    if (count >= ObjectCount(name)) return;
    for (const auto& [path, bucket] : buckets) {
        if (FoldCase(bucket.container->name) != FoldCase(name)) continue;
        for (size_t index = bucket.container->ChildCount(); index-- > 0 && count > 0;) {
            Node* object = bucket.container->Child(index);
            if (object->IsPendingDestroy()) continue;
            object->Destroy();
            --count;
        }
    }
}

void Pooling::Prewarm(std::string_view name, std::string_view folder, int count,
                      const std::function<void(Node&)>& prepare) {
    Bucket* bucket = FindBucket(name, folder);
    if (!bucket) return;
    int missing = count - CountIdle(*bucket->container);
    for (int index = 0; index < missing; ++index) CreateInstance(*bucket, prepare);
    if (missing < 0) ReleseObject(name, -missing);
}
