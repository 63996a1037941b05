#pragma once

#include "platform/scene/node.h"

// A popup during which the battle stands still and its effects are silent. The battle goes on as soon as it closes,
// while it still fades.
class PausingPopup : public Component {
public:
    void Open();
    void Close();
    bool IsOpen() const { return isOpen; }

    void Disabled() override { GoOn(); }

private:
    void GoOn();

    bool isOpen = false;
    AUTHORED(Component)
};
