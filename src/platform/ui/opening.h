#pragma once

#include "platform/scene/tween.h"

namespace engine {

// Lets a popup come up whenever it is switched on, and go again: the frame grows, the whole fades. Real time, since
// popups pause the battle.
class Opening : public Component {
public:
    // Fades away, then switches its node off or destroys it.
    enum class Then : uint8_t { SwitchOff, Destroy };
    void Close(Then then = Then::SwitchOff, std::function<void()> after = {});
    void Hide() { Close(); }
    void Remove() { Close(Then::Destroy); }
    bool IsClosing() const { return isClosing; }

    void Enabled() override;

private:
    Node* frame = nullptr;   // grows; the rest only fades
    bool isClosing = false;
    CALLED(Hide, Remove)
    AUTHORED(Component, frame)
};

}   // namespace engine
