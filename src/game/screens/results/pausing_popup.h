#pragma once

#include "platform/scene/node.h"

// A popup that pauses the battle and mutes its sound effects. The battle resumes as soon as the popup starts to close.
class PausingPopup : public Component {
public:
    void Open();
    void Close();
    bool IsOpen() const { return isOpen; }

    void OnDisable() override { Resume(); }

private:
    void Resume();

    bool isOpen = false;
    PROPERTIES(Component)
};
