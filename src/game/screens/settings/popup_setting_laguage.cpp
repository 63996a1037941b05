/*
 * Lets the player pick a language from toggles, where a toggle's index in listToggle is also the
 * language id.
 */
#include "game/screens/settings/popup_setting_laguage.h"

#include "game/core/event_dispatcher.h"
#include "game/core/ui_localization.h"
#include "game/ui/screen_preview.h"

void PopupSettingLaguage::OnCreate() {
    DismissiblePopup::OnCreate();
    int current = Localization::LocalizationManager::Instance().GetLanguage();
    for (int id = 0; id < static_cast<int>(listToggle.size()); ++id) {
        Toggle* toggle = listToggle[static_cast<size_t>(id)];
        toggle->Set(id == current);
        // Attached after Set, so that marking the current language can't run the handler.
        toggle->onChange = [this, id](bool) { ChangeStatus_OnClick(id); };
    }
}

void PopupSettingLaguage::ChangeStatus_OnClick(int id) {
    // Also ignores a change reported by the current language's own toggle.
    if (id == Localization::LocalizationManager::Instance().GetLanguage()) return;
    listToggle[static_cast<size_t>(id)]->Set(true);
    UILocalization::SetLanguage(id);
    UILocalization::GetSceneUIText();
    // Posted last, because listeners such as the settings popup fetch their texts again in the new
    // language.
    PostEvent(EventID::CHANGE_LANG);
}

COMPONENT(PopupSettingLaguage)

SCREEN_PREVIEW(.name = "language", .open = PreviewPopup<PopupSettingLaguage>)
