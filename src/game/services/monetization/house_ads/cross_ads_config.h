#pragma once

#include "platform/io/record.h"

// Limits for the remote configuration and spreadsheet. A larger file is refused, and further games are ignored.
constexpr size_t maxAdFileSize = 128 << 10;   // bytes
constexpr size_t maxPromotedGames = 50;

// One promoted game. The field names are the keys of the configuration file.
struct AdsItem {
    float percentage = 0;   // weight in the rotation; 0 is never chosen
    std::string adsTitle, adsDescription;
    std::string floatAdsImageUrl;   // empty: the game has no floating icon
    std::string banerAdsImageUrl, adsIconUrl;
    std::string adsUrl;   // opened on a tap
    std::string packageName;
    std::string adsRate;
    std::string youtubeVideoId;    // not empty: the game's interstitial is a video
    bool enableMoreGame = false;   // listed in the more-games popup
    RECORD(percentage, adsTitle, adsDescription, floatAdsImageUrl, banerAdsImageUrl, adsIconUrl, adsUrl, packageName,
           adsRate, youtubeVideoId, enableMoreGame)

    bool HasVideo() const { return !youtubeVideoId.empty(); }
    bool operator==(const AdsItem&) const = default;
};

// What the house ads promote, and how often.
struct CrossAdsConfig {
    int clearCachedVersion = 0;    // raising it clears the players' picture caches
    float changeAdsDuration = 0;   // s for which the floating icon shows one game; also the rotation's step
    std::optional<std::vector<AdsItem>> adsList;
    std::string countryIpUrl;
    int houseAdMaxShowTimeInOneSession = 0, houseAdMaxShowTimeInGame = 0;   // interstitials of one game
    float houseAdShowPercentage = 0;
    bool enableHourseVideoAd = false;   // switches on interstitials of both kinds
    RECORD(clearCachedVersion, changeAdsDuration, adsList, countryIpUrl, houseAdMaxShowTimeInOneSession,
           houseAdMaxShowTimeInGame, houseAdShowPercentage, enableHourseVideoAd)

    // Reads a downloaded or cached file, ignoring unknown keys and shortening texts that wouldn't fit the views.
    // Returns nullopt if it is malformed or too large.
    static std::optional<CrossAdsConfig> Parse(std::string_view text);
    static CrossAdsConfig Shipped();
};

// Chooses games in proportion to their percentages: each choice adds `step` to the game's timer, and the next game is
// the one with the least time for its percentage.
class AdRotation {
public:
    AdRotation() = default;
    AdRotation(std::vector<AdsItem> games, float step);

    // Empty if no game has a percentage above 0. Ties go to the earlier game.
    std::optional<AdsItem> Next();
    // Chooses this game out of turn.
    const AdsItem& Take(size_t index);

    const std::vector<AdsItem>& Games() const { return games; }
    float Step() const { return step; }

private:
    std::vector<AdsItem> games;
    std::vector<float> timers;
    float step = 0;
};
