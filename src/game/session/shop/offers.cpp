/*
 * Chooses which pack to offer on a screen or on the home button, and runs the clocks of the timed
 * offers. The save holds a start time, a flag and sometimes a ship for each timed kind, and the
 * timedKinds table tells the shared code how to reach them. Choose filters the packs by
 * conditions, time and flag, and marks a newly offered one. MarkBought closes an offer, and Update
 * clears ended offers and starts recurring ones again after their cooldown.
 */
#include "game/session/shop/offers.h"

#include "game/data/config/rows.h"
#include "game/data/formula.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/session/ui_player_infor.h"
#include "platform/base/clock.h"

namespace {

using Pack = ItemCrystalsPacksData;
using enum TypeCrystalsPacks;

constexpr int hour = 3600, day = Clock::secondsPerDay;   // s
constexpr int starterBoughtTime = 1;                     // a start time that marks the starter pack as bought
constexpr int starterButtonTime = 3 * day;
// Ships need their own value, because Update passes -1 to clear the bound ship.
constexpr int readFlag = -1, readShip = 1000;   // make the save's accessors read instead of write

// The save stores these numbers, so their order must not change.
enum OfferFlag { notOffered, offered, bought };

// Where the save keeps the state of one kind of offer.
struct TimedKind {
    TypeCrystalsPacks kind;
    // With true it starts the clock, with false it only reads it.
    int (DataKeeper::*startTime)(bool start);
    int (DataKeeper::*flag)(int);
    int cooldown = 0;   // s from its start until it starts again; 0: never
    // Null marks a kind that doesn't recur; IsStanding and Update test for this.
    void (DataKeeper::*restart)() = nullptr;
    // Null unless the offer is tied to one ship.
    int (DataKeeper::*ship)(int) = nullptr;
};

using K = DataKeeper;
constexpr TimedKind timedKinds[] = {
    {StarterPack, &K::GetStarterPackTime, &K::CheckCanOfferStarterPack},
    {SurvivalKit, &K::GetSurvivalKitPackTime, &K::CheckCanOfferSurvivalKit, day, &K::CreateSurvivalKitPackTime},
    {EnhancementPack, &K::GetEnhancementPackTime, &K::CheckCanOfferEnhancement, 3 * day, &K::CreateEnhancementPackTime},
    {BravePack, &K::GetBravePackTime, &K::CheckCanOfferBravePack, 7 * day, &K::CreateBravePackTime},
    {EvolvePackRareShip, &K::GetEvolveRareShipPackTime, &K::CheckCanOfferEvolveRare, 5 * day,
     &K::CreateEvolveRareShipPackTime, &K::GetSetShipIdCurrentEvolveRarePack},
    {EvolvePackEpicShip, &K::GetEvolveEpicShipPackTime, &K::CheckCanOfferEvolveEpic, 5 * day,
     &K::CreateEvolveEpicShipPackTime, &K::GetSetShipIdCurrentEvolveEpicPack},
};

const TimedKind* StateOf(TypeCrystalsPacks kind) {
    auto found = std::ranges::find(timedKinds, kind, &TimedKind::kind);
    return found == std::end(timedKinds) ? nullptr : found;
}

int FlagOf(const Pack& pack) {
    const TimedKind* state = StateOf(pack.typeCrystalsPacks);
    // Kinds without saved state count as not offered, so they can come up again and again.
    return state ? (Save().*state->flag)(readFlag) : notOffered;
}

// Recurring offers stay in view only once they have come up, and until they are bought.
bool IsStanding(const Pack& pack) {
    const TimedKind* state = StateOf(pack.typeCrystalsPacks);
    return !state || !state->restart || FlagOf(pack) == offered;
}

bool MeetsConditions(const Pack& pack, int firstLevel) {
    int level = Save().GetLevelMaxCurrent(false);
    // The first level is included and level_max is not. With level_min 5 and level_max 10,
    // SelectPackBig accepts levels 5 to 9, while Consider adds one and accepts 6 to 9.
    return level >= firstLevel && level < pack.level_max && Save().GetSumPurchasedIAP() >= pack.sum_iap &&
           Save().GetSumRevivePerHour() >= pack.sum_use_revive;
}

// Starts the pack's clock if the player qualifies for it.
bool Consider(const Pack& pack) {
    if (pack.listScreenOffer.empty() || !MeetsConditions(pack, pack.level_min + 1)) return false;
    // Must come before IsOnSale, which reads this start time and would find an unstarted offer
    // expired.
    if (const TimedKind* state = StateOf(pack.typeCrystalsPacks)) (Save().*state->startTime)(true);
    return Offers::IsOnSale(pack);
}

// An evolve pack is for the selected ship, if its pieces complete that ship's next form.
bool BindShip(const Pack& pack) {
    int id = Save().CurrentSelectedShipId(), nextForm = Save().GetShipEvolve(id) + 1;
    if (!pack.CanEvolve(id)) return false;
    // While an offer is bound to another ship, it isn't moved to the selected one.
    int bound = Offers::BoundShip(pack.typeCrystalsPacks);
    if (bound >= 0 && bound != id) return false;

    int pieces = UIPlayerInfor::Instance()->GetShipPieceQuantity(id);
    for (const UIReward& reward : pack.Contents()) pieces += static_cast<int>(reward.sumReward);
    // With 30 pieces owned and 50 in the pack, a cost of 80 passes and 81 fails. The ship is then
    // stored without a check, so each evolve kind needs a row with a ship accessor in timedKinds.
    if (pieces < Formula::GetPieceCostToEvolveShip(nextForm)) return false;
    (Save().*StateOf(pack.typeCrystalsPacks)->ship)(id);
    return true;
}

const Pack* HighestPriority(const std::vector<const Pack*>& packs) {
    // Among equal priorities the first pack in the list wins.
    return packs.empty() ? nullptr : *std::ranges::max_element(packs, {}, &Pack::priority);
}

bool HasEarnedStarterPack() { return Save().SetGetStaterPack1stWinLevel(readFlag); }

}   // namespace

