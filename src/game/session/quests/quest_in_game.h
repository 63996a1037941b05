#pragma once

#include "platform/scene/component.h"

// A notice in battle: a quest has been completed in this play. There are no quests yet.
class QuestInGame : public Component {
public:
    bool SetContent() { return false; }   // false if there is nothing to tell
    AUTHORED(Component)
};
