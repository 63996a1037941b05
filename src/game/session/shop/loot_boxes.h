#pragma once

#include <optional>
#include <vector>

#include "game/data/config/shop_config.h"

// What a box may hold. Each reward has tickets in proportion to its weight, and a draw picks one ticket. A ship's box
// has extra tickets for a single piece of that ship, the focus piece.
class LootTable {
public:
    struct Entry {
        UIReward reward;
        int tickets = 0;
    };

    LootTable(const InventoryLootBox& config, BOX_TYPE box);

    const std::vector<Entry>& Entries() const { return entries; }   // only those with tickets
    float Percent(const Entry& entry) const;                        // its chance in one draw
    bool IsFocus(const UIReward& reward) const { return focus && reward.itemReward == focus->itemReward; }
    const std::optional<UIReward>& Focus() const { return focus; }

    // The table must not be empty. With `mustHoldFocus`, repeats the whole draw until it holds the focus piece.
    std::vector<UIReward> Draw(int count, bool mustHoldFocus = false) const;
    bool HoldsFocus(const std::vector<UIReward>& rewards) const;

private:
    void Add(const UIReward& reward, int tickets);
    const UIReward& DrawOne() const;

    std::vector<Entry> entries;
    int ticketCount = 0;
    std::optional<UIReward> focus;
};

// Paying for boxes and opening them, one or five at a time.
class LootBoxes {
public:
    static constexpr int typeCount = 9, rewardsPerBox = 3;

    static int ShipOf(BOX_TYPE box) { return static_cast<int>(box) - 1; }   // -1 for the classic box
    static ITEM_TYPE RarityOf(BOX_TYPE box);
    static LootTable TableOf(BOX_TYPE box);

    static int Price(int count) { return count == 1 ? 5 : 22; }   // crystals
    // Free supply boxes pay for the classic box.
    static bool IsFree(BOX_TYPE box, int count);
    static bool CanAfford(BOX_TYPE box, int count);
    // Pays, draws and grants. Five ship boxes always hold the focus piece, and so does the fifth single one in a row
    // without it. Returns nothing, and spends nothing, if the player can't pay or the table is empty.
    static std::vector<UIReward> Open(BOX_TYPE box, int count);
    // Grants drawn rewards and reports them to analytics.
    static void GrantDrawn(const std::vector<UIReward>& rewards);

    // A video earns a free supply box every eight hours.
    static bool IsVideoOffered();
    static std::optional<int> TimeUntilVideo();   // s; nullopt unless the player is waiting for it
    static void ClaimForVideo();
};
