#pragma once

#include "game/ui/singleton_layer.h"

// The news popup: two images with a caption each.
class PopupAnnounce : public SingletonLayer<PopupAnnounce> {
public:
    void Close_OnClick();
    bool Back() override;

private:
    CALLED(Close_OnClick)
    AUTHORED(SingletonLayer)
};

// Offers to link the player's account, so that progress survives a lost phone.
class PopupConfirmSaveFb : public SingletonLayer<PopupConfirmSaveFb> {
public:
    void BindButton();
    void CloseButton();
    void FaceBookLogin_OnClick();
    bool Back() override;

private:
    CALLED(BindButton, CloseButton)
    AUTHORED(SingletonLayer)
};