// Choosing

std::vector<const Pack*> Offers::GetListItemCanOffer(ScreenOffer screen) {
    std::vector<const Pack*> packs;
    if (!Static::flags.useCustomOffers) return packs;
    for (const Pack& pack : Pack::All()) {
        // Consider can start a clock, so the screen is tested first: a pack that doesn't belong to
        // this screen must not start running.
        if (std::ranges::count(pack.listScreenOffer, screen) == 0 || !Consider(pack) || FlagOf(pack) != notOffered)
            continue;
        if (pack.typeCrystalsPacks == StarterPack && !HasEarnedStarterPack()) continue;
        // BindShip writes to the save, so it comes last, after the pack has passed the other
        // tests.
        if (!pack.IsEvolvePack() || BindShip(pack)) packs.push_back(&pack);
    }
    return packs;
}

const Pack* Offers::Choose(ScreenOffer screen) {
    // Sets a default for the home button that stays if no pack is found; otherwise the chosen pack
    // replaces it below.
    SelectPackInHomeDefault();
    Save().SaveSoon();
    const Pack* pack = screen == ScreenOffer::START ? ChooseReminder() : nullptr;
    if (!pack) {
        pack = HighestPriority(GetListItemCanOffer(screen));
        if (!pack) return nullptr;
        // From now on GetListItemCanOffer skips this pack, until Update clears the flag of a
        // recurring one. A reminder doesn't pass here, so its flag stays as it is.
        if (const TimedKind* state = StateOf(pack->typeCrystalsPacks)) (Save().*state->flag)(offered);
    }
    Static::flags.typePackInHome = pack->typeCrystalsPacks;
    return pack;
}

