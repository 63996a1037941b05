#pragma once

#include "game/screens/rewards/reward_cell.h"
#include "game/ui/singleton_layer.h"

// Hands out what the trading licence owes. Closing it leaves the days owed.
class TradingLicensePopup : public SingletonLayer<TradingLicensePopup> {
public:
    static void Open() { GetInstance()->Show(LAYER_TYPE::POPUP); }

    void Claim_OnClick();
    void Close_OnClick();

    void OnEnable() override;
    bool OnBack() override;

private:
    std::vector<RewardCell*> cells;

    Node* goods = nullptr;
    METHODS(Claim_OnClick, Close_OnClick)
    PROPERTIES(SingletonLayer, goods)
};
