#include "game/pvp/duel_stake.h"

#include "game/core/event_dispatcher.h"
#include "game/data/game_data.h"
#include "game/services/monetization/ads_manager.h"
#include "game/services/upcalls.h"
#include "game/session/quests/quest_data_collection.h"
#include "platform/io/preferences.h"

namespace {

void AddCurrency(PvPFeeType type, int amount) {
    if (amount == 0 || type == PvPFeeType::NONE) return;
    if (type == PvPFeeType::GEM) Save().AddCrystal(amount);
    else Save().AddGold(amount);
    PostEvent(EventID::UpdateGoldAndRuby);
}

std::string RefundableFeeKey(PvPFeeType type) { return "PVP_REFUNDABLE_FEE_" + std::string(EnumName(type)); }

int RefundableFee(PvPFeeType type) { return Preferences::Get(RefundableFeeKey(type), 0); }

int TakeRefundableFee(PvPFeeType type) {
    const int fee = RefundableFee(type);
    if (fee == 0) return 0;
    Preferences::Delete(RefundableFeeKey(type));
    Preferences::SaveSoon();
    return fee;
}

}   // namespace

bool PvPEntryButtonInfo::CanAfford() const {
    return cost <= (type == PvPFeeType::GEM ? Save().Crystal() : Save().Gold());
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

bool DuelStake::ChargeFee(const PvPEntryButtonInfo& chosen) {
    RefundFee();
    if (!chosen.CanAfford()) return false;
    entry = chosen;
    if (entry.type == PvPFeeType::NONE) return true;
    Preferences::Set(RefundableFeeKey(entry.type), entry.cost);
    AddCurrency(entry.type, -entry.cost);
    return true;
}

// Quests count the fee only now, or entering and going back would complete them for nothing.
void DuelStake::KeepFee() {
    if (int gold = TakeRefundableFee(PvPFeeType::COIN))
        QuestDataCollection::Instance().SpendGold(static_cast<float>(gold));
    if (int crystals = TakeRefundableFee(PvPFeeType::GEM))
        QuestDataCollection::Instance().SpendCrystal(static_cast<float>(crystals));
}

void DuelStake::RefundFee() {
    for (PvPFeeType type : {PvPFeeType::COIN, PvPFeeType::GEM}) AddCurrency(type, TakeRefundableFee(type));
}

void DuelStake::ReturnKeptFee() const { AddCurrency(entry.type, entry.cost); }

void DuelStake::PayPrize() const { AddCurrency(entry.type, entry.reward); }

int DuelStake::PointChange(bool isWin) const {
    return entry.type == PvPFeeType::NONE ? 0 : isWin ? entry.pvpPoint : -entry.pvpPoint;
}

int DuelStake::CurrencyChange(bool isWin) const {
    return entry.type == PvPFeeType::NONE ? 0 : isWin ? entry.reward : -entry.cost;
}

BIND_UPCALL(refundableFees, [] { return std::pair(RefundableFee(PvPFeeType::COIN), RefundableFee(PvPFeeType::GEM)); })
