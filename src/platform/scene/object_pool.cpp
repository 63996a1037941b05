/*
 * Reuses prefab instances instead of creating and destroying them each time. Every prefab path has
 * a bucket with an inactive container node, whose children are the idle instances. Acquire moves
 * one out to the scene root, creating it if none is idle, and Release sends it back through its
 * Pooled component. LateUpdate also returns objects that were merely deactivated.
 */
#include "platform/scene/object_pool.h"

#include "platform/io/resources.h"

namespace engine {

namespace {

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

// Spawning

ObjectPool::Bucket* ObjectPool::FindBucket(std::string_view path) {
    // Paths that differ only in case share a bucket. A prefab that fails to load is not stored, so
    // the next request tries again.
    std::string key = FoldCase(path);
    auto found = buckets.find(key);
    if (found != buckets.end()) return &found->second;
    const Prefab* prefab = Prefab::Load(path);
    if (!prefab) return nullptr;
    Node* container = Node::Create(std::string(path.substr(path.rfind('/') + 1)), GetNode());
    container->SetActive(false);
    return &buckets.emplace(key, Bucket{key, prefab, container}).first->second;
}

Node* ObjectPool::CreateInstance(const Bucket& bucket, const std::function<void(Node&)>& prepare) {
    Node* object = bucket.prefab->Instantiate(bucket.container);
    object->name = bucket.container->name;
    auto* pooled = object->Add<Pooled>();
    pooled->container = bucket.container;
    pooled->pool = this;
    Configure(*pooled, bucket.path);
    // The container is inactive, so components would not be created by activation here; doing it
    // now spares the first Acquire that work.
    object->CreateComponents();
    if (prepare) prepare(*object);
    object->SetActive(false);
    // Comes after `prepare`, so the record is taken from the prepared object.
    pooled->RecordParts(object, 0);
    return object;
}

Node* ObjectPool::Acquire(std::string_view path) {
    Bucket* bucket = FindBucket(path);
    if (!bucket) return nullptr;
    Node* object = FirstIdle(*bucket->container);
    if (!object) object = CreateInstance(*bucket);
    auto* pooled = object->Get<Pooled>();
    pooled->inPool = false;
    object->SetParent(nullptr, Node::Keep::Local);
    object->SetLocalPosition(GetNode()->WorldPosition());
    // Rotation and scale come from the recorded parts, which undoes changes from an earlier use.
    object->SetLocalRotation(pooled->parts.front().rotation);
    object->SetLocalScale(pooled->parts.front().scale);
    object->NotifySpawn();
    return object;
}

// Returning

void ObjectPool::Release(Node* object, float delay) {
    if (!object) return;
    if (delay > 0) StartCoroutine(ReleaseLater(object, delay));
    else if (auto* pooled = object->Get<Pooled>()) pooled->ReturnToPool();
    else object->Destroy();
}

// Holds a Ref because the object may be destroyed during the wait; Release ignores the resulting
// null.
Coroutine ObjectPool::ReleaseLater(Ref<Node> object, float delay) {
    co_await RealSeconds(delay);
    Release(object);
}

void ObjectPool::LateUpdate() {
    // The list is moved out first, so entries added meanwhile wait for the next frame. Objects
    // that were switched on again stay out.
    for (Pooled* pooled : std::exchange(deactivated, {})) {
        if (pooled && !pooled->GetNode()->IsActive()) pooled->ReturnToPool();
    }
}

// Pool size

int ObjectPool::IdleCount(std::string_view name) const {
    int count = 0;
    for (const auto& [path, bucket] : buckets) {
        if (FoldCase(bucket.container->name) == FoldCase(name)) count += CountIdle(*bucket.container);
    }
    return count;
}

// Here `count` is the number of objects to destroy, not the number to keep.
void ObjectPool::Shrink(std::string_view name, int count) {
    if (count >= IdleCount(name)) return;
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

void ObjectPool::Reserve(std::string_view path, int count, const std::function<void(Node&)>& prepare) {
    Bucket* bucket = FindBucket(path);
    if (!bucket) return;
    // With 8 idle objects and a count of 5, missing is -3 and Shrink is asked to destroy 3.
    int missing = count - CountIdle(*bucket->container);
    for (int index = 0; index < missing; ++index) CreateInstance(*bucket, prepare);
    if (missing < 0) Shrink(bucket->container->name, -missing);
}

}   // namespace engine
