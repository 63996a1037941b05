// The coroutine scheduler. Started coroutines are kept in one list, in start order. co_await records what a coroutine
// is waiting for, and the scene polls the list after each physics step, after the updates and after drawing. When an
// awaited coroutine finishes, its waiter resumes immediately. C++20 has no scheduler of its own, and this one has to
// follow game time and the lifetimes of components.

#include "platform/scene/coroutine.h"

#include <cstdlib>

#include "platform/base/log.h"
#include "platform/scene/scene.h"

namespace engine {

// Reference-counted state shared by the handles and the scheduler. Outlives the coroutine frame.
struct CoroutineState {
    enum class Wait : uint8_t { None, Time, RealTime, Frame, Step, FrameEnd, Condition, Awaited };

    std::coroutine_handle<> handle;
    int refCount = 0;
    bool started = false, executing = false, ended = false;
    bool isChild = false;   // started by co_await, so stops with its waiter

    Ref<Component> owner;
    Ref<Object> self;   // `this`, if the coroutine is a member function
    bool hasSelf = false;

    Wait wait = Wait::None;
    double due = 0;          // ticks
    int64_t waitFrame = 0;   // the frame in which the wait began
    std::function<bool()> condition;
    Coroutine awaited;
    CoroutineState* waiter = nullptr;   // resumed as soon as this one finishes

