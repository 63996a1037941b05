#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "platform/io/json.h"

struct AnalyticsParameter {
    std::string name;
    Json value;   // text, an integer or a double
};
// In the order sent. A name may repeat.
using AnalyticsParameters = std::vector<AnalyticsParameter>;

struct AnalyticsEvent {
    std::string name;
    int time = 0;        // s from 1970-01-01 00:00 to the local date and time
    int utcOffset = 0;   // s that the local time was ahead of UTC
    AnalyticsParameters parameters;
};

// Where events go. It is called during a frame, so it must not wait for the disk or the network. It may throw.
class AnalyticsSink {
public:
    virtual ~AnalyticsSink() = default;
    virtual void Log(const AnalyticsEvent& event) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
    // The game is losing focus or quitting. This is the only call that may write to disk.
    virtual void Flush() {}
};

// Keeps the newest events and the user properties on the device, across restarts.
class DeviceAnalyticsSink : public AnalyticsSink {
public:
    static constexpr size_t capacity = 200;   // events

    // Reads what earlier runs kept. A damaged file is ignored.
    explicit DeviceAnalyticsSink(std::string file);

    void Log(const AnalyticsEvent& event) override;
    void SetUserProperty(const std::string& name, const std::string& value) override { properties[name] = value; }
    void Flush() override;

    const std::deque<AnalyticsEvent>& Events() const { return events; }   // oldest first
    const std::map<std::string, std::string>& UserProperties() const { return properties; }

    struct Batch {
        Json json;    // {"events": [...], "properties": [...]}
        size_t end;   // for RemoveUpTo
    };
    // As many events as fit in about `maxSize` bytes of JSON text, and all user properties.
    Batch OldestEvents(size_t maxSize) const;
    // Removes what is left of a batch.
    void RemoveUpTo(size_t end);

private:
    void Read(const Json& stored);

    std::string file;
    std::deque<AnalyticsEvent> events;
    size_t removedCount = 0;   // of events, in this run
    std::map<std::string, std::string> properties;
};
