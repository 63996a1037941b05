/*
 * Lays the entries of DuelConfig out on cards and turns a tap into a search for a duel. OnEnable
 * sends the gold stakes to the large card, as a list of indices that the arrows step through, and
 * each other entry to a small card. Every card is filled by ShowEntry, whose tap handler carries
 * the entry's index in the full list. TakeEntry then checks the connection and the price before
 * the lobby takes over.
 */
#include "game/screens/duel/pvp_entry_button.h"

#include "game/data/game_data.h"
#include "game/pvp/duel_config.h"
#include "game/pvp/duel_message.h"
#include "game/pvp/lobby/online_game_lobby_controller.h"
#include "game/screens/shop/shop_screen.h"
#include "game/ui/popup_not_enought.h"

COMPONENT(PvPEntryButton)

namespace {

constexpr int proposedShare = 10;   // the proposed stake is at most the player's gold divided by this

const std::vector<PvPEntryButtonInfo>& Entries() { return DuelConfig::Instance().entryButton; }

// A coin entry that costs nothing isn't a stake: it goes to a small card and gets the smaller gold
// picture.
bool IsStake(const PvPEntryButtonInfo& entry) { return entry.type == PvPFeeType::COIN && entry.cost > 0; }

const char* PrizePicture(const PvPEntryButtonInfo& entry) {
    if (entry.type == PvPFeeType::NONE) return "Menu/Icons/duel";
    if (entry.type == PvPFeeType::GEM) return "Menu/Items/CRYSTAL_SMALL_AMOUNT";
    return IsStake(entry) ? "Menu/Items/GOLD_BIG_AMOUNT" : "Menu/Items/GOLD_SMALL_AMOUNT";
}

}   // namespace

void PvPEntryButton::OnEnable() {
    stakes.clear();
    stake = 0;
    size_t cardsUsed = 0;
    for (int index = 0; const PvPEntryButtonInfo& entry : Entries()) {
        // Has to run before push_back, as stakes.size() is still the position that this entry will
        // get. The last match wins, so the config must list the stakes from cheapest up: with 5000
        // gold the limit is 500, and of 100, 500 and 1000 it picks 500. With no match the first
        // stays chosen.
        if (IsStake(entry) && entry.cost <= Save().Gold() / proposedShare) stake = stakes.size();
        // The prefab needs a small card for each entry that isn't a stake; at() throws if there
        // are too few.
        if (IsStake(entry)) stakes.push_back(index);
        else ShowEntry(smallCards.at(cardsUsed++), index);
        ++index;
    }
    ShowStake();
}

void PvPEntryButton::ShowEntry(const Card& card, int index) {
    const PvPEntryButtonInfo& entry = Entries().at(static_cast<size_t>(index));
    const bool isPractice = entry.type == PvPFeeType::NONE;
    card.prize->SetPicture(PrizePicture(entry));
    card.txtReward->text = isPractice ? Translate("txt_duel_practice") : FormatAmount(entry.reward);
    card.txtPvP->text = std::to_string(entry.pvpPoint);
    card.feeIcon->GetNode()->SetActive(!isPractice);
    card.feeIcon->SetPicture(entry.FeeIcon());
    card.txtCost->text = entry.cost > 0 ? FormatAmount(entry.cost) : Translate("btn_free");
    // Replaces the previous handler, so the large card's button follows the stake on show.
    card.btn->onTap = [this, index] { OnClickEntryButton(index); };
}

void PvPEntryButton::ShowStake() {
    // The config must hold at least one stake, or at() throws.
    ShowEntry(largeCard, stakes.at(stake));
    lowerStake->SetInteractable(stake > 0);
    raiseStake->SetInteractable(stake + 1 < stakes.size());
}

void PvPEntryButton::ChangeStake(int step) {
    // A step of -1 works through unsigned wrap-around: 2 becomes 1. From 0 it would land on the
    // last stake, which is why ShowStake turns the lower arrow off there.
    stake = std::min(stake + static_cast<size_t>(step), stakes.size() - 1);
    ShowStake();
    // The list names Visual because sprites and texts have no common pointer type to deduce.
    for (Visual* changed : std::initializer_list<Visual*>{largeCard.prize, largeCard.txtReward, largeCard.txtCost}) {
        changed->GetNode()->SetLocalScale(1.2f);
        TweenLocalScale(changed->GetNode(), 1, 0.2f);
    }
}

void PvPEntryButton::OnClickEntryButton(int index) { TakeEntry(Entries().at(static_cast<size_t>(index))); }

void PvPEntryButton::TakeEntry(const PvPEntryButtonInfo& entry) {
    if (!OnlineGameLobbyController::CheckInternet()) return;
    if (!entry.CanAfford()) {
        return PopupNotEnought::Offer(entry.NotEnoughKey(), "btn_gotoshop",
                                      [] { ShopCrystalSupplyController::Open(ShopPage::Supplies); });
    }
    // The entry is captured by value, so the search doesn't depend on the caller's reference still
    // being valid.
    entry.AfterVideo(*this, [entry] { OnlineGameLobbyController::Instance()->ButtonEvent_ConnecRoom(entry); });
}
