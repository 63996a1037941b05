/*
 * Limits how often each game's interstitial is shown. The handler finds a game's counts by
 * package; the caps are tested first, and then a random draw. MarkShowSuccess has to follow a
 * show, as asking alone counts nothing.
 */
#include "game/services/monetization/house_ads/inter_ad_show_handler.h"

#include "platform/base/random.h"
#include "platform/io/preferences.h"

// countKey must stay declared before currentShowTimeInGame, since members are initialized in that
// order and the count is read with it.
HouseAdShowConfig::HouseAdShowConfig(const std::string& packageName, const CrossAdsConfig& config)
    : countKey("currentShowTimeInGame" + packageName),
      maxShowTimeInOneSession(config.houseAdMaxShowTimeInOneSession),
      maxShowTimeInGame(config.houseAdMaxShowTimeInGame),
      currentShowTimeInGame(Preferences::Get(countKey, 0)),
      showPercentage(config.houseAdShowPercentage) {}

bool HouseAdShowConfig::IsOutOfTurn() const {
    return currentShowTimeInGame >= maxShowTimeInGame || currentShowTimeInOneSession >= maxShowTimeInOneSession;
}

bool HouseAdShowConfig::IsShouldShowAd() const {
    // Drawn anew on each call within the caps. The lowest draw is 1, so a percentage of 0 doesn't
    // pass.
    return !IsOutOfTurn() && showPercentage > static_cast<float>(Random::cosmetic.Int(1, 100));
}

void HouseAdShowConfig::MarkShowSuccess() {
    ++currentShowTimeInOneSession;
    Preferences::Set(countKey, ++currentShowTimeInGame);
    Preferences::SaveSoon();
}

InterAdShowHandler::InterAdShowHandler(const CrossAdsConfig& config) {
    // try_emplace keeps the first entry, so rows with the same package share one count.
    for (const AdsItem& game : *config.adsList)
        mHouseAdShowConfigs.try_emplace(game.packageName, game.packageName, config);
}

bool InterAdShowHandler::IsOutOfTurn(const AdsItem& game) const {
    auto found = mHouseAdShowConfigs.find(game.packageName);
    return found == mHouseAdShowConfigs.end() || found->second.IsOutOfTurn();
}

bool InterAdShowHandler::IsShouldShowAd(const AdsItem& game) const {
    // The lookup can't throw, because an unknown game is already out of turn.
    return !IsOutOfTurn(game) && mHouseAdShowConfigs.at(game.packageName).IsShouldShowAd();
}

void InterAdShowHandler::MarkShowSuccess(const AdsItem& game) {
    auto found = mHouseAdShowConfigs.find(game.packageName);
    if (found != mHouseAdShowConfigs.end()) found->second.MarkShowSuccess();
}
