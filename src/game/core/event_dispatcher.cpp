/*
 * Delivers events to the callbacks registered for them, kept in a map from event to list that the
 * header's templates fill. PostEvent first drops entries whose listener is gone, then calls a copy
 * of the list; OnDestroy empties the map.
 */
#include "game/core/event_dispatcher.h"

#include "platform/base/log.h"
#include "platform/io/enum_names.h"
#include "platform/scene/node.h"

EventDispatcher* EventDispatcher::CreateSingleton() {
    return Node::Create("Singleton - EventDispatcher")->Add<EventDispatcher>();
}

void EventDispatcher::OnDestroy() { ClearAllListener(); }

void EventDispatcher::PostEvent(EventID eventID, const std::any& value) {
    auto found = _listeners.find(eventID);
    if (found == _listeners.end()) return;
    std::erase_if(found->second, [](const Registration& entry) { return !entry.listener; });
    std::vector<Registration> current = found->second;   // callbacks may add or remove listeners
    for (const Registration& registration : current) {
        // Checked again because an earlier callback in this loop may have destroyed the listener.
        // One that was merely removed is still called, since the copy keeps its entry.
        if (registration.listener) registration.callback(value);
    }
}

void EventDispatcher::ReportWrongType(EventID eventID) {
    LogError("event " + std::string(EnumName(eventID)) + ": its value has another type than the listener takes");
}

void EventDispatcher::Remove(Component& listener, EventID eventID, const std::string& method) {
    auto found = _listeners.find(eventID);
    if (found == _listeners.end()) return;
    auto& registrations = found->second;
    // Searches from the end so that the latest duplicate is found first; the decrement in the
    // condition lets index 0 be visited too.
    for (size_t index = registrations.size(); index-- > 0;) {
        if (registrations[index].listener != &listener || registrations[index].methodId != method) continue;
        registrations.erase(registrations.begin() + static_cast<std::ptrdiff_t>(index));
        return;
    }
}

void PostEvent(EventID eventID, const std::any& value) { EventDispatcher::Instance().PostEvent(eventID, value); }

COMPONENT(EventDispatcher)
