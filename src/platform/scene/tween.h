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
float Eased(Ease ease, float t);

// A tween's duration: either in seconds, or derived from a speed in units (or degrees) per second.
struct Pace {
    float seconds = 0, speed = 0;

    Pace(float seconds) : seconds(seconds) {}
    static Pace Speed(float speed) {
        Pace duration(0);
        duration.speed = speed;
        return duration;
    }
    float For(float distance) const { return speed > 0 ? std::abs(distance) / speed : seconds; }
};

enum class Loop : uint8_t { Again, BackAndForth };

struct Tweening {
    Ease ease = Ease::OutQuad;
    float delay = 0;
    int loops = 1;   // 0: forever
    Loop loop = Loop::Again;
    bool realTime = false;   // ignore the time scale
    std::function<void()> then = {};
};

class Tween;
// Runs tweens one after another, creating each when the previous one ends. The sequence ends with its owner.
Tween InOrder(Node* owner, std::vector<std::function<Tween()>> steps);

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
    friend Tween InOrder(Node*, std::vector<std::function<Tween()>>);
    uint32_t number = 0;
};

// Tweens keep running while their node is inactive, and stop when it is destroyed or returned to the pool. The start
// value is read after the delay.
Tween MoveTo(Node* node, Vec2 position, Pace duration, Tweening options = {});
Tween MovePlaceTo(Node* node, Vec2 position, Pace duration, Tweening options = {});
Tween MoveXTo(Node* node, float x, Pace duration, Tweening options = {});
Tween MoveYTo(Node* node, float y, Pace duration, Tweening options = {});
Tween TurnTo(Node* node, float rotation, Pace duration, Tweening options = {});   // by the shortest arc
Tween TurnBy(Node* node, float degrees, Pace duration, Tweening options = {});    // may exceed a full turn
Tween ScaleTo(Node* node, Vec2 scale, Pace duration, Tweening options = {});
inline Tween ScaleTo(Node* node, float scale, Pace duration, Tweening options = {}) {
    return ScaleTo(node, Vec2{scale, scale}, duration, std::move(options));
}
// Shakes the node around its position with decreasing amplitude.
Tween Shake(Node* node, float distance, Pace duration, Tweening options = {});

struct Way {
    Curve curve = Curve::CatmullRom;
    bool local = false;                 // the points are in the parent's space
    std::optional<float> facing = {};   // if set, faces along the path: 0 for art that points right, -90 for up
};
// Moves the node from its current position through all the points.
Tween MoveAlong(Node* node, std::vector<Vec2> points, Pace duration, Way pathOptions = {}, Tweening options = {});

// Tweens any value: `apply` receives the interpolated value.
Tween Change(Node* owner, float from, float to, Pace duration, std::function<void(float)> apply, Tweening options = {});

class Tweens {
public:
    static void StopAll(Node& node);
    static void PauseAll(Node& node);   // doesn't affect tweens created later
    static void ResumeAll(Node& node);

    // Called once per frame.
    static void Advance();
    static size_t Count();

    // The primitive behind all tweens. `begin` captures the start value and returns the duration in seconds; `apply`
    // receives the eased progress.
    static Tween Run(Node* node, std::function<float()> begin, std::function<void(float)> apply, Tweening options);

private:
    friend class Tween;
    friend Tween InOrder(Node*, std::vector<std::function<Tween()>>);
    struct Running;
    static std::deque<Running>& All();
    static Running* Find(uint32_t number);
    static void End(Running& running, bool finished);
    static void Apply(Running& running, double elapsed);
};

}   // namespace engine
