/*
 * Records the local transforms, active flags and collider states below a root when constructed,
 * and writes them back in Restore as often as needed.
 */
#include "game/bosses/framework/hierarchy_state.h"

HierarchyState::HierarchyState(const Node& root) {
    AddChildren(root);
    for (Collider* collider : root.GetAllInChildren<Collider>())
        colliders.emplace_back(collider, collider->IsEnabled());
}

// Recursive, so it covers every depth, inactive nodes included; the root itself isn't recorded,
// and its transform is left to the caller.
void HierarchyState::AddChildren(const Node& parent) {
    for (size_t index = 0; index < parent.ChildCount(); ++index) {
        Node* node = parent.Child(index);
        parts.push_back({node, node->LocalPosition(), node->LocalScale(), node->LocalRotation(), node->IsActive()});
        AddChildren(*node);
    }
}

void HierarchyState::Restore() const {
    for (const Part& part : parts) {
        part.node->SetLocalPosition(part.position);
        part.node->SetLocalRotation(part.rotation);
        part.node->SetLocalScale(part.scale);
        part.node->SetActive(part.isActive);
    }
    for (auto [collider, isEnabled] : colliders) collider->SetEnabled(isEnabled);
}
