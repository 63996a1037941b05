/*
 * Applies a state to the icons and colors of one objective.
 */
#include "game/battle/hud/objective.h"

COMPONENT(Objective)

namespace {
const Color normalColor{0.957f, 0.973f, 1, 1}, failedColor{1, 0.702f, 0.741f, 1}, doneColor{0.361f, 0.949f, 0.69f, 1};
}

void Objective::Show(State newState, const std::string& countText) {
    state = newState;
    // The icons have to be in the order of State, whose value is the index.
    for (size_t index = 0; index < icons.size(); ++index) icons[index]->SetActive(index == static_cast<size_t>(state));
    text->color = state == State::Failed ? failedColor : normalColor;
    count->text = countText;
    // Done colors only the count; the description stays normal.
    count->color = state == State::Failed ? failedColor : state == State::Done ? doneColor : normalColor;
}
