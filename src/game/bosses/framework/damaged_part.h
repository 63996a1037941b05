#pragma once

#include "platform/scene/node.h"

// What shows that a part of a boss or miniboss has broken: cracks, smoke, bare machinery. Hidden until then.
struct DamagedPart {
    Node* damagedParent = nullptr;
    std::vector<Node*> damaged;

    void Show(bool value) const {
        for (Node* look : damaged) look->SetActive(value);
    }
    RECORD(damagedParent, damaged)
};
