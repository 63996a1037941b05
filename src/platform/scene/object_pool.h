#pragma once

#include <map>

#include "platform/scene/pooled.h"
#include "platform/scene/prefab.h"

namespace engine {

// Reuses prefab instances. Idle ones are kept below the pool's node and are destroyed with it.
//
// Returning an object invalidates its Refs and stops its coroutines, delayed calls and tweens, so a late second return
// does nothing. State that must be fresh for each use belongs in one struct that Component::OnSpawn resets.
class ObjectPool : public Component {
public:
    // Returns an instance at the pool's position, inactive so that it can be set up before it is drawn or collides.
    // Logs an error and returns null if there is no such prefab.
    Node* Acquire(std::string_view path);
    // Returns an object to its own pool, or destroys it if it has none. The delay is in real-time seconds. Null is
    // ignored.
    void Release(Node* object, float delay = 0);

    // Grows or shrinks the pool to `count` idle instances. `prepare` is called once on each new one.
    void Reserve(std::string_view path, int count, const std::function<void(Node&)>& prepare = {});
    // These two take a prefab's name without its folder.
    int IdleCount(std::string_view name) const;
    // Destroys `count` idle instances, unless that would leave none.
    void Shrink(std::string_view name, int count);

    void LateUpdate() override;

protected:
    // Called for each new instance before its OnCreate, with the prefab's path in lower case.
    virtual void Configure(Pooled&, std::string_view) {}

private:
    friend class Pooled;

    // The instances of one prefab.
    struct Bucket {
        std::string path;   // lower case
        const Prefab* prefab;
        Node* container;   // parent of the idle instances; never active
    };
    Bucket* FindBucket(std::string_view path);
    Node* CreateInstance(const Bucket& bucket, const std::function<void(Node&)>& prepare = {});
    Coroutine ReleaseLater(Ref<Node> object, float delay);

    std::map<std::string, Bucket> buckets;   // by path
    std::vector<Ref<Pooled>> deactivated;    // deactivated themselves this frame
    PROPERTIES(Component)
};

}   // namespace engine
