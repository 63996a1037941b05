#pragma once

#include "game/data/reward.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

// Gives its sprite the background of an item's rarity.
class ChangeSlotColor : public Component {
public:
    void UpdateImageSlotItem(ITEM_NAME item);

    void Start() override { UpdateImageSlotItem(item_name); }

private:
    ITEM_NAME item_name = ITEM_NAME::GOLD_SMALL_AMOUNT;
    PROPERTIES(Component, item_name)
};

// Shows a reward anywhere: rarity, icon, amount, a mark on pieces and a tick once received. Its prefab is
// "UI/Menu/RewardCell".
class RewardCell : public Component {
public:
    // Replaces the children of `row` with a cell for each reward.
    static std::vector<RewardCell*> Fill(Node& row, std::span<const UIReward> rewards);

    void Show(ITEM_NAME item, float amount, bool isReceived = false);   // an amount of 0 is hidden
    // For goods: "x3" or "5,000", on the reward's own background if it has one.
    void Show(const UIReward& reward);
    void SetAmount(float amount);
    void SetAmountText(std::string text) { amountText->text = std::move(text); }
    void ShowTooltip();
    ITEM_NAME Item() const { return item; }

private:
    ITEM_NAME item = ITEM_NAME::NONE_ITEM;
    Sprite *background = nullptr, *icon = nullptr;
    Text* amountText = nullptr;
    Node *pieceMark = nullptr, *tick = nullptr;
    float tooltipTime = 1.5f;   // s
    METHODS(ShowTooltip)
    PROPERTIES(Component, background, icon, amountText, pieceMark, tick, tooltipTime)
};
