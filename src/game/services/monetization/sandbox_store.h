#pragma once

#include "game/services/monetization/store.h"

// Stands in for an app store: asks for confirmation, takes no money and needs no network. Like a real store, it keeps
// unfinished transactions apart from the player's save. With flags.hasWallet, purchases cost play money, so that there
// is still something to earn by playing.
class SandboxStore : public Store {
public:
    bool NeedsNetwork() const override { return false; }
    void Initialize(const std::vector<std::string>& productIds, StoreListener& listener) override;
    void Buy(const std::string& productId, const std::string& payload) override;
    void Finish(const std::string& transactionId) override;
    bool Restore() override;

private:
    struct Ledger {
        std::vector<StoreTransaction> pending;
        int walletCents = 0, walletDay = 0;   // the day it was last filled
        RECORD(pending, walletCents, walletDay)
    };

    void FillWallet();
    void Charge(const StoreTransaction& transaction);
    bool Save() const;

    Ledger ledger;
    StoreListener* listener = nullptr;
};
