#pragma once

#include "game/screens/rewards/reward_cell.h"
#include "game/ui/singleton_layer.h"
#include "platform/ui/button.h"

// The calendar of daily gifts. A collected gift is shown on an overlay, which closes together with the calendar.
class PopupDailyGift : public SingletonLayer<PopupDailyGift> {
public:
    // Returns false if it can't be shown. `onClaimed` runs just before the login quest is removed.
    static bool Open(std::function<void()> onClaimed = {});

    void Claim_OnClick();
    void Close_OnClick();
    bool OnBack() override;

private:
    void LoadContent();

    std::function<void()> actCallBackClaimed;

    Node *calendar = nullptr, *popupOpenGift = nullptr;
    RewardCell* receivedGift = nullptr;
    Button* btnClaim = nullptr;
    METHODS(Claim_OnClick, Close_OnClick)
    PROPERTIES(SingletonLayer, calendar, popupOpenGift, receivedGift, btnClaim)
};
