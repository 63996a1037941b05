#pragma once

#include "game/screens/rewards/reward_cell.h"
#include "game/ui/dismissible_popup.h"

// The chance of each reward in one draw, read from the table that the draw uses.
class PopupDetailBoxController : public DismissiblePopup<PopupDetailBoxController> {
public:
    static void ShowDetailBox(BOX_TYPE box);

private:
    void Fill(BOX_TYPE box);

    std::vector<Node*> grids;   // common, rare, epic
    Node* focusO = nullptr;
    RewardCell* itemFocus = nullptr;
    Text* focusChance = nullptr;
    Sprite* focusShip = nullptr;
    PROPERTIES(DismissiblePopup, grids, focusO, itemFocus, focusChance, focusShip)
};
