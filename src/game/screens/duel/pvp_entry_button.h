#pragma once

#include "game/pvp/duel_stake.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"

// The duel tab's entries. Those that cost gold share the large card, which opens on the best one that costs at most a
// tenth of the player's gold, or else the cheapest, and has arrows to the others; the rest have a small card each.
class PvPEntryButton : public Component {
public:
    // Searches for a duel with this entry, or says what the player lacks.
    void TakeEntry(const PvPEntryButtonInfo& entry);
    void OnClickEntryButton(int index);   // into DuelConfig::entryButton
    void ChangeStake(int step);

    void OnEnable() override;

private:
    struct Card {
        Button* btn = nullptr;
        Sprite *prize = nullptr, *feeIcon = nullptr;
        Text *txtCost = nullptr, *txtReward = nullptr, *txtPvP = nullptr;
        RECORD(btn, prize, feeIcon, txtCost, txtReward, txtPvP)
    };
    void ShowEntry(const Card& card, int index);
    void ShowStake();

    std::vector<int> stakes;   // the entries of the large card, cheapest first
    size_t stake = 0;

    Card largeCard;
    std::vector<Card> smallCards;
    Button *lowerStake = nullptr, *raiseStake = nullptr;
    METHODS(ChangeStake)
    PROPERTIES(Component, largeCard, smallCards, lowerStake, raiseStake)
};
