#include "game/services/online/remote_settings.h"

#include "game/services/online/online_service.h"

void RemoteSettings::Fetch(std::function<void(const std::optional<Values>&)> done) {
    OnlineService::Main().Call(protocol::GetRemoteSettings{}, [done = std::move(done)](const auto& response) {
        done(response.error ? std::nullopt : std::optional(response.result.values));
    });
}
