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
float Eased(Ease ease, float share);

// How long a move takes: so many seconds, or what a speed in units (degrees, ...) a second makes of it.
struct Pace {
    float seconds = 0, speed = 0;

    Pace(float seconds) : seconds(seconds) {}
    static Pace Speed(float speed) {
        Pace pace(0);
        pace.speed = speed;
        return pace;
    }
    float For(float distance) const { return speed > 0 ? std::abs(distance) / speed : seconds; }
};

enum class Loop : uint8_t { Again, BackAndForth };

struct Tweening {
    Ease ease = Ease::OutQuad;
    float delay = 0;
    int loops = 1;   // 0: for ever
    Loop loop = Loop::Again;
    bool realTime = false;   // also while the game stands still
    std::function<void()> then = {};
};

class Tween;
// One after the other; each step is begun when the one before it has ended. The whole ends with its owner.
Tween InOrder(Node* owner, std::vector<std::function<Tween()>> steps);

// Remembers one movement; harmless when that has long ended. Routines can wait for it.
class Tween {
public:
    bool IsRunning() const;
    void Stop();     // where it is, calling nothing back
    void Finish();   // at its end, calling back
    void Pause();
    void Resume();

private:
    friend class Tweens;
    friend Tween InOrder(Node*, std::vector<std::function<Tween()>>);
    uint32_t number = 0;
};

// They run on while their node is inactive and end when it is destroyed or goes back to the pool.
// The value from which each starts is taken after its delay.
Tween MoveTo(Node* node, Vec2 position, Pace pace, Tweening how = {});
Tween MovePlaceTo(Node* node, Vec2 place, Pace pace, Tweening how = {});   // within the parent
Tween MoveXTo(Node* node, float x, Pace pace, Tweening how = {});          // within the parent
Tween MoveYTo(Node* node, float y, Pace pace, Tweening how = {});
Tween TurnTo(Node* node, float turn, Pace pace, Tweening how = {});      // the shorter way
Tween TurnBy(Node* node, float degrees, Pace pace, Tweening how = {});   // all the way round, if need be
Tween ScaleTo(Node* node, Vec2 scale, Pace pace, Tweening how = {});
inline Tween ScaleTo(Node* node, float scale, Pace pace, Tweening how = {}) {
    return ScaleTo(node, Vec2{scale, scale}, pace, std::move(how));
}
// There and back again, weaker each time.
Tween Shake(Node* node, float distance, Pace pace, Tweening how = {});

struct Way {
    Curve curve = Curve::CatmullRom;
    bool local = false;                 // the points lie within the parent
    std::optional<float> facing = {};   // turns along the way: 0 when the drawing looks to the right, -90 when up
};
// From where the node stands through all points.
Tween MoveAlong(Node* node, std::vector<Vec2> points, Pace pace, Way way = {}, Tweening how = {});

// Any value: `apply` is called with what lies between the two.
Tween Change(Node* owner, float from, float to, Pace pace, std::function<void(float)> apply, Tweening how = {});

class Tweens {
public:
    static void StopAll(Node& node);
    static void PauseAll(Node& node);   // those that exist now
    static void ResumeAll(Node& node);

    // Called by the frame.
    static void Advance();
    static size_t Count();

    // What all kinds are made of: `begin` takes the value to start from and gives the seconds that the move takes,
    // `apply` is called with the share that is done.
    static Tween Run(Node* node, std::function<float()> begin, std::function<void(float)> apply, Tweening how);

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
