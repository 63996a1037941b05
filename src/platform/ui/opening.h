#pragma once

#include "platform/scene/tween.h"

namespace engine {

// Animates a popup in whenever it is activated, and out on Close: the frame scales and everything fades. Runs in real
// time because popups pause the battle.
class Opening : public Component {
public:
    // Fades out, then deactivates or destroys the node.
    enum class Then : uint8_t { SwitchOff, Destroy };
    void Close(Then action = Then::SwitchOff, std::function<void()> onClosed = {});
    void Hide() { Close(); }
    void Remove() { Close(Then::Destroy); }
    bool IsClosing() const { return isClosing; }

    void Enabled() override;

private:
    Node* frame = nullptr;   // scales; the rest only fades
    bool isClosing = false;
    CALLED(Hide, Remove)
    AUTHORED(Component, frame)
};

}   // namespace engine
