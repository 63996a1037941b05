#pragma once

#include "platform/graphics/text.h"

// One of a level's three star conditions: an icon, a description and an optional count.
class Objective : public Component {
public:
    enum class State { Open, Failed, Done };
    void Show(State state, const std::string& countText = {});
    State CurrentState() const { return state; }

private:
    State state = State::Open;
    std::vector<Node*> icons;   // indexed by State
    Text *text = nullptr, *count = nullptr;
    PROPERTIES(Component, icons, text, count)
};
