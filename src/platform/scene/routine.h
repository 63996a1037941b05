#pragma once

#include <coroutine>
#include <functional>

#include "platform/scene/ref.h"

namespace engine {

class Component;

// What a routine can wait for.
struct Seconds {
    float seconds;
};   // of game time
struct RealSeconds {
    float seconds;
};   // also while the game stands still
struct NextFrame {};
struct NextStep {};     // the next physics step; none while the game stands still
struct EndOfFrame {};   // after the picture has been drawn
struct Until {
    std::function<bool()> condition;
};

struct RoutineState;

// A timed sequence, written as one function with waits in it:
//
//     Routine Worker::Shoot(Aim aim) {
//         glow->Show();
//         co_await Seconds(charge);
//         glow->Hide();
//         Fire(bulletName, muzzle->Position(), Direction(aim));
//     }
//
// Start(Shoot(aim)) runs it up to its first wait. It ends when the node that started it is deactivated or destroyed,
// or when the object whose member it is has gone. `co_await Shoot(aim)` runs it as a piece of the routine that waits.
//
// Take parameters by value: references and views end before the routine does. Never write one as a capturing lambda.
class [[nodiscard]] Routine {
public:
    struct promise_type;

    Routine() = default;
    explicit Routine(RoutineState* state);
    Routine(const Routine& other);
    Routine(Routine&& other) noexcept : state(other.state) { other.state = nullptr; }
    Routine& operator=(Routine other) noexcept {
        std::swap(state, other.state);
        return *this;
    }
    ~Routine();

    bool IsRunning() const;
    // The current leg finishes, if it stops itself.
    void Stop();

private:
    friend class Routines;
    RoutineState* state = nullptr;
};

// One that has been started; what it is kept for is up to the caller.
class Running : public Routine {
public:
    Running() = default;
    Running(Routine routine) : Routine(std::move(routine)) {}
};

// Whatever tells whether it still runs can be waited for: tweens, sounds.
template <class Type>
concept Runs = requires(const Type& type) {
    { type.IsRunning() } -> std::convertible_to<bool>;
};

struct Routine::promise_type {
    // The waits say whether the routine has to be left at all.
    struct Wait {
        bool ready;
        bool await_ready() const { return ready; }
        void await_suspend(std::coroutine_handle<>) const {}
        void await_resume() const {}
    };

    promise_type() : promise_type(static_cast<Mortal*>(nullptr)) {}
    template <class Self, class... Arguments>
    explicit promise_type(Self& self, Arguments&...) : promise_type(MemberOf(self)) {}

    Routine get_return_object() { return Routine(state); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() const {}
    [[noreturn]] void unhandled_exception() const;

    Wait await_transform(Seconds wait);
    Wait await_transform(RealSeconds wait);
    Wait await_transform(NextFrame);
    Wait await_transform(NextStep);
    Wait await_transform(EndOfFrame);
    Wait await_transform(Until wait);
    Wait await_transform(Routine routine);
    template <Runs Other>
        requires(!std::is_base_of_v<Routine, Other>)
    Wait await_transform(Other other) {
        return await_transform(Until{[other] { return !other.IsRunning(); }});
    }

    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);

private:
    explicit promise_type(Mortal* member);
    template <class Self>
    static Mortal* MemberOf(Self& self) {
        if constexpr (std::is_base_of_v<Mortal, Self>) return const_cast<std::remove_const_t<Self>*>(&self);
        else return nullptr;
    }

    RoutineState* state;
};

// All that run, in the order in which they were started.
class Routines {
public:
    static Routine Start(Component& starter, Routine routine);
    static void StopAll(Component& starter);

    // Called by the frame.
    static void AfterStep();
    static void AfterFrame();
    static void AfterDrawing();
    static size_t Count();

private:
    friend class Routine;
    friend struct Routine::promise_type;
    static void Resume(RoutineState& state);
    static void End(RoutineState& state);
    template <class Due>
    static void ResumeAll(Due due);
};

}   // namespace engine
