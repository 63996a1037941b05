#pragma once

#include "platform/scene/component.h"

// The in-battle notification for a completed quest. Quests are not implemented yet.
class QuestInGame : public Component {
public:
    bool SetContent() { return false; }   // false if there is nothing to show
    PROPERTIES(Component)
};
