#include "platform/scene/tween.h"

#include "platform/scene/time.h"

namespace engine {

namespace {

// Four arcs, each lower than the one before.
float OutBounce(float share) {
    struct Arc {
        float end, middle, height;
    };
    constexpr Arc arcs[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {2.75f, 2.625f, 0.984375f}};
    constexpr float strength = 7.5625f, width = 2.75f;
    for (const Arc& arc : arcs) {
        if (share > arc.end / width) continue;
        float fromMiddle = share - arc.middle / width;
        return strength * fromMiddle * fromMiddle + arc.height;
    }
    return 1;
}

float In(Ease shape, float share) {
    constexpr float overshoot = 1.70158f;
    switch (shape) {
        case Ease::InSine: return 1 - std::cos(share * pi / 2);
        case Ease::InQuad: return share * share;
        case Ease::InCubic: return share * share * share;
        case Ease::InQuart: return share * share * share * share;
        case Ease::InExpo: return share <= 0 ? 0 : std::exp2(10 * (share - 1));
        case Ease::InBack: return share * share * ((overshoot + 1) * share - overshoot);
        default: return share;
    }
}

}   // namespace

float Eased(Ease ease, float share) {
    if (ease == Ease::Linear) return share;
    if (ease == Ease::OutElastic) {
        if (share <= 0 || share >= 1) return share;
        return std::exp2(-10 * share) * std::sin((share - 0.075f) * 2 * pi / 0.3f) + 1;
    }
    if (ease == Ease::OutBounce) return OutBounce(share);
    // The others stand in threes: in, out, in and out.
    int place = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    Ease in = static_cast<Ease>(static_cast<int>(ease) - place % 3);
    if (place % 3 == 0) return In(in, share);
    if (place % 3 == 1) return 1 - In(in, 1 - share);
    return share < 0.5f ? In(in, share * 2) / 2 : 1 - In(in, 2 - share * 2) / 2;
}

struct Tweens::Running {
    uint32_t number = 0;
    Ref<Node> node;
    Tweening how;
    // Takes the value it starts from and gives the seconds that the move takes.
    std::function<float()> begin;
    std::function<void(float)> apply;
    double start = 0;       // ticks
    double duration = -1;   // ticks; not begun yet below 0
    double pausedAt = -1;
    bool lasting = false;   // goes on until it ends itself, and comes after the others
    bool ended = false;

