#pragma once

#include <deque>
#include <functional>
#include <optional>

#include "platform/scene/node.h"
#include "platform/scene/path.h"

namespace engine {

enum class Ease : uint8_t {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InExpo,
    OutExpo,
    InOutExpo,
    InBack,
    OutBack,
    InOutBack,
    OutElastic,
    OutBounce
};
float ApplyEase(Ease ease, float t);

// A tween's duration: either in seconds, or derived from a speed in units (or degrees) per second.
struct TweenDuration {
    float seconds = 0, speed = 0;

    TweenDuration(float seconds) : seconds(seconds) {}
    static TweenDuration FromSpeed(float speed) {
        TweenDuration duration(0);
        duration.speed = speed;
        return duration;
    }
    float ForDistance(float distance) const { return speed > 0 ? std::abs(distance) / speed : seconds; }
};

enum class Loop : uint8_t { Restart, PingPong };

struct TweenOptions {
    Ease ease = Ease::OutQuad;
    float delay = 0;
    int loops = 1;   // 0: forever
    Loop loop = Loop::Restart;
    bool realTime = false;   // ignore the time scale
    std::function<void()> onComplete = {};
};

class Tween;
// Runs tweens one after another, creating each when the previous one ends. The sequence ends with its owner.
// Stopping, pausing or resuming it does the same to its current step.
Tween Sequence(Node* owner, std::vector<std::function<Tween()>> steps);

// A handle to a tween, safe to use after the tween has ended. Coroutines can await it.
class Tween {
public:
    bool IsRunning() const;
    void Stop();     // keeps the current value; no onComplete
    void Finish();   // jumps to the end value and calls onComplete
    void Pause();
    void Resume();

private:
    friend class Tweens;
    friend Tween Sequence(Node*, std::vector<std::function<Tween()>>);
    uint32_t id = 0;
};

// Tweens keep running while their node is inactive, and stop when it is destroyed or returned to the pool. The start
// value is read after the delay.
Tween TweenWorldPosition(Node* node, Vec2 position, TweenDuration duration, TweenOptions options = {});
Tween TweenLocalPosition(Node* node, Vec2 position, TweenDuration duration, TweenOptions options = {});
Tween TweenLocalX(Node* node, float x, TweenDuration duration, TweenOptions options = {});
Tween TweenLocalY(Node* node, float y, TweenDuration duration, TweenOptions options = {});
Tween TweenLocalRotation(Node* node, float rotation, TweenDuration duration,
                         TweenOptions options = {});   // by the shortest arc
Tween TweenLocalRotationBy(Node* node, float degrees, TweenDuration duration,
                           TweenOptions options = {});   // may exceed a full turn
Tween TweenLocalScale(Node* node, Vec2 scale, TweenDuration duration, TweenOptions options = {});
inline Tween TweenLocalScale(Node* node, float scale, TweenDuration duration, TweenOptions options = {}) {
    return TweenLocalScale(node, Vec2{scale, scale}, duration, std::move(options));
}
// Shakes the node around its position with decreasing amplitude.
Tween Shake(Node* node, float distance, TweenDuration duration, TweenOptions options = {});

struct PathOptions {
    Curve curve = Curve::CatmullRom;
    bool local = false;                 // the points are in the parent's space
    std::optional<float> facing = {};   // if set, faces along the path: 0 for art that points right, -90 for up
};
// Moves the node from its current position through all the points.
Tween TweenPath(Node* node, std::vector<Vec2> points, TweenDuration duration, PathOptions pathOptions = {},
                TweenOptions options = {});

// Tweens any value: `apply` receives the interpolated value.
Tween TweenValue(Node* owner, float from, float to, TweenDuration duration, std::function<void(float)> apply,
                 TweenOptions options = {});
// The same, but it also stops when just the component is destroyed. Use this if `apply` touches the component.
Tween TweenValue(Component* owner, float from, float to, TweenDuration duration, std::function<void(float)> apply,
                 TweenOptions options = {});

class Tweens {
public:
    static void StopAll(Node& node);
    static void StopAll(Component& component);
    static void PauseAll(Node& node);   // doesn't affect tweens created later
    static void ResumeAll(Node& node);

    // Called once per frame.
    static void Advance();
    static size_t Count();

    // The primitive behind all tweens. `begin` captures the start value and returns the duration in seconds; `apply`
    // receives the eased progress.
    static Tween Run(Node* node, std::function<float()> begin, std::function<void(float)> apply, TweenOptions options);
    static Tween Run(Component* component, std::function<float()> begin, std::function<void(float)> apply,
                     TweenOptions options);

private:
    friend class Tween;
    friend Tween Sequence(Node*, std::vector<std::function<Tween()>>);
    struct State;
    static std::deque<State>& All();
    static State* Find(uint32_t number);
    static Tween Add(Node* node, Component* component, std::function<float()> begin, std::function<void(float)> apply,
                     TweenOptions options);
    static void SetPaused(State& running, bool paused);
    static void End(State& running, bool finished);
    static void Apply(State& running, double elapsed);
};

}   // namespace engine
