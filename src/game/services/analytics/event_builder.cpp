/*
 * Assembles the groups of parameters that events share, appending to one list in the order of the
 * calls. Numbers from the save come from LoadedSave, recent names from AnalyticsManager and the
 * version from the settings. The chain ends with Log, which hands the list to AnalyticsManager, or
 * with ToObject, which copies it into a JSON object.
 */
#include "game/services/analytics/event_builder.h"

#include "game/core/app_settings.h"
#include "game/data/game_data.h"
#include "game/services/analytics/analytics_manager.h"

namespace {

constexpr int shipCount = 8, droneCount = 5;

}   // namespace

EventBuilder& EventBuilder::AddNumbered(const std::string& prefix, const std::array<int, 4>& values) {
    for (size_t index = 0; index < values.size(); ++index) Add(prefix + std::to_string(index + 1), values[index]);
    return *this;
}

EventBuilder& EventBuilder::AddSaved(std::string_view name, int (DataKeeper::*getter)() const) {
    // The getter is a pointer to a member, so one function serves all the save's int getters that
    // take no argument.
    return LoadedSave() ? Add(name, (LoadedSave()->*getter)()) : *this;
}

EventBuilder& EventBuilder::Balances() {
    return AddSaved("current_gold", &DataKeeper::Gold).AddSaved("current_gems", &DataKeeper::Crystal);
}

EventBuilder& EventBuilder::MaxLevels() {
    AddSaved("current_level", &DataKeeper::GetMaxLevel);
    return AddSaved("current_level_hard", &DataKeeper::GetMaxHardLevel);
}

// Shares current_level with MaxLevels, so an event that uses both groups carries that name twice.
EventBuilder& EventBuilder::Progress() {
    Balances().AddSaved("current_level", &DataKeeper::GetMaxLevel);
    return AddSaved("last_game", &DataKeeper::LastPlayedLevel);
}

EventBuilder& EventBuilder::ShipLevels() {
    // Ids start at 0 but names at 1: id 0 is sent as ship1_level and id 7 as ship8_level.
    for (int id = 0; LoadedSave() && id < shipCount; ++id) {
        Add("ship" + std::to_string(id + 1) + "_level", LoadedSave()->GetShipLevel(id));
    }
    return *this;
}

EventBuilder& EventBuilder::DroneLevels() {
    for (int id = 0; LoadedSave() && id < droneCount; ++id) {
        Add("drone" + std::to_string(id + 1) + "_level", LoadedSave()->GetDroneLevel(static_cast<DRONE_NAME>(id)));
    }
    return *this;
}

EventBuilder& EventBuilder::RecentEvents(int count) {
    for (int index = 0; index < count; ++index) {
        // Places without an event are sent as "null", so the number of parameters stays the same.
        // The event being built is not among them, because LogEvent stores its name only when it
        // is logged.
        Add("last_event_" + std::to_string(index + 1), AnalyticsManager::GetRecentEventName(index));
    }
    return *this;
}

EventBuilder& EventBuilder::Application() {
    return Add("app_version", AppSettings::Instance().version).Add("platform", "android");
}

EventBuilder& EventBuilder::PurchaseHistory(std::string_view productId) {
    Progress().AddSaved("last_game_played_times", &DataKeeper::LastPlayedLevelTotalPlayTimes).RecentEvents(5);
    // The getters below need the product's id, which AddSaved cannot pass, so the save is checked
    // here. The recent events have been added either way.
    if (!LoadedSave()) return *this;
    Add("purchase_times", LoadedSave()->GetProductPurchaseTimes(productId));
    return Add("purchase_value_total", LoadedSave()->GetProductValues(productId));
}

// Moves the list out, so use a new builder for the next event.
void EventBuilder::Log(std::string_view eventName) { AnalyticsManager::LogEvent(eventName, std::move(parameters)); }

Json EventBuilder::ToObject() const {
    Json object = Json::MakeObject();
    for (const auto& [name, value] : parameters) object.Set(name, value);
    return object;
}
