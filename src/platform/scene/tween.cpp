/*
 * Changes node properties and other values over time, with easing, delays, loops, pauses and
 * sequences. The functions at the end make a begin and an apply function and pass them to
 * Tweens::Run; Add keeps them in a State in one shared deque, and a Tween is a handle whose id
 * Find looks up. Advance moves the states on through Apply, which maps elapsed ticks to an eased
 * value and ends finished tweens. Ending only marks a state; Advance removes it after its passes,
 * since the state's own function may still be running.
 */
#include "platform/scene/tween.h"

#include "platform/scene/time.h"

namespace engine {

namespace {

// Four parabolic arcs, each bounce smaller than the last.
float OutBounce(float t) {
    // Positions are in units of 1 / 2.75. For t = 0.5 the second arc applies: 0.5 - 1.5 / 2.75 is
    // about -0.045, its square times 7.5625 is 0.0156, and adding 0.75 gives 0.766. Neighbouring
    // arcs meet at 1, so the curve has no jumps.
    struct Arc {
        float end, center, height;
    };
    constexpr Arc arcs[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {2.75f, 2.625f, 0.984375f}};
    constexpr float strength = 7.5625f, width = 2.75f;
    for (const Arc& arc : arcs) {
        if (t > arc.end / width) continue;
        float fromCenter = t - arc.center / width;
        return strength * fromCenter * fromCenter + arc.height;
    }
    return 1;
}

float EaseIn(Ease shape, float t) {
    constexpr float overshoot = 1.70158f;
    switch (shape) {
        case Ease::InSine: return 1 - std::cos(t * pi / 2);
        case Ease::InQuad: return t * t;
        case Ease::InCubic: return t * t * t;
        case Ease::InQuart: return t * t * t * t;
        case Ease::InExpo: return t <= 0 ? 0 : std::exp2(10 * (t - 1));
        // Dips below 0 first, to about -0.088 at t = 0.5, so apply functions must accept values
        // outside 0 to 1.
        case Ease::InBack: return t * t * ((overshoot + 1) * t - overshoot);
        default: return t;
    }
}

}   // namespace

float ApplyEase(Ease ease, float t) {
    if (ease == Ease::Linear) return t;
    if (ease == Ease::OutElastic) {
        if (t <= 0 || t >= 1) return t;
        return std::exp2(-10 * t) * std::sin((t - 0.075f) * 2 * pi / 0.3f) + 1;
    }
    if (ease == Ease::OutBounce) return OutBounce(t);
    // The remaining enumerators come in groups of three: In, Out, InOut.
    int offset = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    // Steps back to the group's In shape. At offset 4 the remainder is 1, so the Out form of
    // offset 3 is used: with t * t, 0.5 gives 1 - 0.25 = 0.75. A new group also needs a case in
    // EaseIn, or it runs linearly.
    Ease in = static_cast<Ease>(static_cast<int>(ease) - offset % 3);
    if (offset % 3 == 0) return EaseIn(in, t);
    if (offset % 3 == 1) return 1 - EaseIn(in, 1 - t);
    return t < 0.5f ? EaseIn(in, t * 2) / 2 : 1 - EaseIn(in, 2 - t * 2) / 2;
}

struct Tweens::State {
    uint32_t id = 0;
    Ref<Node> node;
    Ref<Component> component;   // optional
    TweenOptions options;
    // Captures the start value and returns the duration in seconds.
    std::function<float()> begin;
    std::function<void(float)> apply;
    double start = 0;       // ticks
    double duration = -1;   // ticks; negative until `begin` has run
    // The tick at which the pause began, negative while not paused; 0 is a valid pause.
    double pausedAt = -1;
    bool isSequence = false;   // ends itself, and is updated after all other tweens
    Tween step;                // a sequence's current step
    bool isFinishing = false;
    bool ended = false;

