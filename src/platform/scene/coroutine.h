#pragma once

#include <coroutine>
#include <functional>

#include "platform/scene/ref.h"

namespace engine {

class Component;

// What a coroutine can co_await.
struct Seconds {
    float seconds;
};   // game time
struct RealSeconds {
    float seconds;
};   // ignores the time scale
struct NextFrame {};
struct NextStep {};     // the next physics step; there are none at time scale 0
struct EndOfFrame {};   // after drawing
struct Until {
    std::function<bool()> condition;
};

struct CoroutineState;

// A timed sequence, written as one function that suspends:
//
//     Coroutine Worker::Shoot(Aim aim) {
//         glow->Show();
//         co_await Seconds(charge);
//         glow->Hide();
//         Fire(bulletName, muzzle->WorldPosition(), Direction(aim));
//     }
//
// StartCoroutine(Shoot(aim)) runs it until its first suspension. It stops when the node that started it is deactivated
// or destroyed, or when its `this` is destroyed. `co_await Shoot(aim)` runs it as a child of the awaiting coroutine.
//
// Take parameters by value: references and views would dangle. Never write a coroutine as a capturing lambda.
class [[nodiscard]] Coroutine {
public:
    struct promise_type;

    Coroutine() = default;
    explicit Coroutine(CoroutineState* state);
    Coroutine(const Coroutine& other);
    Coroutine(Coroutine&& other) noexcept : state(other.state) { other.state = nullptr; }
    Coroutine& operator=(Coroutine other) noexcept {
        std::swap(state, other.state);
        return *this;
    }
    ~Coroutine();

    bool IsRunning() const;
    // A coroutine that stops itself keeps running until its next suspension.
    void Stop();

private:
    friend class Coroutines;
    CoroutineState* state = nullptr;
};

// A started coroutine. Unlike Coroutine, it may be discarded.
class CoroutineHandle : public Coroutine {
public:
    CoroutineHandle() = default;
    CoroutineHandle(Coroutine coroutine) : Coroutine(std::move(coroutine)) {}
};

// Anything with IsRunning() can be awaited, such as tweens and sounds.
template <class Type>
concept Awaitable = requires(const Type& type) {
    { type.IsRunning() } -> std::convertible_to<bool>;
};

struct Coroutine::promise_type {
    // `ready` is true if there is no need to suspend.
    struct Awaiter {
        bool ready;
        bool await_ready() const { return ready; }
        void await_suspend(std::coroutine_handle<>) const {}
        void await_resume() const {}
    };

    promise_type() : promise_type(static_cast<Object*>(nullptr)) {}
    template <class Self, class... Arguments>
    explicit promise_type(Self& self, Arguments&...) : promise_type(MemberOf(self)) {}

    Coroutine get_return_object() { return Coroutine(state); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() const {}
    [[noreturn]] void unhandled_exception() const;

    Awaiter await_transform(Seconds wait);
    Awaiter await_transform(RealSeconds wait);
    Awaiter await_transform(NextFrame);
    Awaiter await_transform(NextStep);
    Awaiter await_transform(EndOfFrame);
    Awaiter await_transform(Until wait);
    Awaiter await_transform(Coroutine coroutine);
    template <Awaitable Other>
        requires(!std::is_base_of_v<Coroutine, Other>)
    Awaiter await_transform(Other other) {
        return await_transform(Until{[other] { return !other.IsRunning(); }});
    }

    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);

private:
    explicit promise_type(Object* self);
    template <class Self>
    static Object* MemberOf(Self& self) {
        if constexpr (std::is_base_of_v<Object, Self>) return const_cast<std::remove_const_t<Self>*>(&self);
        else return nullptr;
    }

    CoroutineState* state;
};

// The scheduler. Resumes coroutines in the order in which they were started.
class Coroutines {
public:
    static Coroutine Start(Component& owner, Coroutine coroutine);
    static void StopAll(Component& owner);

    // Called by the scene's frame loop.
    static void AfterStep();
    static void AfterFrame();
    static void AfterDrawing();
    static size_t Count();

private:
    friend class Coroutine;
    friend struct Coroutine::promise_type;
    static void Resume(CoroutineState& state);
    static void End(CoroutineState& state);
    template <class Due>
    static void ResumeAll(Due due);
};

}   // namespace engine
