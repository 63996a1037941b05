#pragma once

#include "game/data/names.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/services/analytics/analytic_data_collector.h"

// A reward of a battle. A rewarded video can increase gold.
class RewardVictory : public Component {
public:
    void SetContent(ITEM_NAME reward, float sumVal);
    void BonusGold(bool isX2);   // grants 100% or 50% extra and counts the amount up
    bool IsGold() const { return cell->Item() == ITEM_NAME::GOLD_SMALL_AMOUNT; }

private:
    Coroutine ShowEffDoubleGold(float goldTarget);

    float goldReward = 0;
    Node* fxDoubleGold = nullptr;
    RewardCell* cell = nullptr;
    PROPERTIES(Component, fxDoubleGold, cell)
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
