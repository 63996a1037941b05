#include "game/services/monetization/house_ads/cross_ads_config.h"

#include "platform/io/content.h"

namespace {
constexpr size_t maxValues = 10000;   // enough for several hundred games
}   // namespace

std::optional<CrossAdsConfig> CrossAdsConfig::Parse(std::string_view text) {
    CrossAdsConfig config;
    Reader reader("house ads");
    reader.logsErrors = false;
    try {
        ReadValue(Json::ParseUntrusted(text, maxValues), config, reader);
    } catch (const DataError& error) {
        reader.Error(error.what());
    }
    if (reader.Errors().empty()) return config;
    LogDebug(reader.Errors().front());
    return std::nullopt;
}

CrossAdsConfig CrossAdsConfig::Shipped() {
    CrossAdsConfig config;
    LoadContent("Data/HouseAds/DefaultConfig_Android", config);
    return config;
}

AdRotation::AdRotation(std::vector<AdsItem> games, float step)
    : games(std::move(games)), timers(this->games.size(), 1), step(step) {}

std::optional<AdsItem> AdRotation::Next() {
    std::optional<size_t> chosen;
    auto quotient = [this](size_t index) { return timers[index] / games[index].percentage; };
    for (size_t index = 0; index < games.size(); ++index) {
        if (games[index].percentage > 0 && (!chosen || quotient(index) < quotient(*chosen))) chosen = index;
    }
    if (!chosen) return std::nullopt;
    return Take(*chosen);
}

const AdsItem& AdRotation::Take(size_t index) {
    timers[index] += step;
    return games[index];
}
