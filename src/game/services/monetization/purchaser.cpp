/*
 * Connects the game to a store and turns its transactions into goods. Connect starts RetryInit,
 * which asks the store to initialize until OnInitialized makes the state Ready and fills products.
 * BuyProductID then registers a listener and passes the request on; the answer comes back through
 * ProcessPurchase or OnPurchaseFailed, which take the listener out again. Transactions may also
 * come without a request, and their goods then wait in unannouncedGoods.
 */
#include "game/services/monetization/purchaser.h"

#include "game/core/format_text.h"
#include "game/data/config/rows.h"
#include "game/data/config/ui_config.h"
#include "game/data/static.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/upcalls.h"
#include "platform/io/preferences.h"
#include "platform/net/web.h"

namespace {

constexpr float retryInterval = 5;   // s

std::vector<ProductConfig>& Catalogue() { return UIConfig::Instance().GetIAPConfig().GetListProduct(); }

// The preference that marks a transaction as granted. It stays, since a store may deliver one again at any time.
std::string GrantedKey(const StoreTransaction& transaction) { return "granted_" + transaction.id; }

}   // namespace

// Connecting

void Purchaser::Connect(std::unique_ptr<Store> newStore) {
    // Ends the RetryInit of an earlier connection, which would otherwise go on beside the new one.
    StopCoroutines();
    store = std::move(newStore);
    state = State::Offline;
    products.clear();
    Static::flags.IAP_PRICE_STRING.clear();
    for (ProductConfig& row : Catalogue()) row.priceString.clear();
    StartCoroutine(RetryInit());
}

Coroutine Purchaser::RetryInit() {
    std::vector<std::string> productIds;
    for (const ProductConfig& row : Catalogue()) {
        if (row.type != ProductType::Subscription) productIds.push_back(row.nameProduct);
    }
    while (state != State::Ready) {
        // While the state is Initializing the store still owes an answer, so it isn't asked again.
        if (state == State::Offline && (!store->NeedsNetwork() || Web::HasNetwork())) {
            // Set before the call, because a store may answer inside Initialize, as SandboxStore
            // does; set afterwards, it would overwrite Ready.
            state = State::Initializing;
            store->Initialize(productIds, *this);
        }
        if (state != State::Ready) co_await Seconds(retryInterval);
    }
}

void Purchaser::OnInitialized(std::vector<StoreProduct> available) {
    LogDebug("OnInitialized: PASS");
    state = State::Ready;
    products = std::move(available);
    for (const StoreProduct& product : products) {
        Static::flags.IAP_PRICE_STRING[product.id] = product.price;
        if (ProductConfig* row = FindRow(Catalogue(), &ProductConfig::nameProduct, product.id)) {
            row->priceString = product.price;
            row->availableToPurchase = product.isPurchasable;
        }
    }
}

void Purchaser::OnInitializeFailed(const std::string& reason) {
    state = State::Offline;
    LogDebug("OnInitializeFailed InitializationFailureReason:" + reason);
}

std::string Purchaser::GetPriceLocalProduct(const std::string& productId) {
    auto found = Static::flags.IAP_PRICE_STRING.find(productId);
    return found == Static::flags.IAP_PRICE_STRING.end() ? ListPrice(productId) : found->second;
}

std::string Purchaser::ListPrice(const std::string& productId) {
    const ProductConfig* row = UIConfig::Instance().GetIAPConfig().GetProductConfig(productId);
    return row ? FormatText("${0:0.00}", {row->price}) : "";
}

int Purchaser::ListPriceInCents(const std::string& productId) {
    const ProductConfig* row = UIConfig::Instance().GetIAPConfig().GetProductConfig(productId);
    // Rounded, since 4.99 has no exact binary form: a result slightly below 499 would be cut to
    // 498.
    return row ? static_cast<int>(std::lround(row->price * 100)) : 0;
}

// Buying

bool Purchaser::BuyProductID(const std::string& productId, PurchaseListener listener, const std::string& payload) {
    // A listener whose screen is gone has no owner, so it doesn't block a new request.
    if (listeners[productId].owner) return false;
    const StoreProduct* product = FindRow(products, &StoreProduct::id, productId);
    if (!product || !product->isPurchasable) {
        LogDebug(
            state == State::Ready
                ? "BuyProductID: FAIL. Not purchasing product, either is not found or is not available for purchase"
                : "BuyProductID FAIL. Not initialized.");
        upcall::showToast("txt_store_unavailable", 2.5f);
        return false;
    }
    // Registered before Buy, so that an answer given inside the call finds it.
    listeners[productId] = std::move(listener);
    AnalyticDataCollector::SelectProduct(productId);
    store->Buy(productId, payload);
    return true;
}

void Purchaser::ProcessPurchase(const StoreTransaction& transaction) {
    // The goods were granted earlier, so only the finishing is repeated.
    if (Preferences::Has(GrantedKey(transaction))) return FinishOnceSaved(transaction);
    // Set before the goods, so that a save made while they are granted already holds the mark.
    Preferences::Set(GrantedKey(transaction), 1);
    ++grantedCount;
    std::vector<UIReward> goods = upcall::grantPurchase(transaction.productId, transaction.payload);
    FinishOnceSaved(transaction);

    AnalyticsManager::InAppPurchase(transaction.productId);
    AnalyticsManager::InAppSelect(transaction.productId, "success");
    PurchaseListener listener = TakeListener(transaction.productId);
    if (listener.owner) listener.purchased(goods);
    else unannouncedGoods.insert(unannouncedGoods.end(), goods.begin(), goods.end());
}

// If the goods can't be saved, the store keeps the transaction and delivers it again after a restart.
void Purchaser::FinishOnceSaved(const StoreTransaction& transaction) {
    // The order matters: a transaction finished before the save would be lost if the game were
    // killed in between.
    if (Preferences::Save()) store->Finish(transaction.id);
}

void Purchaser::OnPurchaseFailed(const std::string& productId, PurchaseFailureReason reason) {
    if (!FindRow(products, &StoreProduct::id, productId)) return;
    LogDebug(productId + " failed: " + std::string(EnumName(reason)));
    bool isCancelled = reason == PurchaseFailureReason::UserCancelled;
    if (isCancelled) AnalyticDataCollector::CancelProduct(productId);
    else upcall::showToast("txt_purchase_failed", 2.5f);
    AnalyticsManager::InAppSelect(productId, isCancelled ? "cancel" : "fail");
    if (PurchaseListener listener = TakeListener(productId); listener.owner) listener.failed(reason);
}

PurchaseListener Purchaser::TakeListener(const std::string& productId) {
    // Leaves an empty listener behind, so that one request gets one answer and the callback may
    // start the next purchase of the product.
    return std::exchange(listeners[productId], {});
}

std::optional<int> Purchaser::RestorePurchases() {
    const int before = grantedCount;
    if (state != State::Ready || !store->Restore()) return {};
    // Transactions already marked as granted don't raise the count: three delivered, two of them
    // marked, give 1.
    return grantedCount - before;
}

COMPONENT(Purchaser)
