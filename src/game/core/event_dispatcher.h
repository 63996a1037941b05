#pragma once

#include <any>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "game/core/event_id.h"
#include "platform/scene/component.h"

// Lets components talk that don't hold each other. Each scene has its own bus, which goes with it:
//
//     RegisterListener(*this, EventID::WaveEnd, &GameController::OnWaveEnd);
//     PostEvent(EventID::WaveEnd);
//
// An operation that listens takes nothing, or the event's value, and may be a routine.
class EventDispatcher : public Component {
public:
    // Made when there is none.
    static EventDispatcher& Instance();
    static bool HasInstance() { return s_instance != nullptr; }

    // Registered twice, it is called twice. A registration ends with its component: when that is destroyed or goes
    // back to the pool, so what is pooled registers each time it is enabled.
    template <class Listener, class Operation>
    void RegisterListener(Listener& listener, EventID eventID, Operation operation) {
        Ref<Component> owner(&listener);
        _listeners[eventID].push_back({owner, Identify(operation), [&listener, operation](const std::any& value) {
                                           Tell(listener, operation, value);
                                       }});
    }
    // The one registered last, if it is there more than once.
    template <class Operation>
    void RemoveListener(Component& listener, EventID eventID, Operation operation) {
        Remove(listener, eventID, Identify(operation));
    }
    // Calls all that are registered at this moment, in their order, before it returns.
    virtual void PostEvent(EventID eventID, const std::any& value = {});
    virtual void ClearAllListener() { _listeners.clear(); }

    void Created() override;
    void Destroyed() override;

private:
    struct Registration {
        Ref<Component> listener;
        std::string operation;   // the bytes of the pointer to it
        std::function<void(const std::any&)> call;
    };

    template <class Operation>
    static std::string Identify(Operation operation) {
        return std::string(reinterpret_cast<const char*>(&operation), sizeof operation);
    }
    template <class Listener, class Owner, class Result, class... Value>
    static void Tell(Listener& listener, Result (Owner::*operation)(Value...), const std::any& value) {
        static_assert(sizeof...(Value) <= 1, "an event has one value at most");
        if constexpr (std::is_same_v<Result, Routine>) {
            (void)listener.Start((listener.*operation)(ValueOf<std::remove_cvref_t<Value>>(value)...));
        } else {
            (listener.*operation)(ValueOf<std::remove_cvref_t<Value>>(value)...);
        }
    }
    // Numbers stand for each other, as events are posted with whole ones and fractions.
    template <class Value>
    static Value ValueOf(const std::any& value) {
        if (auto* exact = std::any_cast<Value>(&value)) return *exact;
        if constexpr (std::is_arithmetic_v<Value>) {
            if (auto* whole = std::any_cast<int>(&value)) return static_cast<Value>(*whole);
            if (auto* fraction = std::any_cast<float>(&value)) return static_cast<Value>(*fraction);
            if (auto* truth = std::any_cast<bool>(&value)) return static_cast<Value>(*truth);
        }
        return Value{};
    }
    void Remove(Component& listener, EventID eventID, const std::string& operation);

    static inline Ref<EventDispatcher> s_instance;
    std::map<EventID, std::vector<Registration>> _listeners;
    AUTHORED(Component)
};

// The same on the scene's bus.
template <class Listener, class Operation>
void RegisterListener(Listener& listener, EventID eventID, Operation operation) {
    EventDispatcher::Instance().RegisterListener(listener, eventID, operation);
}
template <class Operation>
void RemoveListener(Component& listener, EventID eventID, Operation operation) {
    if (EventDispatcher::HasInstance()) EventDispatcher::Instance().RemoveListener(listener, eventID, operation);
}
void PostEvent(EventID eventID, const std::any& value = {});
