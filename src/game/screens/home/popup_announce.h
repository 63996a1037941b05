#pragma once

#include "game/ui/dismissible_popup.h"
#include "platform/graphics/text.h"

// The news popup: two images with a caption each.
class PopupAnnounce : public DismissiblePopup<PopupAnnounce> {
public:
    void Start() override;

private:
    Text* hardModeText = nullptr;
    PROPERTIES(DismissiblePopup, hardModeText)
};

// Offers to link the player's account, so that progress survives a lost phone.
class PopupConfirmSaveFb : public DismissiblePopup<PopupConfirmSaveFb> {
public:
    void BindButton();

private:
    METHODS(BindButton)
    PROPERTIES(DismissiblePopup)
};
