/*
 * Keeps one shared queue of calls that components want to run later, stored either as a method
 * name or as a function. Add appends an entry, the cancelling methods only flag entries as ended,
 * and CallDue runs what has come due and then sweeps out the ended ones, so nothing is erased
 * while a callback runs. A component's callCount follows its pending entries and lets CancelAll
 * skip the scan when there are none.
 */
#include "platform/scene/delayed_calls.h"

#include <deque>

#include "platform/base/log.h"
#include "platform/scene/time.h"

namespace engine {

namespace {

struct DelayedCall {
    Ref<Component> component;
    std::string method;
    std::function<void()> function;
    double due, interval;   // ticks; an interval of 0 means no repeat
    bool ended = false;
};

// A deque keeps references valid when a call schedules another.
std::deque<DelayedCall>& All() {
    static auto* all = new std::deque<DelayedCall>;
    return *all;
}

}   // namespace

void DelayedCalls::Add(Component& component, std::string method, std::function<void()> function, float delay,
                       float interval) {
    ++component.callCount;
    All().push_back({&component, std::move(method), std::move(function), Time::Ticks() + Time::ToTicks(delay),
                     Time::ToTicks(interval)});
}

void DelayedCalls::Cancel(Component& component, std::string_view method) {
    for (DelayedCall& call : All()) {
        if (call.ended || call.component.Get() != &component || call.method != method) continue;
        call.ended = true;
        --component.callCount;
    }
}

void DelayedCalls::CancelAll(Component& component) {
    if (component.callCount == 0) return;
    for (DelayedCall& call : All()) call.ended = call.ended || call.component.Get() == &component;
    component.callCount = 0;
}

void DelayedCalls::CallDue() {
    std::deque<DelayedCall>& all = All();
    // The count is taken once, so calls added by a callback wait for the next CallDue.
    for (size_t index = 0, count = all.size(); index < count; ++index) {
        DelayedCall& call = all[index];
        Component* component = call.component;
        // Fires several times if the interval is shorter than a frame.
        while (component && !call.ended && call.due <= Time::Ticks()) {
            // Advancing from the old due time avoids drift: with due 100, interval 20 and the
            // clock at 150, it fires for 100, 120 and 140, then waits for 160.
            if (call.interval > 0) call.due += call.interval;
            else {
                // Ended before it runs, so a callback that cancels its own method cannot lower
                // callCount twice.
                call.ended = true;
                --component->callCount;
            }
            if (call.function) call.function();
            else if (!component->Call(call.method)) {
                LogError(std::string(component->ClassName()) + " has no method " + call.method);
            }
            // The callback may have destroyed the component, so the Ref is read again before the
            // next round.
            component = call.component;
        }
    }
    std::erase_if(all, [](const DelayedCall& call) { return call.ended || !call.component; });
}

void Component::CallLater(std::string method, float delay) {
    DelayedCalls::Add(*this, std::move(method), nullptr, delay, 0);
}
void Component::CallRepeatedly(std::string method, float delay, float interval) {
    DelayedCalls::Add(*this, std::move(method), nullptr, delay, interval);
}
void Component::CallLater(std::function<void()> function, float delay) {
    DelayedCalls::Add(*this, {}, std::move(function), delay, 0);
}
void Component::CancelCall(std::string_view method) { DelayedCalls::Cancel(*this, method); }
void Component::CancelCalls() { DelayedCalls::CancelAll(*this); }

}   // namespace engine
