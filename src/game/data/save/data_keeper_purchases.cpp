/*
 * Records store purchases and the timing of paid packs, limited offers and a 30-day subscription.
 * Purchase fills one row per product id, and the expiry check and daily crystal count later
 * compare that row with the clock. The subscription is a start and an end time: a new licence
 * moves the end, and collecting bonus days moves the start. Offer times and flags live in
 * trackingData, where most accessors both read and write.
 */
#include "game/data/config/rows.h"
#include "game/data/save/data_keeper.h"
#include "game/data/static.h"
#include "platform/base/clock.h"

namespace {

constexpr int day = Clock::secondsPerDay;
constexpr int licenceTime = 30 * day;

// Returns an offer's start time, starting it first if requested and not yet started.
int OfferTime(int& time, bool createStartTime) {
    // Anything below 1 counts as not started. Once set, the time stays put however often it is
    // requested.
    if (createStartTime && time < 1) time = Clock::Seconds();
    return time;
}

// Combined getter and setter: passing `sentinel` reads without setting.
int SetUnless(int sentinel, int& field, int value) {
    if (value != sentinel) field = value;
    return field;
}

}   // namespace

// Null when the product has no row. The getters below turn that into 0, and CheckExpiredPack into
// expired.
const InappData* DataKeeper::GetInappData(std::string_view productId) const {
    return FindRow(playerInapp.inappDatas, &InappData::productId, productId);
}

// Adds to the product's totals and to the player's overall totals. The sign of expireDays picks
// the expiry: negative stores the never marker, 0 stores 0, which CheckExpiredPack reads as
// already expired, and a positive value adds time, with fractions allowed (0.5 is 43200 s).
void DataKeeper::Purchase(std::string_view productId, float value, float price, float expireDays) {
    InappData& product = FindOrAdd(playerInapp.inappDatas, &InappData::productId, productId);
    ++product.purchaseTimes;
    product.productValue += value;
    product.productCost += price;
    if (expireDays < 0) {
        product.expireTime = InappData::never;
    } else if (expireDays == 0) {
        product.expireTime = 0;
    } else {
        // Add as integers: a float timestamp is off by up to two minutes.
        int duration = static_cast<int>(expireDays * 24 * 60 * 60);
        // Starts from the later of the old expiry and now, so time still left is kept: 7 days
        // bought with 2 remaining end 9 days from now. After a lapse the new period starts now,
        // not at the old expiry.
        product.expireTime = std::max(product.expireTime, Clock::Seconds()) + duration;
    }
    playerInapp.totalPayment += price;
    playerInapp.totalValues += value;
    SaveSoon();
}

float DataKeeper::GetProductPayment(std::string_view productId) const {
    const InappData* product = GetInappData(productId);
    return product ? product->productCost : 0;
}

float DataKeeper::GetProductValues(std::string_view productId) const {
    const InappData* product = GetInappData(productId);
    return product ? product->productValue : 0;
}

int DataKeeper::GetProductPurchaseTimes(std::string_view productId) const {
    const InappData* product = GetInappData(productId);
    return product ? product->purchaseTimes : 0;
}

// A product without a row counts as expired, and a negative expireTime as not expiring. The second
// of expiry itself is already expired.
bool DataKeeper::CheckExpiredPack(std::string_view productId) const {
    const InappData* product = GetInappData(productId);
    return !product || (product->expireTime >= 0 && product->expireTime <= Clock::Seconds());
}

// Sets the remaining days rather than adding to them. Storing Clock::Midnight() instead of the
// current second makes days turn over at that hour, not at the hour of purchase.
void DataKeeper::PurchaseDailyGiftPack(std::string_view productId, int rewardDays) {
    DailyGiftPack& pack = FindOrAdd(playerInapp.dailyGiftPacks, &DailyGiftPack::productId, productId);
    pack.remainDays = rewardDays;
    pack.recieveCrystalTime = Clock::Midnight();
}

// Restarts the day count and uses up the days paid out, stopping at 0.
void DataKeeper::RecieveDailyCrystal(std::string_view productId, int daysRecieved) {
    DailyGiftPack* pack = FindRow(playerInapp.dailyGiftPacks, &DailyGiftPack::productId, productId);
    if (!pack) return;
    pack->recieveCrystalTime = Clock::Midnight();
    if (pack->remainDays > 0) pack->remainDays = std::max(pack->remainDays - daysRecieved, 0);
}

// Counts whole days since crystals were last received. A product that doesn't expire gives them
// all, and one with expireTime 0 gives none. Otherwise remainDays is the limit: 3 days passed with
// 2 remaining give 2. Both the purchase row and the gift pack row must exist.
int DataKeeper::GetDaysForDailyCrystalPack(std::string_view productId) const {
    const InappData* product = GetInappData(productId);
    const DailyGiftPack* pack = FindRow(playerInapp.dailyGiftPacks, &DailyGiftPack::productId, productId);
    if (!product || !pack) return 0;
    int days = std::max((Clock::Seconds() - pack->recieveCrystalTime) / day, 0);
    if (product->expireTime < 0) return days;
    return product->expireTime == 0 ? 0 : std::clamp(days, 0, std::max(pack->remainDays, 0));
}

