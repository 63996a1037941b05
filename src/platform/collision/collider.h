#pragma once

#include "platform/collision/shape.h"
#include "platform/scene/node.h"

namespace engine {

// A trigger shape for contacts and queries. The node's layer decides what it collides with (Data/layers.json), and its
// tag tells others what it is. There is no physical response: contacts are only reported, to every component of both
// nodes.
class Collider : public Component {
public:
    Vec2 at;   // centre, in local space

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    virtual Shape WorldShape() const { return {}; }

private:
    friend class Contacts;

    virtual bool IsGroup() const { return false; }
    // The collider that contacts are reported for: its group if it has one, otherwise itself.
    Collider* Owner() { return group ? group.Get() : this; }

    Ref<Collider> group;
    uint32_t index = 0;    // 1-based, in the list of enabled colliders
    uint32_t id = 0;       // new each time it is enabled; 0 while pending
    Vec2 previousCenter;   // at the end of the last physics step
    PROPERTIES(Component, at)
};

// A circle. "Circle": {"radius": 0.3}
class CircleCollider : public Collider {
public:
    float radius = 0.5f;

    Shape WorldShape() const override;
    PROPERTIES(Collider, radius)
};

// A box that rotates with its node. "Box": {"size": [0.8, 0.7]}
class BoxCollider : public Collider {
public:
    Vec2 size{1, 1};

    Shape WorldShape() const override;
    PROPERTIES(Collider, size)
};

// Combines all colliders on this node and its descendants into one, with this node's layer and tag. Their contacts are
// reported once, on this node. "ColliderGroup": {}
class ColliderGroup : public Collider {
    bool IsGroup() const override { return true; }
    PROPERTIES(Collider)
};

}   // namespace engine
