#pragma once

#include "platform/collision/collider.h"

// The transforms, active flags and colliders of a node's descendants at one moment.
class HierarchyState {
public:
    explicit HierarchyState(const Node& root);
    // None of the descendants may have been destroyed. The pool doesn't reuse an object that has lost one.
    void Restore() const;

private:
    struct Part {
        Node* node;
        Vec2 position, scale;
        float rotation;
        bool isActive;
    };
    void AddChildren(const Node& parent);

    std::vector<Part> parts;
    std::vector<std::pair<Collider*, bool>> colliders;   // with their enabled flags
};
