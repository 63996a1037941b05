/*
 * Builds a ticket table for a box, draws from it, and grants and reports the result.
 * LootBoxes::Open takes the payment first, then DrawWithPity draws through LootTable and applies
 * the focus guarantee, and GrantDrawn hands out the rewards. The free boxes, the focus count and
 * the time of the last video live in the save.
 */
#include "game/session/shop/loot_boxes.h"

#include "game/data/static.h"
#include "game/services/analytics/analytic_data_collector.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/session/check_live_time.h"
#include "game/session/shop/grant.h"
#include "game/session/ui_player_infor.h"

namespace {

constexpr float ticketsPerPercent = 100;
constexpr int maxRedraws = 100;   // after that the focus piece is put in

std::vector<UIReward> DrawWithPity(const LootTable& table, BOX_TYPE box, int count) {
    int draws = count * LootBoxes::rewardsPerBox;
    if (!table.Focus()) return table.Draw(draws);
    // Several boxes are drawn as one set, so five boxes need one focus piece among their 15
    // rewards, not one in each box.
    std::vector<UIReward> rewards = table.Draw(draws, count > 1);
    if (table.HoldsFocus(rewards)) Save().ResetItemMap4Focus(box);
    // The order of the tests keeps CountMap4Focus to single boxes. When it reports that the piece
    // is due, the first draw is thrown away for one that must hold it.
    return count == 1 && Save().CountMap4Focus(box, 1) ? table.Draw(draws, true) : rewards;
}

}   // namespace

// The table

LootTable::LootTable(const InventoryLootBox& config, BOX_TYPE box) {
    ITEM_TYPE rarity = LootBoxes::RarityOf(box);
    float UIReward::*weight = rarity == ITEM_TYPE::EPIC   ? &UIReward::pEpicBox
                              : rarity == ITEM_TYPE::RARE ? &UIReward::pRareBox
                                                          : &UIReward::pClassicBox;
    // The weights are rounded up to whole tickets, so a tiny positive weight still has a chance:
    // 0.004 gives 0.4, which becomes 1 ticket.
    for (const auto* list : {&config.listCommondReward, &config.listRareReward, &config.listEpic}) {
        for (const UIReward& reward : *list)
            Add(reward, static_cast<int>(std::ceil(ticketsPerPercent * reward.*weight)));
    }
    const UpgradeShip* ship = UIConfig::Instance().GetUpgradeConfig().GetShipConfig(LootBoxes::ShipOf(box));
    // Without a ship there is no focus piece, and DrawWithPity leaves the save's count alone.
    if (!ship) return;
    focus = UIReward(ship->itemNamePieceForUpgrade, 1);
    focus->itemType = rarity;
    focus->BGReward = UIConfig::Instance().GetLootBoxConfig().GetBGReward(focus->itemReward);
    float percent = rarity == ITEM_TYPE::EPIC ? config.percentFocusEpic : config.percentFocusRare;
    // Rounded down, unlike the weights above: 1.5 percent gives 150 tickets, 0.009 gives none.
    Add(*focus, static_cast<int>(ticketsPerPercent * percent));
}

void LootTable::Add(const UIReward& reward, int tickets) {
    // Keeps each entry at one ticket or more and ticketCount equal to their sum, which DrawOne
    // relies on.
    if (tickets <= 0) return;
    entries.push_back({reward, tickets});
    ticketCount += tickets;
}

float LootTable::Percent(const Entry& entry) const {
    return 100 * static_cast<float>(entry.tickets) / static_cast<float>(ticketCount);
}

const UIReward& LootTable::DrawOne() const {
    int ticket = Random::gameplay.Int(0, ticketCount);
    auto entry = entries.begin();
    // With 30, 50 and 20 tickets, ticket 60 passes the first entry, becomes 30 and stops at the
    // second. As the ticket is below ticketCount, the walk ends before the list does.
    for (; ticket >= entry->tickets; ++entry) ticket -= entry->tickets;
    return entry->reward;
}

std::vector<UIReward> LootTable::Draw(int count, bool mustHoldFocus) const {
    std::vector<UIReward> rewards(static_cast<size_t>(count));
    // The first draw isn't a redraw, so there are up to 101 attempts.
    for (int attempt = 0; attempt <= maxRedraws; ++attempt) {
        for (UIReward& reward : rewards) reward = DrawOne();
        if (!mustHoldFocus || !focus || HoldsFocus(rewards)) return rewards;
    }
    // Only reached with a focus piece, since a table without one returns after the first draw. A
    // random place is overwritten, so the number of rewards stays the same.
    Random::gameplay.Pick(rewards) = *focus;
    return rewards;
}

