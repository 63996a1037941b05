/*
 * Reads the configuration of promoted games within limits on its size and texts, and deals out
 * turns among the games by weight. AdRotation keeps a timer per game, which Next compares and Take
 * advances.
 */
#include "game/services/monetization/house_ads/cross_ads_config.h"

#include "platform/base/utf8.h"
#include "platform/io/content.h"

namespace {

constexpr size_t maxValues = 10000;                                             // enough for several hundred games
constexpr int maxTitleWidth = 30, maxDescriptionWidth = 80, maxRateWidth = 6;   // in Latin letters
constexpr char32_t firstWideCharacter = 0x2E80;   // Han, kana and Hangul are twice as wide

// Makes one line of the text, which ends with an ellipsis if it was wider than `maxWidth`.
void Shorten(std::string& text, int maxWidth) {
    std::ranges::replace(text, '\n', ' ');
    size_t cut = 0;
    int width = 0;
    for (size_t offset = 0; offset < text.size() && width <= maxWidth;) {
        // Remembers the last place where the ellipsis still fits. With a limit of 30, a text of 30
        // Latin letters stays whole, and one of 31 keeps 29 and the ellipsis.
        if (width < maxWidth) cut = offset;
        const char32_t character = DecodeUtf8(text, offset).value_or(' ');
        width += character < firstWideCharacter ? 1 : 2;
    }
    if (width > maxWidth) text.replace(cut, std::string::npos, "…");
}

void ApplyLimits(std::vector<AdsItem>& games) {
    games.resize(std::min(games.size(), maxPromotedGames));
    for (AdsItem& game : games) {
        Shorten(game.adsTitle, maxTitleWidth);
        Shorten(game.adsDescription, maxDescriptionWidth);
        Shorten(game.adsRate, maxRateWidth);
    }
}

}   // namespace

std::optional<CrossAdsConfig> CrossAdsConfig::Parse(std::string_view text) {
    CrossAdsConfig config;
    Reader reader("house ads");
    reader.logsErrors = false;
    try {
        if (text.size() > maxAdFileSize) throw DataError("is too large");
        ReadValue(Json::ParseUntrusted(text, maxValues), config, reader);
    } catch (const DataError& error) {
        reader.Error(error.what());
    }
    if (config.adsList) ApplyLimits(*config.adsList);
    // One error rejects the whole text, including those caught above.
    if (reader.Errors().empty()) return config;
    LogDebug(reader.Errors().front());
    return std::nullopt;
}

CrossAdsConfig CrossAdsConfig::Shipped() {
    CrossAdsConfig config;
    LoadContent("Data/HouseAds/DefaultConfig_Android", config);
    return config;
}

// The timers start at 1 because at 0 all quotients would tie and the first turn would ignore the
// percentages.
AdRotation::AdRotation(std::vector<AdsItem> games, float step)
    : games(std::move(games)), timers(this->games.size(), 1), step(step) {}

// The lowest quotient wins, and a tie goes to the earlier game. With percentages 2 and 1 and a
// step of 1, the quotients 0.5 and 1, then 1 and 1, then 1.5 and 1 give the turns first, first,
// second.
std::optional<AdsItem> AdRotation::Next() {
    std::optional<size_t> chosen;
    auto quotient = [this](size_t index) { return timers[index] / games[index].percentage; };
    for (size_t index = 0; index < games.size(); ++index) {
        // The test for a positive percentage comes first, so the quotient never divides by zero.
        if (games[index].percentage > 0 && (!chosen || quotient(index) < quotient(*chosen))) chosen = index;
    }
    if (!chosen) return std::nullopt;
    return Take(*chosen);
}

const AdsItem& AdRotation::Take(size_t index) {
    timers[index] += step;
    return games[index];
}
