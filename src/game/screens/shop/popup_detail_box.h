#pragma once

#include "game/screens/rewards/reward_cell.h"
#include "game/ui/singleton_layer.h"

// The chance of each reward in one draw, read from the table that the draw uses.
class PopupDetailBoxController : public SingletonLayer<PopupDetailBoxController> {
public:
    static void ShowDetailBox(BOX_TYPE box);

    void CloseDetail_OnClick() { Close(); }
    bool OnBack() override;

private:
    void Fill(BOX_TYPE box);

    std::vector<Node*> grids;   // common, rare, epic
    Node* focusO = nullptr;
    RewardCell* itemFocus = nullptr;
    Text* focusChance = nullptr;
    Sprite* focusShip = nullptr;
    METHODS(CloseDetail_OnClick)
    PROPERTIES(SingletonLayer, grids, focusO, itemFocus, focusChance, focusShip)
};
