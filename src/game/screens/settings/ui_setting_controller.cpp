/*
 * Holds the three settings as numbers and redraws every label and toggle from them. Each opening
 * reads them from Preferences; each tap flips one, passes it on and calls UpdateLocalize, which
 * also runs after a language change. The buttons for language, gift codes and support dismiss this
 * popup before they open the next one, while credits and the community page leave it open.
 */
#include "game/screens/settings/ui_setting_controller.h"

#include "game/core/app_settings.h"
#include "game/core/event_dispatcher.h"
#include "game/core/sound_manager.h"
#include "game/core/ui_localization.h"
#include "game/screens/settings/create_customer_support.h"
#include "game/screens/settings/credits_controller.h"
#include "game/screens/settings/popup_setting_laguage.h"
#include "game/screens/social/create_gift_code.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/device/api_utils.h"
#include "game/ui/screen_preview.h"
#include "platform/io/preferences.h"

void UISettingController::OnEnable() {
    LoadSettingPopup();
    // Without a page to open, the button is hidden.
    btCommunity->SetActive(!AppSettings::Instance().communityPage.empty());
    AnalyticDataCollector::EnterSetting();
}

void UISettingController::Start() {
    RegisterListener(*this, EventID::CHANGE_LANG, &UISettingController::UpdateLocalize);
}

// Read again on every opening, because the battle can change these too.
void UISettingController::LoadSettingPopup() {
    // A missing entry counts as 1, so a new player starts with style A and with sound and music
    // on.
    controlStyle = Preferences::Get("ControlStyle", 1);
    soundOn = Preferences::Get("SoundOn", 1);
    musicOn = Preferences::Get("MusicOn", 1);
    versionText->text = AppSettings::Instance().version;
    UpdateLocalize();
}

void UISettingController::UpdateLocalize() {
    // The toggle is set from the stored value, so a tap can't leave it out of step with the
    // setting. `name` is a localization key, while `state` is ready to display.
    auto show = [](Toggle* toggle, Text* text, const char* name, bool on, const std::string& state) {
        toggle->Set(on);
        text->text = UILocalization::GetLocalizedValue(name) + " " + state;
    };
    // Only 1 counts as on. Any other stored number is shown as off, and the next tap turns it into
    // 1.
    auto onOrOff = [](int on) { return UILocalization::GetLocalizedValue(on == 1 ? "lbl_on" : "lbl_off"); };
    iconSound->alpha = soundOn == 1 ? 1 : 0.45f;
    iconMusic->alpha = musicOn == 1 ? 1 : 0.45f;
    show(btSound, txtSound, "lbl_toggle_sound", soundOn == 1, onOrOff(soundOn));
    show(btMusic, txtMusic, "lbl_toggle_music", musicOn == 1, onOrOff(musicOn));
    show(btControl, txtControl, "lbl_toggle_control", controlStyle == 1, controlStyle == 1 ? "A" : "B");
    btControlB->Set(controlStyle != 1);
}

void UISettingController::SoundOnClick() {
    soundOn = soundOn == 1 ? 0 : 1;
    // Sound and music states are handed to SoundManager; this class itself writes only the control
    // style to Preferences.
    SoundManager::Instance().SetSoundState(soundOn == 1);
    UpdateLocalize();
}

void UISettingController::MusicOnclick() {
    musicOn = musicOn == 1 ? 0 : 1;
    SoundManager::Instance().SetMusicState(musicOn == 1);
    UpdateLocalize();
}

void UISettingController::ControlOnclick() {
    controlStyle = controlStyle == 1 ? 0 : 1;
    Preferences::Set("ControlStyle", controlStyle);
    Preferences::SaveSoon();
    UpdateLocalize();
}

// The exit is reported here, so code that leaves this popup should call Dismiss and not Close, or
// the visit has no recorded end.
void UISettingController::Dismiss() {
    AnalyticDataCollector::ExitSetting();
    AnalyticsManager::SettingExit();
    Close();
}

void UISettingController::ChangeLaguage_OnClick() {
    Dismiss();
    PopupSettingLaguage::OpenPopup();
}

void UISettingController::GiftCodeOnClick() {
    Dismiss();
    CreateGiftCode::Instance().Init();
}

void UISettingController::CustomerSupport() {
    Dismiss();
    CreateCustomerSupport::Instance().Init();
}

void UISettingController::FanpageOnClick() { APIUtils::MoreGame(AppSettings::Instance().communityPage); }

void UISettingController::CreditsOnClick() { CreditsController::OpenPopup(); }

COMPONENT(UISettingController)

SCREEN_PREVIEW(.name = "settings", .open = PreviewPopup<UISettingController>)
