#include "platform/scene/routine.h"

#include <cstdlib>

#include "platform/base/log.h"
#include "platform/scene/stage.h"

namespace engine {

// What is known of a routine, also after its frame has gone. Handles and the list of all share it.
struct RoutineState {
    enum class Wait : uint8_t { None, Time, RealTime, Frame, Step, FrameEnd, Condition, Piece };

    std::coroutine_handle<> body;
    int users = 0;
    bool begun = false, inLeg = false, ended = false;
    bool isPiece = false;   // of the routine that waits for it

    Ref<Component> starter;
    Ref<Mortal> member;
    bool hasMember = false;

    Wait wait = Wait::None;
    double due = 0;      // ticks
    int64_t since = 0;   // the frame in which the wait began
    std::function<bool()> condition;
    Routine piece;                    // what it waits for
    RoutineState* waiter = nullptr;   // who goes on as soon as this one is done
};

namespace {

std::vector<Routine>& All() {
    static auto* all = new std::vector<Routine>;
    return *all;
}

#if defined(__has_feature)
#if __has_feature(address_sanitizer)
#define PLAIN_FRAMES
#endif
#endif

#ifndef PLAIN_FRAMES
// Frames of like size are used again. Each list holds blocks of a multiple of this many bytes.
constexpr size_t grain = 64, sizes = 32;
std::vector<void*>* FreeFrames() {
    static auto* lists = new std::vector<void*>[sizes];
    return lists;
}
#endif

}   // namespace

void* Routine::promise_type::operator new(size_t size) {
#ifndef PLAIN_FRAMES
    size_t place = (size + grain - 1) / grain;
    if (place < sizes) {
        std::vector<void*>& list = FreeFrames()[place];
        if (list.empty()) return ::operator new(place* grain);
        void* memory = list.back();
        list.pop_back();
        return memory;
    }
#endif
    return ::operator new(size);
}

void Routine::promise_type::operator delete(void* memory, [[maybe_unused]] size_t size) {
#ifndef PLAIN_FRAMES
    size_t place = (size + grain - 1) / grain;
    if (place < sizes) return FreeFrames()[place].push_back(memory);
#endif
    ::operator delete(memory);
}

Routine::promise_type::promise_type(Mortal* member) : state(new RoutineState) {
    state->body = std::coroutine_handle<promise_type>::from_promise(*this);
    state->member = member;
    state->hasMember = member != nullptr;
}

void Routine::promise_type::unhandled_exception() const {
    LogFault("a routine threw");
    std::terminate();
}

Routine::Routine(RoutineState* state) : state(state) {
    if (state) ++state->users;
}

Routine::Routine(const Routine& other) : Routine(other.state) {}

Routine::~Routine() {
    if (!state || --state->users > 0) return;
    if (!state->ended && state->body) state->body.destroy();   // never started
    delete state;
}

bool Routine::IsRunning() const { return state && state->begun && !state->ended; }

void Routine::Stop() {
    if (IsRunning()) Routines::End(*state);
}

// Waits

namespace {

Routine::promise_type::Wait Leave(RoutineState& state, RoutineState::Wait wait, double due = 0) {
    state.wait = wait;
    state.due = due;
    state.since = Time::FrameCount();
    return {false};
}

}   // namespace

Routine::promise_type::Wait Routine::promise_type::await_transform(Seconds wait) {
    return Leave(*state, RoutineState::Wait::Time, Time::Ticks() + Time::ToTicks(wait.seconds));
}
Routine::promise_type::Wait Routine::promise_type::await_transform(RealSeconds wait) {
    return Leave(*state, RoutineState::Wait::RealTime, Time::RealTicks() + Time::ToTicks(wait.seconds));
}
Routine::promise_type::Wait Routine::promise_type::await_transform(NextFrame) {
    return Leave(*state, RoutineState::Wait::Frame);
}
Routine::promise_type::Wait Routine::promise_type::await_transform(NextStep) {
    return Leave(*state, RoutineState::Wait::Step, Stage::StepNumber());
}
Routine::promise_type::Wait Routine::promise_type::await_transform(EndOfFrame) {
    return Leave(*state, RoutineState::Wait::FrameEnd);
}
Routine::promise_type::Wait Routine::promise_type::await_transform(Until wait) {
    if (wait.condition()) return {true};
    state->condition = std::move(wait.condition);
    return Leave(*state, RoutineState::Wait::Condition);
}
Routine::promise_type::Wait Routine::promise_type::await_transform(Routine routine) {
    if (!routine.state) return {true};
    if (!routine.state->begun) {
        routine.state->isPiece = true;
        Component* starter = state->starter;
        if (!starter) return {true};
        Routines::Start(*starter, routine).IsRunning();
    }
    if (!routine.IsRunning()) return {true};
    if (!routine.state->waiter) routine.state->waiter = state;
    state->piece = std::move(routine);
    return Leave(*state, RoutineState::Wait::Piece);
}

// Running

Routine Routines::Start(Component& starter, Routine routine) {
    RoutineState* state = routine.state;
    if (!state || state->begun || !starter.GetNode() || !starter.GetNode()->IsLive() || starter.doomed ||
        starter.GetNode()->IsDoomed()) {
        return {};
    }
    state->begun = true;
    state->starter = &starter;
    ++starter.routineCount;
    All().push_back(routine);
    Resume(*state);
    return routine;
}

void Routines::Resume(RoutineState& state) {
    Routine keep(&state);   // it may end in this leg, and with it the last that knew it
    state.wait = RoutineState::Wait::None;
    state.condition = nullptr;
    if (state.piece.state && state.piece.state->waiter == &state) state.piece.state->waiter = nullptr;
    state.piece = {};
    state.inLeg = true;
    state.body.resume();
    state.inLeg = false;
    if (state.ended) std::exchange(state.body, nullptr).destroy();
    else if (state.body.done()) {
        End(state);
        if (state.waiter && !state.waiter->inLeg) Resume(*state.waiter);
    }
}

void Routines::End(RoutineState& state) {
    Routine keep(&state);
    state.ended = true;
    if (Component* starter = state.starter) --starter->routineCount;
    state.condition = nullptr;
    Routine piece = std::move(state.piece);
    if (piece.state && piece.state->waiter == &state) piece.state->waiter = nullptr;
    if (piece.state && piece.state->isPiece) piece.Stop();
    if (!state.inLeg) std::exchange(state.body, nullptr).destroy();   // else when the leg has finished
}

void Routines::StopAll(Component& starter) {
    if (starter.routineCount == 0) return;
    for (size_t index = 0; index < All().size(); ++index) {
        Routine routine = All()[index];
        if (routine.IsRunning() && routine.state->starter.Get() == &starter) End(*routine.state);
    }
}

template <class Due>
void Routines::ResumeAll(Due due) {
    for (size_t index = 0, count = All().size(); index < count; ++index) {
        Routine routine = All()[index];   // new ones may move the list
        if (!routine.IsRunning() || routine.state->inLeg) continue;
        RoutineState& state = *routine.state;
        if (!state.starter || (state.hasMember && !state.member)) End(state);
        else if (due(state)) Resume(state);
    }
    std::erase_if(All(), [](const Routine& routine) { return !routine.IsRunning(); });
}

void Routines::AfterStep() {
    ResumeAll(
        [](RoutineState& state) { return state.wait == RoutineState::Wait::Step && state.due < Stage::StepNumber(); });
}

void Routines::AfterFrame() {
    auto due = [](RoutineState& state) {
        switch (state.wait) {
            case RoutineState::Wait::Piece: return !state.piece.IsRunning();
            case RoutineState::Wait::Condition: return state.condition();
            case RoutineState::Wait::Frame: return state.since < Time::FrameCount();
            case RoutineState::Wait::Time: return state.since < Time::FrameCount() && state.due <= Time::Ticks();
            case RoutineState::Wait::RealTime:
                return state.since < Time::FrameCount() && state.due <= Time::RealTicks();
            default: return false;
        }
    };
    ResumeAll(due);
}

void Routines::AfterDrawing() {
    ResumeAll([](RoutineState& state) { return state.wait == RoutineState::Wait::FrameEnd; });
}

size_t Routines::Count() { return All().size(); }

}   // namespace engine
