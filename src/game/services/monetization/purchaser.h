#pragma once

#include <map>
#include <memory>
#include <optional>

#include "game/core/singleton.h"
#include "game/data/reward.h"
#include "game/services/monetization/store.h"

// Tells a screen how its purchase ended, while `owner` exists. The goods are already granted and saved.
struct PurchaseListener {
    Ref<Component> owner;
    std::function<void(const std::vector<UIReward>& goods)> purchased;
    std::function<void(PurchaseFailureReason reason)> failed;
};

// In-app purchases. Grants each transaction's product exactly once, whichever screen is open and wherever the game is
// killed: the transaction's id is saved together with the goods, and only then is the store told to forget it.
class Purchaser : public TSingleton<Purchaser>, private StoreListener {
public:
    // Registers the catalogue with the store, and retries until that succeeds. The save must be loaded.
    void Connect(std::unique_ptr<Store> store);

    // `payload` comes back with the transaction. Returns false, without calling the listener, if the store isn't
    // ready, doesn't sell the product, or still owes an open screen the answer to the same request.
    bool BuyProductID(const std::string& productId, PurchaseListener listener, const std::string& payload = {});
    // Returns how many products were granted, or nullopt if the store isn't ready or can't restore.
    std::optional<int> RestorePurchases();

    // The store's price, or else the catalogue's.
    static std::string GetPriceLocalProduct(const std::string& productId);
    static std::string ListPrice(const std::string& productId);   // "$4.99"
    static int ListPriceInCents(const std::string& productId);

    // Goods that arrived while no screen was waiting for them, such as after a restart.
    std::vector<UIReward> TakeUnannouncedGoods() { return std::exchange(unannouncedGoods, {}); }

private:
    Coroutine RetryInit();
    void OnInitialized(std::vector<StoreProduct> products) override;
    void OnInitializeFailed(const std::string& reason) override;
    void ProcessPurchase(const StoreTransaction& transaction) override;
    void OnPurchaseFailed(const std::string& productId, PurchaseFailureReason reason) override;
    void FinishOnceSaved(const StoreTransaction& transaction);
    PurchaseListener TakeListener(const std::string& productId);

    enum class State { Offline, Initializing, Ready };

    std::unique_ptr<Store> store;
    State state = State::Offline;
    std::vector<StoreProduct> products;
    std::map<std::string, PurchaseListener> listeners;   // by product id
    std::vector<UIReward> unannouncedGoods;
    int grantedCount = 0;   // in this run
    PROPERTIES(TSingleton)
};
