#pragma once

#include "platform/graphics/sprite.h"
#include "ui/singleton_layer.h"

// The first screen out of the battle: the chosen ship, and the ways to play.
class UIHomeController : public SingletonLayer<UIHomeController> {
public:
    void OnClickUIHome();
    void Endless_OnClick();
    void OnClickPvP();
    void OnClickSetting();
    void OnClickAnnounce();
    void OnClickSupport();
    bool Back() override;

    void Enabled() override;
    void Started() override;

private:
    void CheckCanSwitchEndless();

    Sprite* img_cur_ship = nullptr;
    Node *btnEndless = nullptr, *btnPvP = nullptr, *img_lock_endless = nullptr;
    CALLED(OnClickUIHome, Endless_OnClick, OnClickPvP, OnClickSetting, OnClickAnnounce, OnClickSupport)
    AUTHORED(SingletonLayer, img_cur_ship, btnEndless, btnPvP, img_lock_endless)
};
