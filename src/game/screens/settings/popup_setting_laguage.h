#pragma once

#include "game/ui/singleton_layer.h"
#include "platform/graphics/text.h"
#include "platform/ui/toggle.h"

// The language list, each shown in its own language. A tap relocalizes all text at once.
class PopupSettingLaguage : public SingletonLayer<PopupSettingLaguage> {
public:
    void ChangeStatus_OnClick(int id);   // a LanguageSetting
    void Done_OnClick();

    void OnCreate() override;
    bool OnBack() override;

private:
    std::vector<Toggle*> listToggle;   // in the order of LanguageSetting
    METHODS(Done_OnClick)
    PROPERTIES(SingletonLayer, listToggle)
};