// A store that answers late can deliver a second licence while the first one runs. It then extends the first.
void DataKeeper::CreateSubscriptionPackPurchaseTime() {
    // True here means the previous licence has run out, so both times restart at now before the 30
    // days are added.
    if (IsActiveSubscription())
        trackingData.subscriptionStartTime = trackingData.subscriptionEndTime = Clock::Seconds();
    // With 10 days still left, this makes 40 and keeps the start, so uncollected bonus days
    // survive.
    trackingData.subscriptionEndTime += licenceTime;
}

// Returns true once the end time has passed, that is, when no licence is running. Callers must
// read it that way round.
bool DataKeeper::IsActiveSubscription() const { return Clock::Seconds() > trackingData.subscriptionEndTime; }

// Whole days since the start, not counting time after the end, and at most 30 per call. With 40
// days elapsed of an extended licence this gives 30, and 10 more after those are collected.
int DataKeeper::NumberDayBonusSubscriptionPack() const {
    int elapsed = std::min(Clock::Seconds(), trackingData.subscriptionEndTime) - trackingData.subscriptionStartTime;
    return std::clamp(elapsed / day, 0, licenceTime / day);
}

// Moves the start by whole days only, so a part day is not lost: after 2.5 days, 2 are collected
// and half a day carries over. Read the bonus count before calling this, because the call uses it
// up.
void DataKeeper::SetDayBonusSubscriptionPackWhenReceved() {
    trackingData.subscriptionStartTime += NumberDayBonusSubscriptionPack() * day;
}

std::string DataKeeper::GetTimeBonusSubscriptionRemain() const {
    return Static::FormatTime(trackingData.subscriptionEndTime - Clock::Seconds());
}

// These five restart an offer at once, whereas the getters below start only an offer that has no
// time yet.
void DataKeeper::CreateSurvivalKitPackTime() { trackingData.SurvivalKitPackCreateTime = Clock::Seconds(); }
void DataKeeper::CreateEnhancementPackTime() { trackingData.EnhancementPackCreateTime = Clock::Seconds(); }
void DataKeeper::CreateBravePackTime() { trackingData.BravePackCreateTime = Clock::Seconds(); }
void DataKeeper::CreateEvolveRareShipPackTime() { trackingData.EvolveRareShipPackCreateTime = Clock::Seconds(); }
void DataKeeper::CreateEvolveEpicShipPackTime() { trackingData.EvolveEpicShipPackCreateTime = Clock::Seconds(); }

// With createStartTime false this is a plain read, and a result below 1 means the offer has not
// started.
int DataKeeper::GetStarterPackTime(bool createStartTime) {
    return OfferTime(trackingData.StarterPackCreateTime, createStartTime);
}
int DataKeeper::GetSurvivalKitPackTime(bool createStartTime) {
    return OfferTime(trackingData.SurvivalKitPackCreateTime, createStartTime);
}
int DataKeeper::GetEnhancementPackTime(bool createStartTime) {
    return OfferTime(trackingData.EnhancementPackCreateTime, createStartTime);
}
int DataKeeper::GetBravePackTime(bool createStartTime) {
    return OfferTime(trackingData.BravePackCreateTime, createStartTime);
}
int DataKeeper::GetEvolveRareShipPackTime(bool createStartTime) {
    return OfferTime(trackingData.EvolveRareShipPackCreateTime, createStartTime);
}
int DataKeeper::GetEvolveEpicShipPackTime(bool createStartTime) {
    return OfferTime(trackingData.EvolveEpicShipPackCreateTime, createStartTime);
}

// For these six flags -1 means read only, so -1 can't be stored through them.
int DataKeeper::CheckCanOfferStarterPack(int value) { return SetUnless(-1, trackingData.CanOfferStarterPack, value); }
int DataKeeper::CheckCanOfferBravePack(int value) { return SetUnless(-1, trackingData.CanOfferBravePack, value); }
int DataKeeper::CheckCanOfferSurvivalKit(int value) { return SetUnless(-1, trackingData.CanOfferSurvivalKit, value); }
int DataKeeper::CheckCanOfferEnhancement(int value) { return SetUnless(-1, trackingData.CanOfferEnhancement, value); }
int DataKeeper::CheckCanOfferEvolveRare(int value) { return SetUnless(-1, trackingData.CanOfferEvolveRare, value); }
int DataKeeper::CheckCanOfferEvolveEpic(int value) { return SetUnless(-1, trackingData.CanOfferEvolveEpic, value); }

// Here 1000 is the read-only value, so that id can't be stored through this call.
int DataKeeper::GetSetShipIdCurrentEvolveRarePack(int value) {
    return SetUnless(1000, trackingData.shipIdCurrentEvolveRarePack, value);
}
int DataKeeper::GetSetShipIdCurrentEvolveEpicPack(int value) {
    return SetUnless(1000, trackingData.shipIdCurrentEvolveEpicPack, value);
}

// Only 0 and 1 write; other values just read the flag.
bool DataKeeper::SetGetStaterPack1stWinLevel(int value) {
    if (value == 0 || value == 1) trackingData.staterPack1stWinLevel = value == 1;
    return trackingData.staterPack1stWinLevel;
}

// The time and the counter are reset together, so the count belongs to the period that starts now.
void DataKeeper::CreateTimeOffersRevive() {
    trackingData.offersReviveCreateTime = Clock::Seconds();
    trackingData.sumRevivePerHour = 0;
}
