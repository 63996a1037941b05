#pragma once

#include "platform/collision/shape.h"
#include "platform/scene/node.h"

namespace engine {

// What can be touched and asked for. The node's layer decides whom it meets (Data/layers.json), its tag says to
// others what it is. Nothing is pushed: contacts are only told of, to every component of both nodes.
class Collider : public Component {
public:
    Vec2 at;   // its middle, within the node

    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

    // Where it is now.
    virtual Shape InWorld() const { return {}; }

private:
    friend class Contacts;

    virtual bool IsGroup() const { return false; }
    // That it is a part of; a group is its own.
    Collider* Whole() { return group ? group.Get() : this; }

    Ref<Collider> group;
    uint32_t seat = 0;     // in the list of all that are on, from 1
    uint32_t number = 0;   // each switching on gives a new one; 0 until it takes part
    Vec2 earlier;          // where it stood when the newest step ended
    AUTHORED(Component, at)
};

// A circle. "Circle": {"radius": 0.3}
class CircleCollider : public Collider {
public:
    float radius = 0.5f;

    Shape InWorld() const override;
    AUTHORED(Collider, radius)
};

// A box that turns with its node. "Box": {"size": [0.8, 0.7]}
class BoxCollider : public Collider {
public:
    Vec2 size{1, 1};

    Shape InWorld() const override;
    AUTHORED(Collider, size)
};

// All circles and boxes on this node and below it count as one collider, with this node's layer and tag:
// their contacts are told here, once. "ColliderGroup": {}
class ColliderGroup : public Collider {
    bool IsGroup() const override { return true; }
    AUTHORED(Collider)
};

}   // namespace engine