    double Now() const { return how.realTime ? Time::RealTicks() : Time::Ticks(); }
};

// In the order in which they were made; a deque, since a callback may make new ones while others run.
std::deque<Tweens::Running>& Tweens::All() {
    static auto* all = new std::deque<Running>;
    return *all;
}

Tweens::Running* Tweens::Find(uint32_t number) {
    auto& all = All();
    auto found = std::lower_bound(all.begin(), all.end(), number,
                                  [](const Running& running, uint32_t number) { return running.number < number; });
    return found != all.end() && found->number == number && !found->ended ? &*found : nullptr;
}

Tween Tweens::Run(Node* node, std::function<float()> begin, std::function<void(float)> apply, Tweening how) {
    static uint32_t newest = 0;
    Tween tween;
    if (!node || node->IsDoomed()) return tween;
    how.realTime = how.realTime || node->IsRealTime();
    Running& running = All().emplace_back();
    running.number = tween.number = ++newest;
    running.node = node;
    running.how = std::move(how);
    running.begin = std::move(begin);
    running.apply = std::move(apply);
    running.start = running.Now() + Time::ToTicks(running.how.delay);
    ++node->tweenCount;
    if (running.how.delay <= 0) Apply(running, 0);   // duration 0 finishes at once
    return tween;
}

void Tweens::End(Running& running, bool finished) {
    if (running.ended) return;
    running.ended = true;
    if (Node* node = running.node) --node->tweenCount;
    std::function<void()> then = std::move(running.how.then);
    running.apply = nullptr;
    running.begin = nullptr;
    if (finished && then) then();
}

void Tweens::Apply(Running& running, double elapsed) {
    if (running.duration < 0) running.duration = Time::ToTicks(running.begin());
    const Tweening& how = running.how;
    double round = running.duration > 0 ? elapsed / running.duration : 1;
    bool finished = running.duration <= 0 || (how.loops > 0 && round >= how.loops);
    double whole = finished ? std::max(how.loops, 1) - 1 : std::floor(round);
    float share = finished ? 1 : static_cast<float>(round - whole);
    if (how.loop == Loop::BackAndForth && static_cast<int64_t>(whole) % 2 == 1) share = 1 - share;
    running.apply(Eased(how.ease, share));
    if (finished) End(running, true);
}

void Tweens::Advance() {
    auto& all = All();
    for (bool lasting : {false, true}) {
        for (size_t index = 0, count = all.size(); index < count; ++index) {
            Running& running = all[index];
            if (!running.node) running.ended = true;   // also of one that was paused
            if (running.ended || running.pausedAt >= 0 || running.lasting != lasting) continue;
            double elapsed = running.Now() - running.start;
            if (elapsed >= 0) Apply(running, elapsed);
        }
    }
    std::erase_if(all, [](const Running& running) { return running.ended; });
}

size_t Tweens::Count() { return All().size(); }

void Tweens::StopAll(Node& node) {
    for (Running& running : All()) {
        if (running.node.Get() == &node) End(running, false);
    }
}

void Tweens::PauseAll(Node& node) {
    for (Running& running : All()) {
        if (running.node.Get() == &node && running.pausedAt < 0) running.pausedAt = running.Now();
    }
}

void Tweens::ResumeAll(Node& node) {
    for (Running& running : All()) {
        if (running.node.Get() != &node || running.pausedAt < 0) continue;
        running.start += running.Now() - running.pausedAt;
        running.pausedAt = -1;
    }
}

bool Tween::IsRunning() const { return number && Tweens::Find(number); }

void Tween::Stop() {
    if (auto* running = Tweens::Find(number)) Tweens::End(*running, false);
}

void Tween::Finish() {
    auto* running = Tweens::Find(number);
    if (!running) return;
    if (running->duration < 0) running->duration = Time::ToTicks(running->begin());
    bool back = running->how.loop == Loop::BackAndForth && running->how.loops % 2 == 0;
    running->apply(Eased(running->how.ease, back ? 0 : 1));
    Tweens::End(*running, true);
}

void Tween::Pause() {
    auto* running = Tweens::Find(number);
    if (running && running->pausedAt < 0) running->pausedAt = running->Now();
}

void Tween::Resume() {
    auto* running = Tweens::Find(number);
    if (!running || running->pausedAt < 0) return;
    running->start += running->Now() - running->pausedAt;
    running->pausedAt = -1;
}

// The kinds

namespace {

float Between(float from, float to) { return to - from; }
float Between(Vec2 from, Vec2 to) { return Distance(from, to); }

// From what `get` gives at the start to what `end` makes of it.
template <class Value, class Get, class End, class Set>
Tween To(Node* node, Get get, End end, Pace pace, Set set, Tweening how) {
    struct Span {
        Value from, to;
    };
    auto span = std::make_shared<Span>();
    auto begin = [=] {
        span->from = get(*node);
        span->to = end(span->from);
        return pace.For(Between(span->from, span->to));
    };
    return Tweens::Run(
        node, begin, [=](float share) { set(*node, Mix(span->from, span->to, share)); }, std::move(how));
}

float GetTurn(Node& node) { return node.Turn(); }
void SetTurn(Node& node, float turn) { node.SetTurn(turn); }
Vec2 GetPlace(Node& node) { return node.Place(); }
void SetPlace(Node& node, Vec2 place) { node.SetPlace(place); }

}   // namespace

Tween MoveTo(Node* node, Vec2 position, Pace pace, Tweening how) {
    return To<Vec2>(
        node, [](Node& node) { return node.Position(); }, [=](Vec2) { return position; }, pace,
        [](Node& node, Vec2 value) { node.SetPosition(value); }, std::move(how));
}

Tween MovePlaceTo(Node* node, Vec2 place, Pace pace, Tweening how) {
    return To<Vec2>(
        node, GetPlace, [=](Vec2) { return place; }, pace, SetPlace, std::move(how));
}

Tween MoveXTo(Node* node, float x, Pace pace, Tweening how) {
    return To<float>(
        node, [](Node& node) { return node.Place().x; }, [=](float) { return x; }, pace,
        [](Node& node, float value) {
            node.SetPlace({value, node.Place().y});
        },
        std::move(how));
}

Tween MoveYTo(Node* node, float y, Pace pace, Tweening how) {
    return To<float>(
        node, [](Node& node) { return node.Place().y; }, [=](float) { return y; }, pace,
        [](Node& node, float value) {
            node.SetPlace({node.Place().x, value});
        },
        std::move(how));
}

Tween TurnTo(Node* node, float turn, Pace pace, Tweening how) {
    return To<float>(
        node, GetTurn, [=](float from) { return from + ShortWay(turn - from); }, pace, SetTurn, std::move(how));
}

Tween TurnBy(Node* node, float degrees, Pace pace, Tweening how) {
    return To<float>(
        node, GetTurn, [=](float from) { return from + degrees; }, pace, SetTurn, std::move(how));
}

Tween ScaleTo(Node* node, Vec2 scale, Pace pace, Tweening how) {
    return To<Vec2>(
        node, [](Node& node) { return node.Scale(); }, [=](Vec2) { return scale; }, pace,
        [](Node& node, Vec2 value) { node.SetScale(value); }, std::move(how));
}

Tween Shake(Node* node, float distance, Pace pace, Tweening how) {
    how.ease = Ease::Linear;
    Vec2 home = node->Place();
    return Change(
        node, 0, 1, pace,
        [=](float share) {
            float strength = distance * (1 - share);
            node->SetPlace(home + Vec2{std::sin(share * 47), std::cos(share * 61)} * (share < 1 ? strength : 0));
        },
        std::move(how));
}

Tween Change(Node* owner, float from, float to, Pace pace, std::function<void(float)> apply, Tweening how) {
    return Tweens::Run(
        owner, [=] { return pace.For(to - from); },
        [=, apply = std::move(apply)](float share) { apply(Mix(from, to, share)); }, std::move(how));
}

Tween MoveAlong(Node* node, std::vector<Vec2> points, Pace pace, Way way, Tweening how) {
    // The path is known only when the move begins, since it leads from where the node stands then.
    auto path = std::make_shared<Path>();
    auto begin = [=, points = std::move(points)]() mutable {
        points.insert(points.begin(), way.local ? node->Place() : node->Position());
        *path = Path(points, way.curve);
        return pace.For(path->Length());
    };
    auto apply = [=](float share) {
        float distance = share * path->Length();
        if (way.local) node->SetPlace(path->At(distance));
        else node->SetPosition(path->At(distance));
        if (!way.facing || path->Length() <= 0) return;
        float turn = path->DirectionAt(distance).Angle() + *way.facing;
        if (way.local) node->SetTurn(turn);
        else node->SetRotation(turn);
    };
    return Tweens::Run(node, std::move(begin), std::move(apply), std::move(how));
}

Tween InOrder(Node* owner, std::vector<std::function<Tween()>> steps) {
    struct Order {
        std::vector<std::function<Tween()>> steps;
        size_t next = 0;
        Tween current, whole;
    };
    auto order = std::make_shared<Order>();
    order->steps = std::move(steps);
    auto apply = [order](float share) {
        bool toTheEnd = share >= 1;   // somebody finishes the whole
        if (toTheEnd) order->current.Finish();
        while (!order->current.IsRunning() && order->next < order->steps.size()) {
            order->current = order->steps[order->next++]();
            if (toTheEnd) order->current.Finish();
        }
        if (!toTheEnd && !order->current.IsRunning()) order->whole.Finish();
    };
    constexpr float longEnough = 1e6f;   // s; it ends when the last step does
    order->whole = Tweens::Run(owner, [] { return longEnough; }, apply, {.ease = Ease::Linear});
    if (auto* running = Tweens::Find(order->whole.number)) running->lasting = true;
    return order->whole;
}

}   // namespace engine
