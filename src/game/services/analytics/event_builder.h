#pragma once

#include <array>
#include <string_view>
#include <type_traits>

#include "game/services/analytics/analytics_sink.h"
#include "platform/io/enum_names.h"

class DataKeeper;

// Builds an event's parameters in order, from single values and from the groups that many events share. Groups that
// read the save add nothing while there is none, as when a screen closes during shutdown.
class EventBuilder {
public:
    // Enums are added by name, floats as doubles.
    template <class Value>
    EventBuilder& Add(std::string_view name, const Value& value) {
        if constexpr (std::is_enum_v<Value>) parameters.push_back({std::string(name), EnumName(value)});
        else if constexpr (std::is_floating_point_v<Value>) parameters.push_back({std::string(name), double{value}});
        else parameters.push_back({std::string(name), value});
        return *this;
    }
    // Adds "<prefix>1" to "<prefix>4".
    EventBuilder& AddNumbered(const std::string& prefix, const std::array<int, 4>& values);
    // Adds what a getter of the save returns.
    EventBuilder& AddSaved(std::string_view name, int (DataKeeper::*getter)() const);

    EventBuilder& Balances();
    EventBuilder& MaxLevels();   // normal and hard
    EventBuilder& Progress();    // the balances, the highest level and the last one played
    EventBuilder& ShipLevels();
    EventBuilder& DroneLevels();
    EventBuilder& RecentEvents(int count);
    EventBuilder& Application();   // version and platform
    EventBuilder& PurchaseHistory(std::string_view productId);

    void Log(std::string_view eventName);
    Json ToObject() const;

private:
    AnalyticsParameters parameters;
};

// A row of the event table: an event whose parameters are its arguments, optionally followed by a group.
template <class... Arguments>
struct EventRow {
    const char* name;
    std::array<const char*, sizeof...(Arguments)> parameterNames{};
    EventBuilder& (EventBuilder::*group)() = nullptr;

    void operator()(Arguments... arguments) const {
        EventBuilder event;
        [[maybe_unused]] size_t index = 0;
        (event.Add(parameterNames[index++], arguments), ...);
        if (group) (event.*group)();
        event.Log(name);
    }
};
