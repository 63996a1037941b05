#pragma once

#include <functional>
#include <string>

#include "platform/scene/ref.h"

enum class PurchaseFailureReason { UserCancelled, Unknown };

// Who is told how a purchase ends. It lasts as long as its owner.
struct PurchaseListener {
    Ref<Component> owner;
    std::function<void(const std::string& productId)> purchased;
    std::function<void(const std::string& productId, PurchaseFailureReason reason)> failed;
};

// The store. It isn't open yet.
class Purchaser {
public:
    // False when the store isn't ready: then nobody is told anything.
    static bool BuyProductID(const std::string& /*productId*/) { return false; }

    // Gives back what was bought before. False without a store to ask.
    static bool RestorePurchases() { return false; }

    inline static PurchaseListener m_listener;
};
