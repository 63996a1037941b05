/*
 * Puts a used object back into its pool with its recorded hierarchy restored. A return reattaches
 * stray parts, deactivates the node and parks it under the pool's container, or destroys it if a
 * part or the pool is gone. An object that deactivates itself is only queued, for the pool to deal
 * with later.
 */
#include "platform/scene/pooled.h"

#include "platform/scene/object_pool.h"

namespace engine {

COMPONENT(Pooled)

void Pooled::ReturnToPool() {
    Node* node = GetNode();
    // The flag is set before anything else happens, so a call that comes back to this object
    // during its return ends here, and OnDisable doesn't queue it again.
    if (node->IsPendingDestroy() || std::exchange(inPool, true)) return;
    // Attached pooled objects return to their own pools.
    for (Pooled* attached : node->GetAllInChildren<Pooled>()) attached->ReturnToPool();
    RestoreParts();
    node->SetActive(false);
    bool intact = IsIntact();
    node->ResetForPool();
    if (!intact || !pool) return node->Destroy();
    // Returning an object invalidates its Refs, so they are taken anew. Otherwise the next return
    // would find the object incomplete and destroy it.
    for (Part& part : parts) part.alive = part.node;
    node->SetParent(container, Node::Keep::Local);
    node->SetLocalPosition({});
}

void Pooled::RecordParts(Node* node, size_t parent) {
    size_t ownIndex = parts.size();
    parts.push_back(
        {node, node, parent, node->SiblingIndex(), node->LocalPosition(), node->LocalScale(), node->LocalRotation()});
    for (size_t index = 0; index < node->ChildCount(); ++index) RecordParts(node->Child(index), ownIndex);
}

// Reattaches children that were reparented (a thrown claw, say) and restores their original transforms.
void Pooled::RestoreParts() {
    // RecordParts lists parents before their children, so a parent is back in place before its own
    // parts are. A part that is still under its original parent keeps its current transform.
    for (size_t index = 1; index < parts.size(); ++index) {
        const Part& part = parts[index];
        const Part& parent = parts[part.parent];
        if (!part.alive || !parent.alive || part.node->Parent() == parent.node) continue;
        part.node->SetParent(parent.node, Node::Keep::Local);
        part.node->SetSiblingIndex(part.index);
        part.node->SetLocalPosition(part.position);
        part.node->SetLocalRotation(part.rotation);
        part.node->SetLocalScale(part.scale);
    }
}

bool Pooled::IsIntact() const {
    return std::all_of(parts.begin(), parts.end(), [](const Part& part) { return part.alive != nullptr; });
}

void Pooled::OnDisable() {
    bool deactivated = !GetNode()->IsActive() &&
                       !GetNode()->IsPendingDestroy();   // deactivated directly, not through a parent or the scene
    if (deactivated && returnsOnDisable && !inPool && pool) pool->deactivated.push_back(this);
}

}   // namespace engine
