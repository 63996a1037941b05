#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/io/record.h"

enum class PurchaseFailureReason { UserCancelled, Unknown };

struct StoreProduct {
    std::string id;
    std::string price;   // in the player's currency
    bool isPurchasable = true;
};

// A purchase that has been paid for.
struct StoreTransaction {
    std::string id;   // unique
    std::string productId;
    std::string payload;   // as passed to Store::Buy
    RECORD(id, productId, payload)
};

// Receives a store's answers, on the game thread.
class StoreListener {
public:
    virtual void OnInitialized(std::vector<StoreProduct> products) = 0;
    virtual void OnInitializeFailed(const std::string& reason) = 0;
    virtual void ProcessPurchase(const StoreTransaction& transaction) = 0;
    virtual void OnPurchaseFailed(const std::string& productId, PurchaseFailureReason reason) = 0;

protected:
    ~StoreListener() = default;
};

// An app store's purchase service. It delivers a transaction again after each initialisation until it is finished.
class Store {
public:
    virtual ~Store() = default;

    virtual bool NeedsNetwork() const { return true; }
    // All products are registered as consumables.
    virtual void Initialize(const std::vector<std::string>& productIds, StoreListener& listener) = 0;
    virtual void Buy(const std::string& productId, const std::string& payload) = 0;
    virtual void Finish(const std::string& transactionId) = 0;
    // Delivers the unfinished transactions now. Returns false if this store can't.
    virtual bool Restore() { return false; }
};
