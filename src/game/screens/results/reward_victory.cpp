#include "game/screens/results/reward_victory.h"

#include "game/session/ui_player_infor.h"

COMPONENT(RewardVictory)
COMPONENT(RewardList)

namespace {

constexpr float doubleDelay = 0.8f, countInterval = 0.1f;   // s
constexpr float countStep = 100;

}   // namespace

void RewardVictory::SetContent(ITEM_NAME reward, float sumVal) {
    goldReward = sumVal;
    cell->Show(reward, sumVal);
}

void RewardVictory::BonusGold(bool isX2) {
    float bonus = isX2 ? goldReward : std::trunc(goldReward / 2);   // whole, so that the cell shows what was paid
    UIPlayerInfor::Instance()->AddGold(bonus, false);
    if (isX2) AnalyticDataCollector::EarnGold(Earn_gold::bonus, static_cast<int>(bonus));
    StartCoroutine(ShowEffDoubleGold(goldReward + bonus));
}

Coroutine RewardVictory::ShowEffDoubleGold(float goldTarget) {
    co_await Seconds(doubleDelay);
    fxDoubleGold->SetActive(true);
    TweenLocalScale(GetNode(), 1.15f, 0.12f, {.loops = 2, .loop = Loop::PingPong});
    for (float shown = goldReward; shown < goldTarget; co_await Seconds(countInterval)) {
        shown = std::min(shown + countStep, goldTarget);
        cell->SetAmount(shown);
    }
}

void RewardList::Clear() {
    for (RewardVictory* reward : std::exchange(rewards, {})) reward->GetNode()->Destroy();
}

void RewardList::SetAReward(ITEM_NAME item, float amount, Earn_gold source) {
    auto* cell = Instantiate("UI/Battle/Reward", GetNode())->Get<RewardVictory>();
    cell->SetContent(item, amount);
    rewards.push_back(cell);
    if (cell->IsGold()) AnalyticDataCollector::EarnGold(source, static_cast<int>(amount));
    UIPlayerInfor::Instance()->AddReward(item, static_cast<int>(amount));
}

void RewardList::BonusGold(bool isX2) {
    for (RewardVictory* reward : rewards) {
        if (reward->IsGold()) reward->BonusGold(isX2);
    }
}
