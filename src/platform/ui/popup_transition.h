#pragma once

#include "platform/scene/tween.h"

namespace engine {

// Animates a popup in whenever it is activated, and out on Close: the frame scales and everything fades. Runs in real
// time because popups pause the battle.
class PopupTransition : public Component {
public:
    // Fades out, then deactivates or destroys the node. Reactivating the popup before then cancels the close.
    enum class CloseAction : uint8_t { Deactivate, Destroy };
    void Close(CloseAction action = CloseAction::Deactivate, std::function<void()> onClosed = {});
    void Hide() { Close(); }
    void Remove() { Close(CloseAction::Destroy); }
    bool IsClosing() const { return isClosing; }

    void OnEnable() override;

private:
    Optional<Node*> frame;   // scales; the rest only fades
    bool isClosing = false;
    Tween fadeOut, shrink;
    METHODS(Hide, Remove)
    PROPERTIES(Component, frame)
};

}   // namespace engine
