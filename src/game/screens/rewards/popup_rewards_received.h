#pragma once

#include "game/data/reward.h"
#include "game/ui/dismissible_popup.h"

// Shows goods that the player has just been given.
class PopupRewardsReceived : public DismissiblePopup<PopupRewardsReceived> {
public:
    // Does nothing without rewards.
    static void Open(const std::vector<UIReward>& rewards, int maxInOneRow = 4);

private:
    Node* cells = nullptr;
    PROPERTIES(DismissiblePopup, cells)
};
