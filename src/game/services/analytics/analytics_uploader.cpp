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
        Send();
    }
}

void AnalyticsUploader::OnQuit() {
    isQuitting = true;
    Send();
}

void AnalyticsUploader::Send() {
    if (isSending || OnlineService::IsLocal() || !MyPlayFabManager::IsLoggedOnPlayFab()) return;
    const DeviceAnalyticsSink* sink = AnalyticsManager::DeviceSink();   // null while start-up waits for the player
    if (!sink || sink->Events().empty()) return;
    DeviceAnalyticsSink::Batch batch = sink->OldestEvents(maxBatchSize);
    isSending = true;
    OnlineService::Main().Call(protocol::SendEvents{batch.json.Write()},
                               [self = Ref(this), end = batch.end](const auto& response) {
                                   if (self) self->OnAnswer(!response.error, end);
                               });
}

void AnalyticsUploader::OnAnswer(bool isStored, size_t end) {
    isSending = false;
    if (!isStored) return;
    AnalyticsManager::DeviceSink()->RemoveUpTo(end);
    if (!isQuitting) return;
    AnalyticsManager::DeviceSink()->Flush();   // or the next run would send them again
    Send();
}

COMPONENT(AnalyticsUploader)
