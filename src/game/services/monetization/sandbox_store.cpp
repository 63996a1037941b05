/*
 * Plays the part of a store with a ledger file of its own. Buy tops up the wallet and asks for
 * confirmation, and Charge records the transaction as pending before the listener gets it. Finish
 * removes it, and Restore delivers what is still pending, which Initialize also does at the start.
 * Initialize must come first, since it sets the listener that purchases are reported to.
 */
#include "game/services/monetization/sandbox_store.h"

#include "game/data/static.h"
#include "game/services/monetization/purchaser.h"
#include "game/services/upcalls.h"
#include "platform/base/clock.h"
#include "platform/io/save_files.h"

namespace {

constexpr int fullWallet = 1000, dailyIncome = 100;   // cents

std::string LedgerFile() { return Static::strPathSavedDataNew() + "sandbox_store.json"; }

// The random part keeps two IDs from the same millisecond apart; a repeated one would pass for
// already granted.
std::string NewTransactionId() {
    return std::to_string(Static::CurrentTimeInMilisec()) + "-" +
           std::to_string(Random::FromEntropy().Int(0, INT32_MAX));
}

}   // namespace

void SandboxStore::Initialize(const std::vector<std::string>& productIds, StoreListener& listener) {
    this->listener = &listener;
    SaveFiles::Read(LedgerFile(), [this](const std::string& text) {
        Ledger stored;
        if (!ReadRecord(Json::Parse(text), stored, "sandbox store")) throw DataError("invalid transactions");
        ledger = std::move(stored);
    });
    std::vector<StoreProduct> products;
    for (const std::string& id : productIds) products.push_back({id, Purchaser::ListPrice(id)});
    listener.OnInitialized(std::move(products));
    Restore();
}

void SandboxStore::Buy(const std::string& productId, const std::string& payload) {
    FillWallet();
    auto wallet = Static::flags.hasWallet ? std::optional(ledger.walletCents) : std::nullopt;
    upcall::askTestPurchase(productId, wallet, [this, productId, payload](bool isConfirmed) {
        if (isConfirmed) Charge({NewTransactionId(), productId, payload});
        else listener->OnPurchaseFailed(productId, PurchaseFailureReason::UserCancelled);
    });
}

// A new wallet was last filled in 1970, so it starts full.
void SandboxStore::FillWallet() {
    int days = std::clamp(Clock::Day() - std::max(ledger.walletDay, 0), 0, fullWallet / dailyIncome);
    // Capped before the income is added, so the sum stays within fullWallet: after 3 days, 250
    // cents become 550, while 950 are cut to 700 and become 1000.
    ledger.walletCents = std::clamp(ledger.walletCents, 0, fullWallet - days * dailyIncome) + days * dailyIncome;
    ledger.walletDay = Clock::Day();
}

void SandboxStore::Charge(const StoreTransaction& transaction) {
    const Ledger before = ledger;
    if (Static::flags.hasWallet) ledger.walletCents -= Purchaser::ListPriceInCents(transaction.productId);
    ledger.pending.push_back(transaction);
    // A price above the balance shows here: 300 cents less 499 is -199, so the ledger goes back to
    // 300 and nothing is saved.
    if (ledger.walletCents >= 0 && Save()) return listener->ProcessPurchase(transaction);
    ledger = before;
    listener->OnPurchaseFailed(transaction.productId, PurchaseFailureReason::Unknown);
}

void SandboxStore::Finish(const std::string& transactionId) {
    std::erase_if(ledger.pending, [&](const StoreTransaction& pending) { return pending.id == transactionId; });
    // Nobody has to wait for this: if it is lost, the transaction is delivered once more and found to be granted.
    SaveFiles::WriteInBackground(LedgerFile(), WriteRecord(ledger).Write());
}

bool SandboxStore::Restore() {
    // Loops over a copy, because ProcessPurchase can call Finish, which erases from
    // ledger.pending.
    for (const StoreTransaction& transaction : std::vector(ledger.pending)) listener->ProcessPurchase(transaction);
    return true;
}

bool SandboxStore::Save() const { return SaveFiles::Write(LedgerFile(), WriteRecord(ledger).Write()); }
