#include "game/battle/pooled.h"

#include "game/battle/pooling.h"

COMPONENT(Pooled)

void Pooled::GoHome() {
    Node* node = GetNode();
    if (node->IsDoomed() || std::exchange(waiting, true)) return;
    // What was put on it from the pool has a home of its own.
    for (Pooled* guest : node->AllBelow<Pooled>()) guest->GoHome();
    CallPartsHome();
    node->SetActive(false);
    bool isWhole = IsWhole();
    node->EndUse();
    if (!isWhole) return node->Destroy();
    for (Part& part : parts) part.alive = part.node;
    node->SetParent(home, Node::Keep::Local);
    node->SetPlace({});
}

void Pooled::Remember(Node* node, size_t parent) {
    size_t own = parts.size();
    parts.push_back({node, node, parent, node->SiblingIndex(), node->Place(), node->Scale(), node->Turn()});
    for (size_t index = 0; index < node->ChildCount(); ++index) Remember(node->Child(index), own);
}

// A thrown claw, a head that hangs elsewhere: back to their place, as they were made.
void Pooled::CallPartsHome() {
    for (size_t index = 1; index < parts.size(); ++index) {
        const Part& part = parts[index];
        const Part& parent = parts[part.parent];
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
    bool isOff = !GetNode()->IsActive() && !GetNode()->IsDoomed();   // by itself, not with a parent or the scene
    if (isOff && goesHomeWhenOff && !waiting) Pooling::Instance().switchedOff.push_back(this);
}
