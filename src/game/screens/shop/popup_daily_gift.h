#pragma once

#include "game/screens/rewards/reward_cell.h"
#include "game/ui/dismissible_popup.h"
#include "platform/ui/button.h"

// The calendar of daily gifts. A collected gift is shown on an overlay, which closes together with the calendar.
class PopupDailyGift : public DismissiblePopup<PopupDailyGift> {
public:
    // Returns false if it can't be shown. `onClaimed` runs just before the login quest is removed.
    static bool Open(std::function<void()> onClaimed = {});

    void Claim_OnClick();
    void Dismiss() override;

private:
    void LoadContent();

    std::function<void()> actCallBackClaimed;

    Node *calendar = nullptr, *popupOpenGift = nullptr;
    RewardCell* receivedGift = nullptr;
    Button* btnClaim = nullptr;
    METHODS(Claim_OnClick)
    PROPERTIES(DismissiblePopup, calendar, popupOpenGift, receivedGift, btnClaim)
};
