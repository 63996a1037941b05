#pragma once

#include "platform/graphics/text.h"

// After a won level, reminds the player of one quest that can be claimed.
class QuestInGame : public Component {
public:
    bool SetContent();   // false if there is nothing to show

private:
    Text* questRequire = nullptr;
    PROPERTIES(Component, questRequire)
};
