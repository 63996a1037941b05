#pragma once

#include <any>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "game/core/event_id.h"
#include "game/core/singleton.h"
#include "platform/scene/component.h"

// Event bus for components that hold no references to each other. Each scene has its own, destroyed with the scene:
//
//     RegisterListener(*this, EventID::WaveEnd, &GameController::OnWaveEnd);
//     PostEvent(EventID::WaveEnd);
//
// A listener method takes no parameter or the event's value, and may be a coroutine.
class EventDispatcher : public TSingleton<EventDispatcher> {
public:
    static EventDispatcher* CreateSingleton();

    // A method registered twice is called twice. A registration ends when its component is destroyed or returned to the
    // pool, so pooled components must register each time they are enabled.
    template <class Listener, class Method>
    void RegisterListener(Listener& listener, EventID eventID, Method method) {
        Ref<Object> owner(&listener);
        _listeners[eventID].push_back({owner, MethodId(method), [&listener, method, eventID](const std::any& value) {
                                           InvokeListener(listener, method, eventID, value);
                                       }});
    }
    // For listeners that aren't components. The registration ends with `owner`.
    void RegisterCallback(Object& owner, EventID eventID, std::function<void(const std::any&)> callback) {
        _listeners[eventID].push_back({&owner, {}, std::move(callback)});
    }
    // Removes only the most recent of duplicate registrations.
    template <class Method>
    void RemoveListener(Component& listener, EventID eventID, Method method) {
        Remove(listener, eventID, MethodId(method));
    }
    // Synchronously calls the listeners registered at this moment, in registration order.
    virtual void PostEvent(EventID eventID, const std::any& value = {});
    virtual void ClearAllListener() { _listeners.clear(); }

    void OnDestroy() override;

private:
    struct Registration {
        Ref<Object> listener;
        std::string methodId;   // the bytes of the member function pointer; empty for a callback
        std::function<void(const std::any&)> callback;
    };

    template <class Method>
    static std::string MethodId(Method method) {
        return std::string(reinterpret_cast<const char*>(&method), sizeof method);
    }
    template <class Listener, class Owner, class Result, class... Value>
    static void InvokeListener(Listener& listener, Result (Owner::*method)(Value...), EventID eventID,
                               const std::any& value) {
        static_assert(sizeof...(Value) <= 1, "an event has one value at most");
        if constexpr (std::is_same_v<Result, Coroutine>) {
            (void)listener.StartCoroutine((listener.*method)(ValueOf<std::remove_cvref_t<Value>>(eventID, value)...));
        } else {
            (listener.*method)(ValueOf<std::remove_cvref_t<Value>>(eventID, value)...);
        }
    }
    // Converts between arithmetic types, since events are posted with ints, floats and bools. An event without a value
    // arrives as 0.
    template <class Value>
    static Value ValueOf(EventID eventID, const std::any& value) {
        if (auto* exact = std::any_cast<Value>(&value)) return *exact;
        if constexpr (std::is_arithmetic_v<Value>) {
            if (auto* asInt = std::any_cast<int>(&value)) return static_cast<Value>(*asInt);
            if (auto* asFloat = std::any_cast<float>(&value)) return static_cast<Value>(*asFloat);
            if (auto* asBool = std::any_cast<bool>(&value)) return static_cast<Value>(*asBool);
        }
        if (value.has_value()) ReportWrongType(eventID);
        return Value{};
    }
    static void ReportWrongType(EventID eventID);
    void Remove(Component& listener, EventID eventID, const std::string& method);

    std::map<EventID, std::vector<Registration>> _listeners;
    PROPERTIES(TSingleton)
};

// Shorthands for the current scene's bus.
template <class Listener, class Method>
void RegisterListener(Listener& listener, EventID eventID, Method method) {
    EventDispatcher::Instance().RegisterListener(listener, eventID, method);
}
template <class Method>
void RemoveListener(Component& listener, EventID eventID, Method method) {
    if (EventDispatcher::HasInstance()) EventDispatcher::Instance().RemoveListener(listener, eventID, method);
}
void PostEvent(EventID eventID, const std::any& value = {});
