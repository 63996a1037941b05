#pragma once

#include "game/ui/singleton_layer.h"

// The news: two pictures with a line each.
class PopupAnnounce : public SingletonLayer<PopupAnnounce> {
public:
    void Close_OnClick();
    bool Back() override;

private:
    CALLED(Close_OnClick)
    AUTHORED(SingletonLayer)
};

// Offers to bind the player's account, so that a lost phone loses no ships.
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
