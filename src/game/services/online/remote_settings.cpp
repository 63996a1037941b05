#include "game/services/online/remote_settings.h"

#include "game/core/format_text.h"
#include "game/data/static.h"
#include "game/services/online/online_service.h"
#include "platform/base/log.h"
#include "platform/io/preferences.h"

namespace {

// docs/online.md describes them.
constexpr struct {
    const char* key;
    int min = 0, max = 1;
} switches[] = {{"show_notify"},          {"enble_buff_damage_purchase"}, {"show_cross_ads"},
                {Static::usedropratemod}, {Static::usedynamicdifficulty}, {Static::dynamicbonusmax, 1, 10}};

}   // namespace

void RemoteSettings::Fetch(std::function<void(const std::optional<Values>&)> done) {
    OnlineService::Main().Call(protocol::GetRemoteSettings{}, [done = std::move(done)](const auto& response) {
        done(response.error ? std::nullopt : std::optional(response.result.values));
    });
}

void RemoteSettings::UpdateSwitches() {
    Fetch([](const std::optional<Values>& values) {
        for (const auto& [key, min, max] : switches) {
            if (!values || !values->contains(key)) continue;
            const std::optional<int> value = ParseInt(values->at(key));
            if (value && *value >= min && *value <= max) Preferences::Set(key, *value);
            else LogError("remote setting " + std::string(key) + ": not a number in its range");
        }
        Preferences::SaveSoon();
    });
}
