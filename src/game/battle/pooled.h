#pragma once

#include "platform/scene/node.h"

// Links a pooled node to its pool, and records its original hierarchy so that it can be restored on return.
class Pooled : public Component {
public:
    // True while it is in the pool, unused.
    bool IsInPool() const { return inPool; }
    // Every return to the pool goes through here. Does nothing if it is already there.
    void ReturnToPool();

    void OnDisable() override;

private:
    friend class Pooling;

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

    Node* container = nullptr;
    bool inPool = true;
    bool returnsOnDisable = false;   // for bullets and effects, which may just deactivate themselves
    std::vector<Part> parts;         // parts[0] is the root
    PROPERTIES(Component)
};
