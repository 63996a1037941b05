#pragma once

#include "game/ui/dismissible_popup.h"
#include "platform/graphics/text.h"
#include "platform/ui/toggle.h"

// The settings popup: sound, music and control style, plus links to language, gift codes, support and community.
// Changes apply immediately.
class UISettingController : public DismissiblePopup<UISettingController> {
public:
    void SoundOnClick();
    void MusicOnclick();
    void ControlOnclick();
    void ChangeLaguage_OnClick();
    void GiftCodeOnClick();
    void CustomerSupport();
    void FanpageOnClick();
    void CreditsOnClick();
    void Dismiss() override;

    void OnEnable() override;
    void Start() override;

private:
    void LoadSettingPopup();
    void UpdateLocalize();

    int controlStyle = 1, soundOn = 1, musicOn = 1;   // 1 means style A, or on
    Text *versionText = nullptr, *txtSound = nullptr, *txtMusic = nullptr, *txtControl = nullptr;
    Toggle *btSound = nullptr, *btMusic = nullptr;
    Toggle *btControl = nullptr, *btControlB = nullptr;   // the two control styles; exactly one is on
    Node* btCommunity = nullptr;
    Visual *iconSound = nullptr, *iconMusic = nullptr;
    METHODS(SoundOnClick, MusicOnclick, ControlOnclick, ChangeLaguage_OnClick, GiftCodeOnClick, CustomerSupport,
            FanpageOnClick, CreditsOnClick)
    PROPERTIES(DismissiblePopup, versionText, txtSound, txtMusic, txtControl, btSound, btMusic, btControl, btControlB,
               iconSound, iconMusic, btCommunity)
};
