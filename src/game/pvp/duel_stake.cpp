#include "game/pvp/duel_stake.h"

#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/services/monetization/ads_manager.h"
#include "game/session/quests/quest_data_collection.h"

namespace {
DataKeeper& Keeper() { return *GameData::Instance()->dataKeeper(); }
}   // namespace

bool PvPEntryButtonInfo::CanAfford() const {
    return cost <= (type == PvPFeeType::GEM ? Keeper().Crystal() : Keeper().Gold());
}

const char* PvPEntryButtonInfo::FeeIcon() const {
    return NeedsVideo()              ? "Menu/Icons/advertisement"
           : type == PvPFeeType::GEM ? "Menu/Icons/crystal"
                                     : "Menu/Icons/gold";
}

const char* PvPEntryButtonInfo::NotEnoughKey() const {
    return type == PvPFeeType::GEM ? "txt_tooltip_not_enought_crystal" : "txt_tooltip_not_enought_gold";
}

void PvPEntryButtonInfo::AfterVideo(Component& owner, std::function<void()> then) const {
    if (!NeedsVideo()) return then();
    AdsManager::ShowRewardVideoAds([owner = Ref(&owner), then = std::move(then)](bool watched) {
        if (watched && owner && owner->IsActiveAndEnabled()) then();
    });
}

void DuelStake::ChargeFee(const PvPEntryButtonInfo& chosen) {
    entry = chosen;
    CoinDefault = entry.cost;
    AddCurrency(-entry.cost);
}

// Quests count the fee only now, or entering and going back would complete them for nothing.
void DuelStake::KeepFee() {
    auto fee = static_cast<float>(std::exchange(CoinDefault, 0));
    if (fee == 0) return;
    if (entry.type == PvPFeeType::COIN) QuestDataCollection::Instance().SpendGold(fee);
    if (entry.type == PvPFeeType::GEM) QuestDataCollection::Instance().SpendCrystal(fee);
}

void DuelStake::RefundFee() { AddCurrency(std::exchange(CoinDefault, 0)); }

int DuelStake::PointChange(bool isWin) const {
    return entry.type == PvPFeeType::NONE ? 0 : isWin ? entry.pvpPoint : -entry.pvpPoint;
}

int DuelStake::CurrencyChange(bool isWin) const {
    return entry.type == PvPFeeType::NONE ? 0 : isWin ? entry.reward : -entry.cost;
}

void DuelStake::AddCurrency(int amount) const {
    if (amount == 0 || entry.type == PvPFeeType::NONE) return;
    if (entry.type == PvPFeeType::GEM) Keeper().AddCrystal(amount);
    else Keeper().AddGold(amount);
    PostEvent(EventID::UpdateGoldAndRuby);
}
