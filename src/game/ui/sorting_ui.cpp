#include "game/ui/sorting_ui.h"

#include "platform/graphics/group.h"

constexpr int highestOrder = 100;

void SortingUI::SetHighestSorting() { GetNode()->GetOrAdd<Group>()->order = highestOrder; }

void SortingUI::SetNormal() {
    if (auto* group = GetNode()->Get<Group>()) group->order = 0;
}

COMPONENT(SortingUI)   // dormant
