#include "platform/scene/delayed_calls.h"

#include <deque>

#include "platform/base/log.h"
#include "platform/scene/time.h"

namespace engine {

namespace {

struct Delayed {
    Ref<Component> component;
    std::string operation;
    std::function<void()> function;
    double due, every;   // ticks; never again at 0
    bool ended = false;
};

// A deque, since a call may ask for further ones.
std::deque<Delayed>& All() {
    static auto* all = new std::deque<Delayed>;
    return *all;
}

}   // namespace

void DelayedCalls::Add(Component& component, std::string operation, std::function<void()> function, float delay,
                       float every) {
    ++component.callCount;
    All().push_back({&component, std::move(operation), std::move(function), Time::Ticks() + Time::ToTicks(delay),
                     Time::ToTicks(every)});
}

void DelayedCalls::Cancel(Component& component, std::string_view operation) {
    for (Delayed& call : All()) {
        if (call.ended || call.component.Get() != &component || call.operation != operation) continue;
        call.ended = true;
        --component.callCount;
    }
}

void DelayedCalls::CancelAll(Component& component) {
    if (component.callCount == 0) return;
    for (Delayed& call : All()) call.ended = call.ended || call.component.Get() == &component;
    component.callCount = 0;
}

void DelayedCalls::CallDue() {
    std::deque<Delayed>& all = All();
    for (size_t index = 0, count = all.size(); index < count; ++index) {
        Delayed& call = all[index];
        Component* component = call.component;
        // Several are due at once when the pause between them is shorter than a frame.
        while (component && !call.ended && call.due <= Time::Ticks()) {
            if (call.every > 0) call.due += call.every;
            else {
                call.ended = true;
                --component->callCount;
            }
            if (call.function) call.function();
            else if (!component->Call(call.operation)) {
                LogFault(std::string(component->ClassName()) + " has no operation " + call.operation);
            }
            component = call.component;
        }
    }
    std::erase_if(all, [](const Delayed& call) { return call.ended || !call.component; });
}

void Component::CallLater(std::string operation, float delay) {
    DelayedCalls::Add(*this, std::move(operation), nullptr, delay, 0);
}
void Component::CallRepeatedly(std::string operation, float delay, float every) {
    DelayedCalls::Add(*this, std::move(operation), nullptr, delay, every);
}
void Component::CallLater(std::function<void()> function, float delay) {
    DelayedCalls::Add(*this, {}, std::move(function), delay, 0);
}
void Component::CancelCall(std::string_view operation) { DelayedCalls::Cancel(*this, operation); }
void Component::CancelCalls() { DelayedCalls::CancelAll(*this); }

}   // namespace engine
