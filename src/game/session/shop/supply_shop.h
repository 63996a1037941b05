#pragma once

#include <optional>

#include "game/data/config/shop_config.h"

// Buying from the supply shop and renewing its stock, which SupplyKeeper holds.
class SupplyShop {
public:
    using Slot = ItemSupplyProperties;
    static constexpr int resetsPerDay = 3;

    static const std::vector<Slot>& Slots();
    static int PriceOf(const Slot& slot) { return std::abs(slot.Cost - slot.CostDiscount); }
    static UIReward GoodsOf(const Slot& slot);   // a buff's amount is in hours
    static bool IsForVideo(const Slot& slot) { return slot.TypeCurrency == ItemSupplyTypeCurrency::GoldAds; }

    // Both return nullopt, and change nothing, unless the slot still holds what the player was `shown`.
    static std::optional<UIReward> Buy(int index, const Slot& shown);   // also if the player can't pay
    static std::optional<UIReward> ClaimForVideo(int index, const Slot& shown);

    static int ResetsToday();
    static bool CanReset() { return ResetsToday() < resetsPerDay; }
    static int ResetPrice() { return ResetsToday() + 1; }   // crystals
    static bool ResetForCrystals();
    static bool ResetForVideo();

    enum class Change { None, VideoSlot, Stock };
    // Restocks, or reopens the video slot, when its time has come.
    static Change Update();
};
