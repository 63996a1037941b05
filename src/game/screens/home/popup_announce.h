#pragma once

#include "game/core/localized_text.h"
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

// Offers to link the player's account, so that progress survives a lost device. It says so if there is no server, or no
// connection to it.
class PopupConfirmSaveFb : public DismissiblePopup<PopupConfirmSaveFb> {
public:
    void BindButton();
    void Update() override;

private:
    Localization::LocalizedText* question = nullptr;
    Node* newDevice = nullptr;   // the picture of the ships' move to it
    Node *link = nullptr, *close = nullptr;
    METHODS(BindButton)
    PROPERTIES(DismissiblePopup, question, newDevice, link, close)
};