    // False once it was stopped, or its owner or `this` was destroyed or returned to the pool.
    bool CanResume() const { return !ended && owner && (!hasSelf || self); }
};

namespace {

std::vector<Coroutine>& All() {
    static auto* all = new std::vector<Coroutine>;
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

void* Coroutine::promise_type::operator new(size_t size) {
#ifndef NO_FRAME_POOL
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

void Coroutine::promise_type::operator delete(void* memory, [[maybe_unused]] size_t size) {
#ifndef NO_FRAME_POOL
    size_t sizeClass = (size + granularity - 1) / granularity;
    if (sizeClass < sizeClasses) return FreeFrames()[sizeClass].push_back(memory);
#endif
    ::operator delete(memory);
}

Coroutine::promise_type::promise_type(Object* self) : state(new CoroutineState) {
    state->handle = std::coroutine_handle<promise_type>::from_promise(*this);
    state->self = self;
    state->hasSelf = self != nullptr;
}

void Coroutine::promise_type::unhandled_exception() const {
    LogError("unhandled exception in a coroutine");
    std::terminate();
}

Coroutine::Coroutine(CoroutineState* state) : state(state) {
    if (state) ++state->refCount;
}

Coroutine::Coroutine(const Coroutine& other) : Coroutine(other.state) {}

Coroutine::~Coroutine() {
    if (!state || --state->refCount > 0) return;
    if (!state->ended && state->handle) state->handle.destroy();   // never started
    delete state;
}

bool Coroutine::IsRunning() const { return state && state->started && !state->ended; }

void Coroutine::Stop() {
    if (IsRunning()) Coroutines::End(*state);
}

// Awaitables

namespace {

Coroutine::promise_type::Awaiter Suspend(CoroutineState& state, CoroutineState::Wait wait, double due = 0) {
    state.wait = wait;
    state.due = due;
    state.waitFrame = Time::FrameCount();
    return {false};
}

}   // namespace

Coroutine::promise_type::Awaiter Coroutine::promise_type::await_transform(Seconds wait) {
    return Suspend(*state, CoroutineState::Wait::Time, Time::Ticks() + Time::ToTicks(wait.seconds));
}
Coroutine::promise_type::Awaiter Coroutine::promise_type::await_transform(RealSeconds wait) {
    return Suspend(*state, CoroutineState::Wait::RealTime, Time::RealTicks() + Time::ToTicks(wait.seconds));
}
Coroutine::promise_type::Awaiter Coroutine::promise_type::await_transform(NextFrame) {
    return Suspend(*state, CoroutineState::Wait::Frame);
}
Coroutine::promise_type::Awaiter Coroutine::promise_type::await_transform(NextStep) {
    return Suspend(*state, CoroutineState::Wait::Step, Scene::StepNumber());
}
Coroutine::promise_type::Awaiter Coroutine::promise_type::await_transform(EndOfFrame) {
    return Suspend(*state, CoroutineState::Wait::FrameEnd);
}
Coroutine::promise_type::Awaiter Coroutine::promise_type::await_transform(Until wait) {
    if (wait.condition()) return {true};
    state->condition = std::move(wait.condition);
    return Suspend(*state, CoroutineState::Wait::Condition);
}
Coroutine::promise_type::Awaiter Coroutine::promise_type::await_transform(Coroutine coroutine) {
    if (coroutine.state && !coroutine.state->started && state->CanResume()) {
        coroutine.state->isChild = true;
        std::ignore = Coroutines::Start(*state->owner, coroutine);
    }
    // A coroutine that was stopped while it ran ends here, along with the child that it has just started.
    if (!state->CanResume()) {
        if (coroutine.state && coroutine.state->isChild && !coroutine.state->waiter) coroutine.Stop();
        return {false};
    }
    if (!coroutine.IsRunning()) return {true};
    if (!coroutine.state->waiter) coroutine.state->waiter = state;
    state->awaited = std::move(coroutine);
    return Suspend(*state, CoroutineState::Wait::Awaited);
}

// Scheduling

Coroutine Coroutines::Start(Component& owner, Coroutine coroutine) {
    CoroutineState* state = coroutine.state;
    Node* node = owner.GetNode();
    if (!state || state->started || !node) return {};
    node->CompleteActivation();   // the caller may be an ancestor's OnCreate or OnEnable
    if (!node->IsActiveInHierarchy() || owner.IsPendingDestroy()) return {};
    state->started = true;
    state->owner = &owner;
    ++owner.coroutineCount;
    All().push_back(coroutine);
    Resume(*state);
    return coroutine;
}

void Coroutines::Resume(CoroutineState& state) {
    Coroutine keepAlive(&state);   // the last handle may be released while it runs
    state.wait = CoroutineState::Wait::None;
    state.condition = nullptr;
    if (state.awaited.state && state.awaited.state->waiter == &state) state.awaited.state->waiter = nullptr;
    state.awaited = {};
    state.executing = true;
    state.handle.resume();
    state.executing = false;
    if (state.ended) std::exchange(state.handle, nullptr).destroy();
    else if (state.handle.done()) {
        End(state);
        if (state.waiter && !state.waiter->executing && state.waiter->CanResume()) Resume(*state.waiter);
    }
}

void Coroutines::End(CoroutineState& state) {
    Coroutine keepAlive(&state);
    state.ended = true;
    if (Component* owner = state.owner) --owner->coroutineCount;
    state.condition = nullptr;
    Coroutine awaited = std::move(state.awaited);
    if (awaited.state && awaited.state->waiter == &state) awaited.state->waiter = nullptr;
    if (awaited.state && awaited.state->isChild) awaited.Stop();
    if (!state.executing) std::exchange(state.handle, nullptr).destroy();   // otherwise Resume destroys it
}

void Coroutines::StopAll(Component& owner) {
    if (owner.coroutineCount == 0) return;
    for (size_t index = 0; index < All().size(); ++index) {
        Coroutine coroutine = All()[index];
        if (coroutine.IsRunning() && coroutine.state->owner.Get() == &owner) End(*coroutine.state);
    }
}

template <class Due>
void Coroutines::ResumeAll(Due due) {
    for (size_t index = 0, count = All().size(); index < count; ++index) {
        Coroutine coroutine = All()[index];   // a copy: starting a coroutine may reallocate the list
        if (!coroutine.IsRunning() || coroutine.state->executing) continue;
        CoroutineState& state = *coroutine.state;
        if (!state.CanResume()) End(state);
        else if (due(state)) Resume(state);
    }
    std::erase_if(All(), [](const Coroutine& coroutine) { return !coroutine.IsRunning(); });
}

void Coroutines::AfterStep() {
    ResumeAll([](CoroutineState& state) {
        return state.wait == CoroutineState::Wait::Step && state.due < Scene::StepNumber();
    });
}

void Coroutines::AfterFrame() {
    auto due = [](CoroutineState& state) {
        switch (state.wait) {
            case CoroutineState::Wait::Awaited: return !state.awaited.IsRunning();
            case CoroutineState::Wait::Condition: return state.condition();
            case CoroutineState::Wait::Frame: return state.waitFrame < Time::FrameCount();
            case CoroutineState::Wait::Time: return state.waitFrame < Time::FrameCount() && state.due <= Time::Ticks();
            case CoroutineState::Wait::RealTime:
                return state.waitFrame < Time::FrameCount() && state.due <= Time::RealTicks();
            default: return false;
        }
    };
    ResumeAll(due);
}

void Coroutines::AfterDrawing() {
    ResumeAll([](CoroutineState& state) { return state.wait == CoroutineState::Wait::FrameEnd; });
}

size_t Coroutines::Count() { return All().size(); }

}   // namespace engine