    double Now() const { return options.realTime ? Time::RealTicks() : Time::Ticks(); }
};

// Sorted by id. A deque keeps references valid when a callback creates a tween.
std::deque<Tweens::State>& Tweens::All() {
    static auto* all = new std::deque<State>;
    return *all;
}

Tweens::State* Tweens::Find(uint32_t id) {
    auto& all = All();
    auto found =
        std::lower_bound(all.begin(), all.end(), id, [](const State& running, uint32_t id) { return running.id < id; });
    // An ended state stays in the deque until Advance removes it but counts as gone here. Ids
    // start at 1, so 0 finds nothing.
    return found != all.end() && found->id == id && !found->ended ? &*found : nullptr;
}

Tween Tweens::Run(Node* node, std::function<float()> begin, std::function<void(float)> apply, TweenOptions options) {
    return Add(node, nullptr, std::move(begin), std::move(apply), std::move(options));
}

Tween Tweens::Run(Component* component, std::function<float()> begin, std::function<void(float)> apply,
                  TweenOptions options) {
    if (!component || component->IsPendingDestroy()) return {};
    return Add(component->GetNode(), component, std::move(begin), std::move(apply), std::move(options));
}

Tween Tweens::Add(Node* node, Component* component, std::function<float()> begin, std::function<void(float)> apply,
                  TweenOptions options) {
    static uint32_t lastId = 0;
    Tween tween;
    if (!node || node->IsPendingDestroy()) return tween;
    // Must be settled before start is computed, because Now picks the clock by it. A later change
    // to the node doesn't reach this tween.
    options.realTime = options.realTime || node->IsRealTime();
    State& running = All().emplace_back();
    running.id = tween.id = ++lastId;
    running.node = node;
    running.component = component;
    running.options = std::move(options);
    running.begin = std::move(begin);
    running.apply = std::move(apply);
    running.start = running.Now() + Time::ToTicks(running.options.delay);
    ++node->tweenCount;
    // Sets the first value before the caller has its handle, and onComplete may even have run.
    // With a delay, begin waits until an Advance finds the delay over.
    if (running.options.delay <= 0) Apply(running, 0);   // duration 0 finishes at once
    return tween;
}

void Tweens::SetPaused(State& running, bool paused) {
    if (paused == (running.pausedAt >= 0)) return;
    // Moves the start by the length of the pause: start 100, paused at 130 and resumed at 200
    // gives 170, so 30 ticks have elapsed as before.
    if (!paused) running.start += running.Now() - running.pausedAt;
    running.pausedAt = paused ? running.Now() : -1;
    // A sequence passes the change on to its current step. PauseAll may reach that step directly
    // too; the test at the top makes the second call do nothing.
    if (State* step = Find(running.step.id)) SetPaused(*step, paused);
}

// The tween's own `apply` may be the caller, so its functions live until Advance removes the state.
void Tweens::End(State& running, bool finished) {
    if (running.ended) return;
    // Set first, so that a Stop or Finish from a callback finds nothing running and onComplete
    // can't run twice.
    running.ended = true;
    if (Node* node = running.node) --node->tweenCount;
    running.step.Stop();
    if (finished && running.options.onComplete) running.options.onComplete();
}

void Tweens::Apply(State& running, double elapsed) {
    if (running.duration < 0) running.duration = Time::ToTicks(running.begin());
    const TweenOptions& options = running.options;
    double progress = running.duration > 0 ? elapsed / running.duration : 1;
    bool finished = running.duration <= 0 || (options.loops > 0 && progress >= options.loops);
    // With 300 ticks, 3 loops and ping-pong, 390 elapsed ticks give progress 1.3, loop 1 and t =
    // 0.3, turned into 0.7 because odd loops run backwards. When finished, t is exactly 1 however
    // late the frame is, or 0 after an even number of ping-pong loops. With loops at 0 or below,
    // only a duration of 0 finishes.
    double loopIndex = finished ? std::max(options.loops, 1) - 1 : std::floor(progress);
    float t = finished ? 1 : static_cast<float>(progress - loopIndex);
    if (options.loop == Loop::PingPong && static_cast<int64_t>(loopIndex) % 2 == 1) t = 1 - t;
    running.apply(ApplyEase(options.ease, t));
    if (finished) End(running, true);
}

void Tweens::Advance() {
    auto& all = All();
    // Sequences go second, so that one whose plain step ended in the first pass starts the next
    // step in the same frame.
    for (bool isSequence : {false, true}) {
        // Uses an index because a callback may add tweens, which invalidates deque iterators. The
        // count is fixed, so tweens added meanwhile are left out of this pass.
        for (size_t index = 0, count = all.size(); index < count; ++index) {
            State& running = all[index];
            if (!running.node) End(running, false);   // even if paused
            if (running.ended || running.pausedAt >= 0 || running.isSequence != isSequence) continue;
            double elapsed = running.Now() - running.start;
            if (elapsed >= 0) Apply(running, elapsed);
        }
    }
    std::erase_if(all, [](const State& running) { return running.ended; });
}

// Includes tweens that ended since the last Advance.
size_t Tweens::Count() { return All().size(); }

// Leaves the tweens of nodes below alone. End with false calls no onComplete, so no callback can
// add to the deque during this loop.
void Tweens::StopAll(Node& node) {
    for (State& running : All()) {
        if (running.node.Get() == &node) End(running, false);
    }
}

void Tweens::StopAll(Component& component) {
    for (State& running : All()) {
        if (running.component.Get() == &component) End(running, false);
    }
}

void Tweens::PauseAll(Node& node) {
    for (State& running : All()) {
        if (running.node.Get() == &node) SetPaused(running, true);
    }
}

void Tweens::ResumeAll(Node& node) {
    for (State& running : All()) {
        if (running.node.Get() == &node) SetPaused(running, false);
    }
}

bool Tween::IsRunning() const { return id && Tweens::Find(id); }

void Tween::Stop() {
    if (auto* running = Tweens::Find(id)) Tweens::End(*running, false);
}

void Tween::Finish() {
    auto* running = Tweens::Find(id);
    // A sequence's apply calls Finish again; the flag makes that inner call return and leaves the
    // ending to the outer one.
    if (!running || std::exchange(running->isFinishing, true)) return;
    if (running->duration < 0) running->duration = Time::ToTicks(running->begin());
    // An even number of ping-pong loops ends where it began. 0 counts as even here, so such an
    // endless tween also returns to its start.
    bool back = running->options.loop == Loop::PingPong && running->options.loops % 2 == 0;
    running->apply(ApplyEase(running->options.ease, back ? 0 : 1));
    Tweens::End(*running, true);
}

void Tween::Pause() {
    if (auto* running = Tweens::Find(id)) Tweens::SetPaused(*running, true);
}

void Tween::Resume() {
    if (auto* running = Tweens::Find(id)) Tweens::SetPaused(*running, false);
}

// Tween types

namespace {

float Delta(float from, float to) { return to - from; }
float Delta(Vec2 from, Vec2 to) { return Distance(from, to); }

// Tweens a property from get(node), read when the tween starts, to end(start value).
template <class Value, class Get, class End, class Set>
Tween TweenProperty(Node* node, Get get, End end, TweenDuration duration, Set set, TweenOptions options) {
    struct Span {
        Value from, to;
    };
    // begin fills the span and the apply function reads it. They are separate function objects, so
    // they share it through a pointer.
    auto span = std::make_shared<Span>();
    auto begin = [=] {
        span->from = get(*node);
        span->to = end(span->from);
        return duration.ForDistance(Delta(span->from, span->to));
    };
    return Tweens::Run(
        node, begin, [=](float t) { set(*node, Lerp(span->from, span->to, t)); }, std::move(options));
}

template <class Owner>
Tween TweenRange(Owner* owner, float from, float to, TweenDuration duration, std::function<void(float)> apply,
                 TweenOptions options) {
    return Tweens::Run(
        owner, [=] { return duration.ForDistance(to - from); },
        [=, apply = std::move(apply)](float t) { apply(Lerp(from, to, t)); }, std::move(options));
}

float GetLocalRotation(Node& node) { return node.LocalRotation(); }
void SetLocalRotation(Node& node, float rotation) { node.SetLocalRotation(rotation); }
Vec2 GetLocalPosition(Node& node) { return node.LocalPosition(); }
void SetLocalPosition(Node& node, Vec2 position) { node.SetLocalPosition(position); }

}   // namespace

Tween TweenWorldPosition(Node* node, Vec2 position, TweenDuration duration, TweenOptions options) {
    return TweenProperty<Vec2>(
        node, [](Node& node) { return node.WorldPosition(); }, [=](Vec2) { return position; }, duration,
        [](Node& node, Vec2 value) { node.SetWorldPosition(value); }, std::move(options));
}

Tween TweenLocalPosition(Node* node, Vec2 position, TweenDuration duration, TweenOptions options) {
    return TweenProperty<Vec2>(
        node, GetLocalPosition, [=](Vec2) { return position; }, duration, SetLocalPosition, std::move(options));
}

Tween TweenLocalX(Node* node, float x, TweenDuration duration, TweenOptions options) {
    return TweenProperty<float>(
        node, [](Node& node) { return node.LocalPosition().x; }, [=](float) { return x; }, duration,
        [](Node& node, float value) {
            // Reads y afresh each time, so something else can move it during the tween.
            node.SetLocalPosition({value, node.LocalPosition().y});
        },
        std::move(options));
}

Tween TweenLocalY(Node* node, float y, TweenDuration duration, TweenOptions options) {
    return TweenProperty<float>(
        node, [](Node& node) { return node.LocalPosition().y; }, [=](float) { return y; }, duration,
        [](Node& node, float value) {
            node.SetLocalPosition({node.LocalPosition().x, value});
        },
        std::move(options));
}

Tween TweenLocalRotation(Node* node, float rotation, TweenDuration duration, TweenOptions options) {
    // The end is relative to the start: from 350 to 10 the difference of -340 wraps to 20, so the
    // tween runs to 370 instead of turning 340 degrees back.
    return TweenProperty<float>(
        node, GetLocalRotation, [=](float from) { return from + WrapAngle(rotation - from); }, duration,
        SetLocalRotation, std::move(options));
}

Tween TweenLocalRotationBy(Node* node, float degrees, TweenDuration duration, TweenOptions options) {
    return TweenProperty<float>(
        node, GetLocalRotation, [=](float from) { return from + degrees; }, duration, SetLocalRotation,
        std::move(options));
}

Tween TweenLocalScale(Node* node, Vec2 scale, TweenDuration duration, TweenOptions options) {
    return TweenProperty<Vec2>(
        node, [](Node& node) { return node.LocalScale(); }, [=](Vec2) { return scale; }, duration,
        [](Node& node, Vec2 value) { node.SetLocalScale(value); }, std::move(options));
}

Tween Shake(Node* node, float distance, TweenDuration duration, TweenOptions options) {
    if (!node) return {};
    options.ease = Ease::Linear;
    // Read at the call, even if a delay follows.
    Vec2 origin = node->LocalPosition();
    return TweenValue(
        node, 0, 1, duration,
        [=](float t) {
            float strength = distance * (1 - t);
            // The swing shrinks evenly: a distance of 10 leaves 5 at t = 0.5 and nothing at t = 1,
            // where the node is back at origin. Both coordinates are written, so other moves are
            // overwritten meanwhile.
            node->SetLocalPosition(origin + Vec2{std::sin(t * 47), std::cos(t * 61)} * (t < 1 ? strength : 0));
        },
        std::move(options));
}

Tween TweenValue(Node* owner, float from, float to, TweenDuration duration, std::function<void(float)> apply,
                 TweenOptions options) {
    return TweenRange(owner, from, to, duration, std::move(apply), std::move(options));
}

Tween TweenValue(Component* owner, float from, float to, TweenDuration duration, std::function<void(float)> apply,
                 TweenOptions options) {
    return TweenRange(owner, from, to, duration, std::move(apply), std::move(options));
}

Tween TweenPath(Node* node, std::vector<Vec2> points, TweenDuration duration, PathOptions pathOptions,
                TweenOptions options) {
    // The path starts at the node's position, so it can be built only when the tween starts.
    auto path = std::make_shared<Path>();
    // Called only while the duration is still negative, so the starting point is inserted once.
    auto begin = [=, points = std::move(points)]() mutable {
        points.insert(points.begin(), pathOptions.local ? node->LocalPosition() : node->WorldPosition());
        *path = Path(points, pathOptions.curve);
        return duration.ForDistance(path->Length());
    };
    auto apply = [=](float t) {
        float distance = t * path->Length();
        if (pathOptions.local) node->SetLocalPosition(path->At(distance));
        else node->SetWorldPosition(path->At(distance));
        if (!pathOptions.facing || path->Length() <= 0) return;
        float rotation = path->DirectionAt(distance).Angle() + *pathOptions.facing;
        if (pathOptions.local) node->SetLocalRotation(rotation);
        else node->SetWorldRotation(rotation);
    };
    return Tweens::Run(node, std::move(begin), std::move(apply), std::move(options));
}

Tween Sequence(Node* owner, std::vector<std::function<Tween()>> steps) {
    constexpr float maxDuration = 1e6f;   // s; the sequence ends with its last step
    // A tween without effect keeps the sequence alive. Its real apply is set below, because that
    // function needs the id.
    Tween sequence = Tweens::Run(
        owner, [] { return maxDuration; }, [](float) {}, {});
    Tweens::State* state = Tweens::Find(sequence.id);
    if (!state) return sequence;
    state->isSequence = true;
    state->apply = [sequence, steps = std::move(steps), next = size_t{0}](float) mutable {
        Tweens::State& running = *Tweens::Find(sequence.id);
        if (running.isFinishing) running.step.Finish();
        // Steps that end at once, or return an empty handle, are passed in the same call. next
        // moves on before the step is made, so a nested call through Finish can't make it again.
        while (!running.ended && !running.step.IsRunning() && next < steps.size()) {
            running.step = steps[next++]();
            // The function that made the step may have stopped or paused the sequence.
            if (running.ended) running.step.Stop();
            else if (running.isFinishing) running.step.Finish();
            else if (running.pausedAt >= 0) running.step.Pause();
        }
        // In a normal update this calls apply once more, with nothing left to do, and then ends
        // the sequence. Inside a Finish it returns at once.
        if (!running.step.IsRunning()) sequence.Finish();
    };
    // Starts the first step now. With no steps the sequence finishes here, and the returned handle
    // is no longer running.
    state->apply(0);
    return sequence;
}

}   // namespace engine
