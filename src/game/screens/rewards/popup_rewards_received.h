#pragma once

#include "game/data/reward.h"
#include "game/ui/singleton_layer.h"

// Shows goods that the player has just been given.
class PopupRewardsReceived : public SingletonLayer<PopupRewardsReceived> {
public:
    // Does nothing without rewards.
    static void Open(const std::vector<UIReward>& rewards);

    void Dismiss() { Close(); }
    bool OnBack() override;

private:
    Node* cells = nullptr;
    METHODS(Dismiss)
    PROPERTIES(SingletonLayer, cells)
};
