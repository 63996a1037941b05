#pragma once

#include "game/ui/popup_creator.h"

// The pages that open over the duel tab's entries, whose node is `parent`.

// Every step of the ladder with its prizes.
class CreateInstanceRewardPvP : public PopupCreator<CreateInstanceRewardPvP> {
public:
    void Init(Node& parent) { Open("UI/RewardPvP/RewardPvP", &parent); }
};

// Duels pay in gold and crystals, so the duel shop links to the main shop.
class CreateInstanceShopPvP : public PopupCreator<CreateInstanceShopPvP> {
public:
    void Init(Node& parent) { Open("UI/RewardPvP/ShopPvP", &parent); }
};

// The league's leaderboards as they were last read in the background. PvPRankingPanel has replaced it on the tab.
class CreateLeaderboardPvP : public PopupCreator<CreateLeaderboardPvP> {
public:
    void Init(Node& parent) { Open("UI/Leaderboard/LeaderboardPopupPvP", &parent); }
};