// A session begins with one of the running offers; the starter pack takes part in every second session.
const Pack* Offers::ChooseReminder() {
    if (!Static::flags.useCustomOffers) return nullptr;
    // True in sessions 2, 4, 6 and so on, once the starter pack has been earned.
    bool isStarterDue = HasEarnedStarterPack() && Save().GetSessionCount() % 2 == 0;
    std::vector<const Pack*> packs;
    for (const Pack& pack : Pack::All()) {
        if (Consider(pack) && IsStanding(pack) && (pack.typeCrystalsPacks != StarterPack || isStarterDue))
            packs.push_back(&pack);
    }
    return packs.empty() ? nullptr : Random::gameplay.Pick(packs);
}

void Offers::SelectPackInHomeDefault() {
    // The starter pack holds the button for three days from its start, ahead of a subscription.
    bool isStarterFresh = Clock::Seconds() - Save().GetStarterPackTime(true) < starterButtonTime;
    Static::flags.typePackInHome = isStarterFresh                  ? StarterPack
                                   : Save().IsActiveSubscription() ? SubscriptionPack
                                                                   : ReinforcementPack;
}

const Pack* Offers::SelectPackBig() {
    std::vector<const Pack*> packs;
    for (const Pack& pack : Pack::All()) {
        // An evolve pack that no ship is bound to has nothing to evolve, so it is left out.
        bool lacksShip = pack.IsEvolvePack() && BoundShip(pack.typeCrystalsPacks) < 0;
        if (pack.typeCrystalsPacks == Crystal || pack.IsRunningLicense() || lacksShip) continue;
        if (MeetsConditions(pack, pack.level_min) && IsOnSale(pack) && IsStanding(pack)) packs.push_back(&pack);
    }
    return HighestPriority(packs);
}

// State

bool Offers::IsOnSale(const Pack& pack) { return TimeLeft(pack) != 0 && (!pack.IsEvolvePack() || pack.ShipId() >= 0); }

std::optional<int> Offers::TimeLeft(const Pack& pack) {
    const TimedKind* state = StateOf(pack.typeCrystalsPacks);
    // No value means no time limit. IsOnSale compares the result with 0, so such a pack counts as
    // on sale, while an expired one gives 0.
    if (!state || pack.time_exists <= 0) return {};
    int lifetime = pack.time_exists * hour;
    // With time_exists 24, an hour after the start leaves 86400 - 3600 = 82800 s. The clamp keeps
    // a start time in the future from giving more than the full lifetime.
    return std::clamp(lifetime - (Clock::Seconds() - (Save().*state->startTime)(false)), 0, lifetime);
}

int Offers::BoundShip(TypeCrystalsPacks kind) {
    const TimedKind* state = StateOf(kind);
    return state && state->ship ? (Save().*state->ship)(readShip) : -1;
}

void Offers::MarkBought(TypeCrystalsPacks kind) {
    const TimedKind* state = StateOf(kind);
    // The starter pack is closed through its start time and not its flag: a start that long ago
    // leaves no time.
    if (kind == StarterPack) Save().CreateStarterPackTime(starterBoughtTime);
    else if (state) (Save().*state->flag)(bought);
    // Follows the change above, so that a bought starter pack no longer counts as fresh and gives
    // up the button.
    if (kind == Static::flags.typePackInHome) SelectPackInHomeDefault();
}

void Offers::Update() {
    for (const TimedKind& state : timedKinds) {
        int start = (Save().*state.startTime)(false);
        const Pack* pack = FindRow(Pack::All(), &Pack::typeCrystalsPacks, state.kind);
        // Offers that never started or still run are left alone.
        if (start <= 0 || !pack || IsOnSale(*pack)) continue;
        // Stands before the test for recurring kinds, so that an expired starter pack gives up the
        // button too.
        if (state.kind == Static::flags.typePackInHome) SelectPackInHomeDefault();
        if (!state.restart) continue;
        (Save().*state.flag)(notOffered);
        // Frees the offer, so that its next run can be bound to another ship.
        if (state.ship) (Save().*state.ship)(-1);
        // The cooldown counts from the start, not the end: an offer of 24 hours with a cooldown of
        // 3 days rests for 2 days.
        if (Clock::Seconds() - start > state.cooldown) (Save().*state.restart)();
    }
}
