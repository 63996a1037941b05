#pragma once

#include "game/ui/dismissible_popup.h"
#include "platform/graphics/text.h"
#include "platform/ui/toggle.h"

// The language list, each shown in its own language. A tap relocalizes all text at once.
class PopupSettingLaguage : public DismissiblePopup<PopupSettingLaguage> {
public:
    void ChangeStatus_OnClick(int id);   // a LanguageSetting

    void OnCreate() override;

private:
    std::vector<Toggle*> listToggle;   // in the order of LanguageSetting
    PROPERTIES(DismissiblePopup, listToggle)
};
