#include "game/services/online/remote_settings.h"

#include "backend/game_switches.h"
#include "game/services/online/online_service.h"
#include "platform/base/log.h"
#include "platform/io/preferences.h"

void RemoteSettings::Fetch(std::function<void(const std::optional<Values>&)> done) {
    OnlineService::Main().Call(protocol::GetRemoteSettings{}, [done = std::move(done)](const auto& response) {
        done(response.error ? std::nullopt : std::optional(response.result.values));
    });
}

void RemoteSettings::UpdateSwitches() {
    Fetch([](const std::optional<Values>& values) {
        for (const backend::GameSwitch& each : backend::gameSwitches) {
            if (!values || !values->contains(each.key)) continue;
            if (const std::optional<int> value = each.Read(values->at(each.key))) Preferences::Set(each.key, *value);
            else LogError("remote setting " + std::string(each.key) + ": not a number in its range");
        }
        Preferences::SaveSoon();
    });
}

void RemoteSettings::ForgetSwitches() {
    for (const backend::GameSwitch& each : backend::gameSwitches) Preferences::Delete(each.key);
}
