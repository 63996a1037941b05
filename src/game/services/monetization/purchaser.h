#pragma once

#include <functional>
#include <string>

#include "platform/scene/ref.h"

enum class PurchaseFailureReason { UserCancelled, Unknown };

// Callbacks for the result of a purchase, valid while `owner` exists.
struct PurchaseListener {
    Ref<Component> owner;
    std::function<void(const std::string& productId)> purchased;
    std::function<void(const std::string& productId, PurchaseFailureReason reason)> failed;
};

// In-app purchases. Not implemented yet.
class Purchaser {
public:
    // Returns false, without notifying the listener, if the store isn't ready.
    static bool BuyProductID(const std::string& /*productId*/) { return false; }

    // Restores earlier purchases. Returns false if the store is unavailable.
    static bool RestorePurchases() { return false; }

    inline static PurchaseListener m_listener;
};
