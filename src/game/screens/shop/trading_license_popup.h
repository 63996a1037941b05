#pragma once

#include "game/screens/rewards/reward_cell.h"
#include "game/ui/dismissible_popup.h"

// Hands out what the trading licence owes. Closing it leaves the days owed.
class TradingLicensePopup : public DismissiblePopup<TradingLicensePopup> {
public:
    void Claim_OnClick();
    void Dismiss() override;

    void OnEnable() override;

private:
    std::vector<RewardCell*> cells;

    Node* goods = nullptr;
    METHODS(Claim_OnClick)
    PROPERTIES(DismissiblePopup, goods)
};