bool LootTable::HoldsFocus(const std::vector<UIReward>& rewards) const {
    return std::ranges::any_of(rewards, [this](const UIReward& reward) { return IsFocus(reward); });
}

// Opening

ITEM_TYPE LootBoxes::RarityOf(BOX_TYPE box) {
    // Depends on the order of BOX_TYPE: rare boxes must stand before PROXIMO_BOX and epic ones
    // from there on.
    return box == BOX_TYPE::CLASSIC_BOX  ? ITEM_TYPE::COMMON
           : box < BOX_TYPE::PROXIMO_BOX ? ITEM_TYPE::RARE
                                         : ITEM_TYPE::EPIC;
}

LootTable LootBoxes::TableOf(BOX_TYPE box) {
    return {UIConfig::Instance().GetLootBoxConfig().GetInventoryLootBox(), box};
}

bool LootBoxes::IsFree(BOX_TYPE box, int count) {
    // Free boxes must cover the whole count; four of them don't make five any cheaper.
    return box == BOX_TYPE::CLASSIC_BOX && Save().GetNumberSupplyBox() >= count;
}

bool LootBoxes::CanAfford(BOX_TYPE box, int count) { return IsFree(box, count) || Save().Crystal() >= Price(count); }

std::vector<UIReward> LootBoxes::Open(BOX_TYPE box, int count) {
    LootTable table = TableOf(box);
    if (table.Entries().empty() || !CanAfford(box, count)) return {};
    // Read before paying, because spending the last free box would change the answer.
    bool isFree = IsFree(box, count);
    if (isFree) Save().AddFreeSupplyBox(-count);
    else UIPlayerInfor::Instance()->AddCrystal(-Price(count));
    if (!isFree || count > 1) AnalyticDataCollector::OpenlootBox(isFree ? 0 : Price(count), count, isFree, false);
    std::vector<UIReward> rewards = DrawWithPity(table, box, count);
    GrantDrawn(rewards);
    return rewards;
}

void LootBoxes::GrantDrawn(const std::vector<UIReward>& rewards) {
    for (const UIReward& reward : rewards) {
        ITEM_NAME item = reward.itemReward;
        const BuffItem* buff = UIConfig::Instance().GetBuffConfig().GetConfig(item);
        // An item with a buff configuration is multiplied by its whole hours: an amount of 2 with
        // leftHour 3 grants 6.
        Grant({item, std::trunc(reward.sumReward) * (buff ? std::trunc(buff->leftHour) : 1)});

        using enum ITEM_TYPE;
        // Such rewards have been granted above, but aren't reported.
        if (reward.itemType == OTHER) continue;
        int amount = static_cast<int>(reward.sumReward);
        AnalyticDataCollector::GachaGetItem(reward.itemType == COMMON, reward.itemType == RARE, reward.itemType == EPIC,
                                            item == ITEM_NAME::GOLD_SMALL_AMOUNT ? amount : 0,
                                            item == ITEM_NAME::CRYSTAL_SMALL_AMOUNT ? amount : 0);
    }
}

// The box for a video

bool LootBoxes::IsVideoOffered() { return Save().GetNumberSupplyBox() < 1 && CheckLiveTime::IsWatchAdsGacha(); }

std::optional<int> LootBoxes::TimeUntilVideo() {
    int elapsed = Save().TimesSinceLastWatchAdsGacha();
    // A negative time, as after the clock was set back, doesn't count as waiting, so the rest
    // shown never exceeds resetGachaTime.
    bool isWaiting = Save().GetNumberSupplyBox() < 1 && elapsed >= 0 && elapsed < Static::resetGachaTime;
    return isWaiting ? std::optional(Static::resetGachaTime - elapsed) : std::nullopt;
}

void LootBoxes::ClaimForVideo() {
    if (!CheckLiveTime::IsWatchAdsGacha()) return;
    Save().SetTimeWatchAdsGacha();
    Save().SetNotViewedNotiAdsSupplyBox();
    Save().AddFreeSupplyBox(1);
    AnalyticsManager::ShowAdsGachaClickComplete();
}
