#pragma once

#include "platform/scene/node.h"

// Lifts a widget above the rest of its canvas, for example above a tutorial's dimmed backdrop.
class SortingUI : public Component {
public:
    void SetHighestSorting();
    void SetNormal();
    PROPERTIES(Component)
};
