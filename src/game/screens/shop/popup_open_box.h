#pragma once

#include "game/data/reward.h"
#include "game/screens/shop/box_widgets.h"
#include "game/ui/singleton_layer.h"
#include "platform/ui/fading_group.h"

// The opening of one box or five: they rattle, burst open and throw out their rewards, which are already granted. After
// a second, a tap skips to the end.
class PopupOpenBox : public SingletonLayer<PopupOpenBox> {
public:
    // `openMore` is called with a number of boxes, after this popup has closed.
    static void Open(const std::vector<UIReward>& rewards, BOX_TYPE box, std::function<void(int count)> openMore);

    void SetEndAni();   // skips
    void SetEnableClosePopup();
    void OpenAnother_OnClick(int count);
    void ClosePopup_OnClick();
    bool OnBack() override;

private:
    void SetContentOpenBox(const std::vector<UIReward>& rewards);
    Coroutine PlayOpening();
    void Burst();
    void Reveal(Node& slot);
    void ShowButtons();

    BOX_TYPE boxType = BOX_TYPE::CLASSIC_BOX;
    bool isFive = false, canSkip = false;
    std::function<void(int)> actOpenNext;
    CoroutineHandle opening;

    Node *stage = nullptr, *loot = nullptr, *charging = nullptr, *opened = nullptr, *g_button = nullptr;
    std::vector<BoxView*> boxes;   // the first is in the middle
    Visual *light = nullptr, *flash = nullptr;
    OpenBoxButton *btnOpen1Box = nullptr, *btnOpen5Box = nullptr;
    Text* txt_crystal = nullptr;
    METHODS(SetEndAni, OpenAnother_OnClick, ClosePopup_OnClick)
    PROPERTIES(SingletonLayer, stage, loot, charging, opened, g_button, boxes, light, flash, btnOpen1Box, btnOpen5Box,
               txt_crystal)
};
