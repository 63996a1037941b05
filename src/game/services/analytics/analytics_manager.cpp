/*
 * Stamps events with the clock's time, passes them to one sink and remembers the names of the
 * latest ten, which EventBuilder::RecentEvents reads back. This state is shared by the whole
 * program, and the device's sink exists only between Init and Reset. Outside that span, unless
 * SetSink has named another, events reach no sink but their names are still remembered.
 */
#include "game/services/analytics/analytics_manager.h"

#include "platform/base/clock.h"
#include "platform/base/log.h"
#include "platform/io/files.h"
#include "platform/io/preferences.h"

namespace {

constexpr size_t recentEventCount = 10;

std::deque<std::string> recentEvents;   // newest first
std::optional<DeviceAnalyticsSink> deviceSink;
AnalyticsSink* otherSink = nullptr;

template <class Call>
void CallSink(Call call) {
    // A sink may throw, and callers are in the middle of a frame, so a standard exception is
    // logged here and goes no further.
    try {
        if (otherSink) call(*otherSink);
        else if (deviceSink) call(*deviceSink);
    } catch (const std::exception& error) {
        LogError(std::string("Analytics Exception: ") + error.what());
    }
}

}   // namespace

void AnalyticsManager::Init() {
    recentEvents.clear();
    deviceSink.emplace(DataFolder() + "/analytics.json");
}

void AnalyticsManager::Reset() { deviceSink.reset(); }

void AnalyticsManager::SetSink(AnalyticsSink* sink) { otherSink = sink; }

DeviceAnalyticsSink* AnalyticsManager::DeviceSink() { return deviceSink ? &*deviceSink : nullptr; }

void AnalyticsManager::Flush() {
    CallSink([](AnalyticsSink& sink) { sink.Flush(); });
}

void AnalyticsManager::LogEvent(Name eventName, AnalyticsParameters parameters) {
    AnalyticsEvent event{std::string(eventName), Clock::Seconds(), Clock::UtcOffset(), std::move(parameters)};
    // The sink must see the event before its name is moved out below.
    CallSink([&](AnalyticsSink& sink) { sink.Log(event); });
    recentEvents.push_front(std::move(event.name));
    if (recentEvents.size() > recentEventCount) recentEvents.pop_back();
}

void AnalyticsManager::SetUserProperty(const std::string& name, const std::string& value) {
    CallSink([&](AnalyticsSink& sink) { sink.SetUserProperty(name, value); });
}

std::string AnalyticsManager::GetRecentEventName(int index) {
    // A negative index turns into a huge size_t, so the single comparison below rejects it too.
    auto position = static_cast<size_t>(index);
    return position < recentEvents.size() ? recentEvents[position] : "null";
}

int AnalyticsManager::firstOpenTime() {
    // 0 means not stored yet, so only the first call writes the time.
    if (Preferences::Get("firstopentime", 0) == 0) Preferences::Set("firstopentime", Clock::Seconds());
    return Preferences::Get("firstopentime", 0);
}
