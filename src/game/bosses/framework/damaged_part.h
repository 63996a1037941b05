#pragma once

#include "platform/scene/node.h"

// Damage visuals of a boss or miniboss part (cracks, smoke, bare machinery), hidden until the part breaks.
struct DamagedPart {
    Node* damagedParent = nullptr;
    std::vector<Node*> damaged;

    void Show(bool value) const {
        for (Node* visual : damaged) visual->SetActive(value);
    }
    RECORD(damagedParent, damaged)
};
