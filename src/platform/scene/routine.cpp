// The coroutine scheduler. Started coroutines are kept in one list, in start order. co_await records what a coroutine
// is waiting for, and the scene polls the list after each physics step, after the updates and after drawing. When an
// awaited coroutine finishes, its waiter resumes immediately. C++20 has no scheduler of its own, and this one has to
// follow game time and the lifetimes of components.

#include "platform/scene/routine.h"

#include <cstdlib>

#include "platform/base/log.h"
#include "platform/scene/stage.h"

namespace engine {

// Reference-counted state shared by the handles and the scheduler. Outlives the coroutine frame.
struct RoutineState {
    enum class Wait : uint8_t { None, Time, RealTime, Frame, Step, FrameEnd, Condition, Awaited };

    std::coroutine_handle<> handle;
    int refCount = 0;
    bool started = false, executing = false, ended = false;
    bool isChild = false;   // started by co_await, so stops with its waiter

    Ref<Component> owner;
    Ref<Mortal> self;   // `this`, if the coroutine is a member function
    // Tells a coroutine that never had a `self` from one whose `self` has died; the Ref is null in
    // both cases.
    bool hasSelf = false;

    Wait wait = Wait::None;
    // For a Step wait this holds the number of the step in which it began, not a time.
    double due = 0;          // ticks
    int64_t waitFrame = 0;   // the frame in which the wait began
    std::function<bool()> condition;
    Routine awaited;
    // Not counted, because the waiter already holds this state through `awaited`, and two counted
    // handles would keep each other alive. Resume and End clear it when the waiter stops waiting.
    RoutineState* waiter = nullptr;   // resumed as soon as this one finishes
};

namespace {

std::vector<Routine>& All() {
    static auto* all = new std::vector<Routine>;
    return *all;
}

#if defined(__has_feature)
#if __has_feature(address_sanitizer)
#define NO_FRAME_POOL
#endif
#endif

#ifndef NO_FRAME_POOL
// Coroutine frames are recycled through free lists, one per multiple of `granularity` bytes.
constexpr size_t granularity = 64, sizeClasses = 32;
std::vector<void*>* FreeFrames() {
    static auto* lists = new std::vector<void*>[sizeClasses];
    return lists;
}
#endif

}   // namespace

void* Routine::promise_type::operator new(size_t size) {
#ifndef NO_FRAME_POOL
    // Rounds up to whole units: 100 bytes give class 2, a block of 128. The largest recycled block
    // is class 31, or 1984 bytes; bigger frames go straight to the heap.
    size_t sizeClass = (size + granularity - 1) / granularity;
    if (sizeClass < sizeClasses) {
        std::vector<void*>& list = FreeFrames()[sizeClass];
        if (list.empty()) return ::operator new(sizeClass* granularity);
        void* memory = list.back();
        list.pop_back();
        return memory;
    }
#endif
    return ::operator new(size);
}

void Routine::promise_type::operator delete(void* memory, [[maybe_unused]] size_t size) {
#ifndef NO_FRAME_POOL
    // This must match the calculation in operator new, so that a block returns to the list of its
    // own size.
    size_t sizeClass = (size + granularity - 1) / granularity;
    if (sizeClass < sizeClasses) return FreeFrames()[sizeClass].push_back(memory);
#endif
    ::operator delete(memory);
}

Routine::promise_type::promise_type(Mortal* self) : state(new RoutineState) {
    state->handle = std::coroutine_handle<promise_type>::from_promise(*this);
    state->self = self;
    state->hasSelf = self != nullptr;
}

void Routine::promise_type::unhandled_exception() const {
    LogFault("unhandled exception in a coroutine");
    std::terminate();
}

Routine::Routine(RoutineState* state) : state(state) {
    if (state) ++state->refCount;
}

Routine::Routine(const Routine& other) : Routine(other.state) {}

Routine::~Routine() {
    // The scheduler's list holds a handle too, so a started coroutine runs on when its caller
    // drops the one it got.
    if (!state || --state->refCount > 0) return;
    if (!state->ended && state->handle) state->handle.destroy();   // never started
    delete state;
}

bool Routine::IsRunning() const { return state && state->started && !state->ended; }

void Routine::Stop() {
    if (IsRunning()) Routines::End(*state);
}

// Awaitables

namespace {

Routine::promise_type::Wait Suspend(RoutineState& state, RoutineState::Wait wait, double due = 0) {
    state.wait = wait;
    state.due = due;
    state.waitFrame = Time::FrameCount();
    // False means not ready, so the coroutine suspends. The overloads below return true when there
    // is nothing to wait for.
    return {false};
}

}   // namespace

Routine::promise_type::Wait Routine::promise_type::await_transform(Seconds wait) {
    return Suspend(*state, RoutineState::Wait::Time, Time::Ticks() + Time::ToTicks(wait.seconds));
}
Routine::promise_type::Wait Routine::promise_type::await_transform(RealSeconds wait) {
    return Suspend(*state, RoutineState::Wait::RealTime, Time::RealTicks() + Time::ToTicks(wait.seconds));
}
Routine::promise_type::Wait Routine::promise_type::await_transform(NextFrame) {
    return Suspend(*state, RoutineState::Wait::Frame);
}
Routine::promise_type::Wait Routine::promise_type::await_transform(NextStep) {
    return Suspend(*state, RoutineState::Wait::Step, Stage::StepNumber());
}
Routine::promise_type::Wait Routine::promise_type::await_transform(EndOfFrame) {
    return Suspend(*state, RoutineState::Wait::FrameEnd);
}
Routine::promise_type::Wait Routine::promise_type::await_transform(Until wait) {
    if (wait.condition()) return {true};
    state->condition = std::move(wait.condition);
    return Suspend(*state, RoutineState::Wait::Condition);
}
Routine::promise_type::Wait Routine::promise_type::await_transform(Routine coroutine) {
    if (!coroutine.state) return {true};
    // A coroutine that hasn't started becomes a child, run on behalf of the waiter's owner. One
    // that is already running is only waited for, and goes on if the waiter stops.
    if (!coroutine.state->started) {
        coroutine.state->isChild = true;
        Component* owner = state->owner;
        if (!owner) return {true};
        Routines::Start(*owner, coroutine).IsRunning();
    }
    // The child may have finished during Start, without ever suspending.
    if (!coroutine.IsRunning()) return {true};
    // Only the first waiter is resumed at once. Any others find out when AfterFrame polls them.
    if (!coroutine.state->waiter) coroutine.state->waiter = state;
    state->awaited = std::move(coroutine);
    return Suspend(*state, RoutineState::Wait::Awaited);
}

// Scheduling

Routine Routines::Start(Component& owner, Routine coroutine) {
    RoutineState* state = coroutine.state;
    // If the owner can't run coroutines or this one has already started, the caller gets an empty
    // handle, which counts as not running.
    if (!state || state->started || !owner.GetNode() || !owner.GetNode()->IsLive() || owner.doomed ||
        owner.GetNode()->IsDoomed()) {
        return {};
    }
    state->started = true;
    state->owner = &owner;
    ++owner.routineCount;
    All().push_back(coroutine);
    // Runs the coroutine up to its first suspension before Start returns. It is counted and listed
    // by then, as End takes it off the owner's count if it finishes at once.
    Resume(*state);
    return coroutine;
}

void Routines::Resume(RoutineState& state) {
    Routine keepAlive(&state);   // the last handle may be released while it runs
    state.wait = RoutineState::Wait::None;
    state.condition = nullptr;
    if (state.awaited.state && state.awaited.state->waiter == &state) state.awaited.state->waiter = nullptr;
    state.awaited = {};
    state.executing = true;
    state.handle.resume();
    state.executing = false;
    // The coroutine was stopped while it was executing, when its frame could not be destroyed, so
    // that happens now. Its waiter isn't resumed here but by the next AfterFrame.
    if (state.ended) std::exchange(state.handle, nullptr).destroy();
    else if (state.handle.done()) {
        End(state);
        if (state.waiter && !state.waiter->executing) Resume(*state.waiter);
    }
}

void Routines::End(RoutineState& state) {
    Routine keepAlive(&state);
    // Set first, so that IsRunning is false for anything that the cleanup below calls, and a
    // second Stop does nothing.
    state.ended = true;
    if (Component* owner = state.owner) --owner->routineCount;
    state.condition = nullptr;
    Routine awaited = std::move(state.awaited);
    if (awaited.state && awaited.state->waiter == &state) awaited.state->waiter = nullptr;
    // Stopping a child ends what it awaits in turn, so a whole chain of children stops with the
    // outermost waiter.
    if (awaited.state && awaited.state->isChild) awaited.Stop();
    if (!state.executing) std::exchange(state.handle, nullptr).destroy();   // otherwise Resume destroys it
}

void Routines::StopAll(Component& owner) {
    if (owner.routineCount == 0) return;
    // End leaves the entry in the list, to be erased by ResumeAll, so the indices stay in step
    // here.
    for (size_t index = 0; index < All().size(); ++index) {
        Routine coroutine = All()[index];
        if (coroutine.IsRunning() && coroutine.state->owner.Get() == &owner) End(*coroutine.state);
    }
}

template <class Due>
void Routines::ResumeAll(Due due) {
    // The count is taken once, so coroutines started during this pass are not polled until the
    // next.
    for (size_t index = 0, count = All().size(); index < count; ++index) {
        Routine coroutine = All()[index];   // a copy: starting a coroutine may reallocate the list
        if (!coroutine.IsRunning() || coroutine.state->executing) continue;
        RoutineState& state = *coroutine.state;
        // The owner or the object whose member function this is has been destroyed or pooled, so
        // the coroutine must not run again.
        if (!state.owner || (state.hasSelf && !state.self)) End(state);
        else if (due(state)) Resume(state);
    }
    std::erase_if(All(), [](const Routine& coroutine) { return !coroutine.IsRunning(); });
}

void Routines::AfterStep() {
    ResumeAll(
        [](RoutineState& state) { return state.wait == RoutineState::Wait::Step && state.due < Stage::StepNumber(); });
}

void Routines::AfterFrame() {
    auto due = [](RoutineState& state) {
        switch (state.wait) {
            // Catches what Resume didn't wake: second waiters, and those whose awaited coroutine
            // was stopped.
            case RoutineState::Wait::Awaited: return !state.awaited.IsRunning();
            case RoutineState::Wait::Condition: return state.condition();
            case RoutineState::Wait::Frame: return state.waitFrame < Time::FrameCount();
            // The frame check makes even a wait of zero seconds last until a later frame.
            case RoutineState::Wait::Time: return state.waitFrame < Time::FrameCount() && state.due <= Time::Ticks();
            case RoutineState::Wait::RealTime:
                return state.waitFrame < Time::FrameCount() && state.due <= Time::RealTicks();
            // Step and FrameEnd waits are left to the other two polls.
            default: return false;
        }
    };
    ResumeAll(due);
}

void Routines::AfterDrawing() {
    ResumeAll([](RoutineState& state) { return state.wait == RoutineState::Wait::FrameEnd; });
}

// Includes coroutines that have ended since the last poll erased such entries.
size_t Routines::Count() { return All().size(); }

}   // namespace engine
