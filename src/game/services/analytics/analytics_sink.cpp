/*
 * Holds events in a queue in memory, which the constructor fills from a JSON file and Flush writes
 * back whole. Events are numbered through removedCount, which is the number of the one at the
 * front, so a batch's end stays valid while others are logged or dropped. OldestEvents produces
 * the form that Read takes, and so serves both the file and the uploads.
 */
#include "game/services/analytics/analytics_sink.h"

#include "platform/base/log.h"
#include "platform/io/files.h"

DeviceAnalyticsSink::DeviceAnalyticsSink(std::string path) : file(std::move(path)) {
    try {
        if (std::optional<std::string> text = ReadFile(file)) Read(Json::Parse(*text));
    } catch (const DataError& error) {
        LogDebug("Stored analytics dropped: " + std::string(error.what()));
    }
}

void DeviceAnalyticsSink::Read(const Json& stored) {
    for (const Json& item : stored["events"].Items()) {
        AnalyticsEvent event{.name = item["name"].AsString(),
                             .time = static_cast<int>(item["time"].AsInt()),
                             .utcOffset = static_cast<int>(item["utcOffset"].AsInt())};
        for (const Json& pair : item["parameters"].Items()) event.parameters.push_back({pair[0].AsString(), pair[1]});
        // Going through Log applies the capacity: a file with 250 named events leaves the last 200
        // and a removedCount of 50.
        if (!event.name.empty()) DeviceAnalyticsSink::Log(event);
    }
    for (const Json& pair : stored["properties"].Items()) properties[pair[0].AsString()] = pair[1].AsString();
}

void DeviceAnalyticsSink::Log(const AnalyticsEvent& event) {
    events.push_back(event);
    if (events.size() > capacity) RemoveUpTo(removedCount + 1);
}

void DeviceAnalyticsSink::RemoveUpTo(size_t end) {
    // `end` is an event number, not an amount. With removedCount at 5, an end of 12 removes seven
    // events; if the capacity has meanwhile pushed removedCount to 14, nothing is removed.
    for (; removedCount < end && !events.empty(); ++removedCount) events.pop_front();
}

void DeviceAnalyticsSink::Flush() { WriteFile(file, OldestEvents(SIZE_MAX).json.Write()); }

DeviceAnalyticsSink::Batch DeviceAnalyticsSink::OldestEvents(size_t maxSize) const {
    auto addPair = [](Json& list, const std::string& name, const Json& value) {
        Json& pair = list.Add(Json::MakeArray());
        pair.Add(name);
        pair.Add(value);
    };
    Json stored = Json::MakeObject();
    Json& eventList = stored.Set("events", Json::MakeArray());
    size_t size = 0;
    for (const AnalyticsEvent& event : events) {
        // Tested before adding, so the last event may cross the limit: with 900 of 1000 bytes
        // used, one of 300 still goes in. An event bigger than the whole limit can therefore still
        // leave the queue.
        if (size >= maxSize) break;
        Json& item = eventList.Add(Json::MakeObject());
        item.Set("name", event.name);
        item.Set("time", event.time);
        item.Set("utcOffset", event.utcOffset);
        Json& parameters = item.Set("parameters", Json::MakeArray());
        for (const auto& [name, value] : event.parameters) addPair(parameters, name, value);
        size += item.Write().size();
    }
    // The number just after the batch's last event: 50 removed and 20 listed give 70.
    const size_t end = removedCount + eventList.Size();
    Json& propertyList = stored.Set("properties", Json::MakeArray());
    for (const auto& [name, value] : properties) addPair(propertyList, name, value);
    return {std::move(stored), end};
}
