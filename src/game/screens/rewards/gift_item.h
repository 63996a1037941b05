#pragma once

#include "game/screens/rewards/change_spine_anim.h"
#include "game/screens/rewards/reward_cell.h"

// A gift that is first a question mark, then shows itself, and rises and fades when collected. It only shows the gift;
// its owner grants it. Its prefab is "UI/Menu/GiftItem".
class GiftItem : public Component {
public:
    // Adds a cell for each gift to `container`. They are revealed one after another.
    static std::vector<GiftItem*> Deal(Node& container, std::span<const UIReward> gifts);

    void SetInfo(ITEM_NAME item, int amount) { cell->Show({item, static_cast<float>(amount)}); }
    // Shows the question mark for this long first.
    void SetDelay(float seconds);
    void DoGetAnim();

private:
    Coroutine Reveal();
    void ActiveBox(bool isRevealed);

    ChangeSpineAnim* changeSpineAnim = nullptr;
    RewardCell* cell = nullptr;
    Node* questionMark = nullptr;
    PROPERTIES(Component, changeSpineAnim, cell, questionMark)
};
