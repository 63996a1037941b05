#pragma once

#include "platform/graphics/text.h"

// One of a level's three star conditions: its sign, its words, and a count where it has one.
class Objective : public Component {
public:
    enum class State { Open, Failed, Done };
    void Show(State state, const std::string& counted = {});
    State Shown() const { return state; }

private:
    State state = State::Open;
    std::vector<Node*> signs;   // by state
    Text *text = nullptr, *count = nullptr;
    AUTHORED(Component, signs, text, count)
};
