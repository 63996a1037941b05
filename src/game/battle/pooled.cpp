/*
 * Records the node tree of a pooled object and puts it back together when the object goes home. An
 * object that has lost a part is destroyed instead of being reused.
 */
#include "game/battle/pooled.h"

#include "game/battle/pooling.h"

COMPONENT(Pooled)

void Pooled::GoHome() {
    Node* node = GetNode();
    // Setting `waiting` first makes any nested call stop here, and keeps the deactivation below
    // from queueing the object again.
    if (node->IsDoomed() || std::exchange(waiting, true)) return;
    // Attached pooled objects return to their own pools.
    for (Pooled* attached : node->AllBelow<Pooled>()) attached->GoHome();
    CallPartsHome();
    node->SetActive(false);
    bool intact = IsWhole();
    node->EndUse();
    if (!intact) return node->Destroy();
    for (Part& part : parts) part.alive = part.node;
    node->SetParent(home, Node::Keep::Local);
    node->SetPlace({});
}

// Depth first, so a parent always precedes its children. A root with children A and C, where A
// holds B, gives root 0, A 1, B 2, C 3, with B's parent 1.
void Pooled::Remember(Node* node, size_t parent) {
    size_t ownIndex = parts.size();
    parts.push_back({node, node, parent, node->SiblingIndex(), node->Place(), node->Scale(), node->Turn()});
    for (size_t index = 0; index < node->ChildCount(); ++index) Remember(node->Child(index), ownIndex);
}

// Reattaches children that were reparented (a thrown claw, say) and restores their original transforms.
void Pooled::CallPartsHome() {
    for (size_t index = 1; index < parts.size(); ++index) {
        const Part& part = parts[index];
        const Part& parent = parts[part.parent];
        // A part still under its own parent is skipped entirely, so changes to its transform are
        // not undone here.
        if (!part.alive || !parent.alive || part.node->Parent() == parent.node) continue;
        part.node->SetParent(parent.node, Node::Keep::Local);
        part.node->SetSiblingIndex(part.index);
        part.node->SetPlace(part.place);
        part.node->SetTurn(part.turn);
        part.node->SetScale(part.scale);
    }
}

bool Pooled::IsWhole() const {
    return std::all_of(parts.begin(), parts.end(), [](const Part& part) { return part.alive != nullptr; });
}

void Pooled::Disabled() {
    bool deactivated =
        !GetNode()->IsActive() && !GetNode()->IsDoomed();   // deactivated directly, not through a parent or the scene
    if (deactivated && goesHomeWhenOff && !waiting) Pooling::Instance().switchedOff.push_back(this);
}
