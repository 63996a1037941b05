#pragma once

#include "game/ui/singleton_layer.h"

// The news popup: two images with a caption each.
class PopupAnnounce : public SingletonLayer<PopupAnnounce> {
public:
    void Close_OnClick();
    bool OnBack() override;
    void Start() override;

private:
    Text* hardModeText = nullptr;
    METHODS(Close_OnClick)
    PROPERTIES(SingletonLayer, hardModeText)
};

// Offers to link the player's account, so that progress survives a lost phone.
class PopupConfirmSaveFb : public SingletonLayer<PopupConfirmSaveFb> {
public:
    void BindButton();
    void CloseButton();
    void FaceBookLogin_OnClick();
    bool OnBack() override;

private:
    METHODS(BindButton, CloseButton)
    PROPERTIES(SingletonLayer)
};
