#pragma once

#include "game/screens/results/reward_victory.h"
#include "platform/ui/button.h"

// The button that increases a battle's gold for a rewarded video.
class GoldOffer : public Component {
public:
    std::function<void()> onTaken;   // after the button is hidden, so that the popup can close the gap

    void Show(int level, bool isDouble);   // otherwise the video adds 50%
    void DoubleGold_OnClick();

private:
    int level = 0;   // for analytics
    bool isDouble = true;
    bool isWatchedAds = false;   // also true while the video plays

    RewardList* rewards = nullptr;
    METHODS(DoubleGold_OnClick)
    PROPERTIES(Component, rewards)
};
