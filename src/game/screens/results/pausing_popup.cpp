#include "game/screens/results/pausing_popup.h"

#include "game/core/sound_manager.h"
#include "platform/ui/fading_group.h"
#include "platform/ui/popup_transition.h"

void PausingPopup::Open() {
    // Restart the transition if the popup is still fading out.
    if (!isOpen) GetNode()->SetActive(false);
    isOpen = true;
    GetNode()->SetActive(true);
    GetNode()->GetOrAdd<FadingGroup>()->blocksTouches = true;
    Time::SetScale(0);
    SoundManager::Instance().MuteSound(false);
}

void PausingPopup::Close() {
    Resume();
    GetNode()->Get<PopupTransition>()->Close();
    GetNode()->GetOrAdd<FadingGroup>()->blocksTouches = false;   // the next touch already steers
}

void PausingPopup::Resume() {
    if (!std::exchange(isOpen, false)) return;
    Time::SetScale(1);
    SoundManager::Instance().MuteSound(true);
}
