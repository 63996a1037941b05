#pragma once

#include "game/core/localized_text.h"
#include "game/screens/home/tab_screen.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/screens/shop/box_widgets.h"
#include "platform/ui/button.h"
#include "platform/ui/scroll_view.h"

// The loot tab: nine boxes to swipe through, opened one or five at a time.
class LootBoxController : public TabScreen<LootBoxController> {
public:
    void SelectBox_OnClick(int index);
    void NextBox_OnClick() { SelectBox_OnClick(static_cast<int>(curBoxType) + 1); }
    void PreBox_OnClick() { SelectBox_OnClick(static_cast<int>(curBoxType) - 1); }
    void OpenBoxes(int count);
    void OpenBoxWatchAds_OnClick();
    void ShowDetail_OnClick();

    void OnCreate() override;
    void OnEnable() override;
    void Update() override;
    void OnDisable() override;

private:
    void ShowShip();
    void UpdateButtons();
    void ReportOffer();

    BOX_TYPE curBoxType = BOX_TYPE::CLASSIC_BOX;

    PagedView* swipeBox = nullptr;
    Sprite *stand = nullptr, *imgEpicFocus = nullptr;
    Localization::LocalizedText* hint = nullptr;
    Node *questionMark = nullptr, *btnNextBox = nullptr, *btnPreBox = nullptr;
    RewardCell* itemFocus = nullptr;
    Text *txt_box_name = nullptr, *txt_remain_free_time = nullptr;
    OpenBoxButton *btnOpen1Box = nullptr, *btnOpen5Box = nullptr;
    Node* btnWatchAds = nullptr;
    METHODS(NextBox_OnClick, PreBox_OnClick, OpenBoxes, OpenBoxWatchAds_OnClick, ShowDetail_OnClick)
    PROPERTIES(TabScreen, swipeBox, stand, imgEpicFocus, questionMark, hint, btnNextBox, btnPreBox, itemFocus,
               txt_box_name, txt_remain_free_time, btnOpen1Box, btnOpen5Box, btnWatchAds)
};
