#pragma once

#include "platform/scene/node.h"

namespace engine {

class ObjectPool;

// Links a pooled node to its pool, and records its original hierarchy so that it can be restored on return.
class Pooled : public Component {
public:
    bool returnsOnDisable = false;   // deactivating the node returns it at the end of the frame

    // True while it is in the pool, unused.
    bool IsInPool() const { return inPool; }
    // Every return to the pool goes through here. Does nothing if it is already there.
    void ReturnToPool();

    void OnDisable() override;

private:
    friend class ObjectPool;

    struct Part {
        Node* node;
        Ref<Node> alive;        // null once the node has been destroyed
        size_t parent, index;   // parent's index in `parts`; sibling index
        Vec2 position, scale;
        float rotation;
    };
    void RecordParts(Node* node, size_t parent);
    void RestoreParts();
    bool IsIntact() const;

    Ref<ObjectPool> pool;
    Node* container = nullptr;
    bool inPool = true;
    std::vector<Part> parts;   // parts[0] is the root
    PROPERTIES(Component)
};

}   // namespace engine
