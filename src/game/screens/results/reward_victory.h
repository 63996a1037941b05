#pragma once

#include "game/data/names.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"

// A reward cell: icon, rarity and amount. A rewarded video can increase gold.
class RewardVictory : public Component {
public:
    void SetContent(ITEM_NAME reward, float sumVal);
    void BonusGold(bool isX2);   // grants 100% or 50% extra and counts the amount up
    bool IsGold() const { return item == ITEM_NAME::GOLD_SMALL_AMOUNT; }

private:
    Coroutine ShowEffDoubleGold(float goldTarget);
    void ShowAmount(float amount);

    ITEM_NAME item = ITEM_NAME::NONE_ITEM;
    float goldReward = 0;
    Node* fxDoubleGold = nullptr;
    Sprite *img_Slot = nullptr, *img_Content = nullptr;
    Text* lb_Sumvalue = nullptr;
    PROPERTIES(Component, fxDoubleGold, img_Slot, img_Content, lb_Sumvalue)
};

// A row of reward cells.
class RewardList : public Component {
public:
    void Clear();
    void SetAReward(ITEM_NAME item, float amount, Earn_gold source);   // also grants the reward
    void BonusGold(bool isX2);

private:
    std::vector<RewardVictory*> rewards;
    PROPERTIES(Component)
};
