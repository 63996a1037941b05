#pragma once

#include <functional>

#include "platform/engine.h"

// The currency of an entry's fee and prize. NONE is a practice match, without league points either.
enum class PvPFeeType { COIN, GEM, NONE };

// One way to enter a duel.
struct PvPEntryButtonInfo {
    PvPFeeType type = PvPFeeType::NONE;
    int cost = 0, reward = 0;
    int pvpPoint = 0;   // won for a win, lost for a loss
    RECORD(type, cost, reward, pvpPoint)

    bool NeedsVideo() const { return type != PvPFeeType::NONE && cost == 0; }   // in place of a fee
    bool CanAfford() const;
    const char* FeeIcon() const;
    const char* NotEnoughKey() const;   // the text for a player who can't afford it
    // Calls `then` at once, or after the video that this entry needs, and never if that isn't watched.
    void AfterVideo(Component& owner, std::function<void()> then) const;
};

// The fee and the prize of the chosen entry. A fee is charged before the search or the rematch, and then either kept,
// when the match starts, or refunded; whichever comes first makes the other do nothing. Until then it is saved with the
// balance, so that the next start can refund it if the game is killed.
class DuelStake {
public:
    explicit DuelStake(PvPEntryButtonInfo entry = {}) : entry(std::move(entry)) {}

    // For the next match. Returns false, and charges nothing, if the player can't afford it.
    bool ChargeFee(const PvPEntryButtonInfo& chosen);
    static void KeepFee();
    static void RefundFee();
    void ReturnKeptFee() const;   // of a match that doesn't count after all
    void PayPrize() const;

    const PvPEntryButtonInfo& Entry() const { return entry; }
    int PointChange(bool isWin) const;
    int CurrencyChange(bool isWin) const;   // as the result shows it

private:
    PvPEntryButtonInfo entry;
};
