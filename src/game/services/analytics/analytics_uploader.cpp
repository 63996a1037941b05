#include "game/services/analytics/analytics_uploader.h"

#include "game/services/analytics/analytics_manager.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"

namespace {

constexpr float interval = 60;   // s
// Bytes. The batch travels as a string, which escaping makes up to twice as long.
constexpr size_t maxBatchSize = protocol::maxBulkMessageSize / 3;

}   // namespace

Coroutine AnalyticsUploader::KeepSending() {
    for (;;) {
        co_await RealSeconds(interval);
        if (OnlineService::IsLocal() || !MyPlayFabManager::IsLoggedOnPlayFab()) continue;
        DeviceAnalyticsSink& sink = AnalyticsManager::DeviceSink();
        if (sink.Events().empty()) continue;
        DeviceAnalyticsSink::Batch batch = sink.OldestEvents(maxBatchSize);
        auto call = OnlineService::Main().Call(protocol::SendEvents{batch.json.Write()});
        co_await call;
        if (!call->error) sink.RemoveUpTo(batch.end);
    }
}

COMPONENT(AnalyticsUploader)
