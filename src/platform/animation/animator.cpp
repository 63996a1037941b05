#include "platform/animation/animator.h"

#include "platform/base/log.h"
#include "platform/base/random.h"
#include "platform/scene/time.h"
#include "platform/ui/button.h"

namespace engine {

bool Animator::IsReady() {
    if (!machine && !states.empty()) {
        static const StateMachine nothing;
        const StateMachine* loaded = StateMachine::Load(states);
        machine = loaded ? loaded : &nothing;
        values.resize(machine->parameters.size());
    }
    return machine && !machine->states.empty();
}

void Animator::Use(const StateMachine& other) {
    machine = &other;
    values.assign(machine->parameters.size(), {});
    replaced.clear();
    if (IsLive()) Enabled();
}

// What code tells it

void Animator::Set(std::string_view name, float value) {
    if (!IsReady()) return;
    if (std::optional<size_t> place = machine->FindParameter(name)) values[*place] = {value};
}

float Animator::Get(std::string_view name) {
    std::optional<size_t> place = IsReady() ? machine->FindParameter(name) : std::nullopt;
    return place ? values[*place].number : 0;
}

void Animator::Trigger(std::string_view name) {
    if (!IsLive() || !IsReady()) return;
    if (std::optional<size_t> place = machine->FindParameter(name)) values[*place] = {1, true};
    else if (machine->FindState(name)) Play(name);
}

void Animator::Play(std::string_view name, From from) {
    if (!IsLive() || !IsReady()) return;
    std::optional<size_t> next = machine->FindState(name);
    if (!next) return LogFault("Animations/" + states + " has no state \"" + std::string(name) + "\"");
    Begin(*next, from == From::End ? 0 : ClipOf(machine->states[*next]).fade);
    fresh = true;
    if (from == From::Start) return;
    time = age = Time::ToTicks(Playing().length);
    nextEvent = Playing().events.size();
}

const std::string& Animator::State() {
    static const std::string none;
    return IsReady() ? machine->states[state].name : none;
}

const Clip* Animator::PlayingClip() { return IsReady() ? &Playing() : nullptr; }

float Animator::Length(std::string_view clip) {
    const Clip* own = IsReady() ? machine->FindClip(clip) : nullptr;
    return own ? ClipOf({{}, own, {}}).length : 0;
}

void Animator::Replace(std::string_view clip, const Clip* by) {
    const Clip* own = IsReady() ? machine->FindClip(clip) : nullptr;
    if (!own) return LogFault("Animations/" + states + " has no clip \"" + std::string(clip) + "\" to replace");
    const Clip* before = &Playing();
    std::erase_if(replaced, [&](const auto& pair) { return pair.first == own; });
    if (by && by != own) replaced.emplace_back(own, by);
    if (before != &Playing() && IsLive()) Begin(state, Playing().fade);
}

const Clip& Animator::ClipOf(const StateMachine::State& state) const {
    for (const auto& [own, by] : replaced) {
        if (own == state.clip) return *by;
    }
    return *state.clip;
}

// Its course

void Animator::Enabled() {
    if (!IsReady()) return;
    for (Value& value : values) {
        if (value.isTrigger) value = {};
    }
    for (Part& part : parts) part.Bind(*GetNode());
    alwaysAge = Time::ToTicks(Random::looks.Fraction(0, 60));   // machines of one kind don't move as one
    Begin(0, 0);
    fresh = true;
    Pose();   // at once: it may be drawn before its first frame
}

void Animator::Begin(size_t next, float fadeTime) {
    state = next;
    binding = Bind(Playing());
    time = age = 0;
    fade = Time::ToTicks(fadeTime);
    nextEvent = 0;
    ended = false;
    ++runs;
    for (Part& part : parts) part.BeginFade();
}

size_t Animator::Bind(const Clip& clip) {
    for (size_t index = 0; index < bindings.size(); ++index) {
        if (bindings[index].clip == &clip) return index;
    }
    Binding& made = bindings.emplace_back(Binding{&clip, {}});
    for (const std::string& name : clip.parts) {
        auto known = std::find_if(parts.begin(), parts.end(), [&](const Part& part) { return part.name == name; });
        made.parts.push_back(static_cast<size_t>(known - parts.begin()));
        if (known == parts.end()) parts.emplace_back(name).Bind(*GetNode());
    }
    return bindings.size() - 1;
}

void Animator::Animate() {
    if (!IsReady()) return;
    double ticks = Time::ticksPerFrame * (GetNode()->IsRealTime() ? 1 : Time::Scale()) * speed;
    alwaysAge += ticks;
    Advance(std::exchange(fresh, false) ? 0 : ticks);
    if (IsLive()) Pose();
}

void Animator::Advance(double ticks) {
    FollowRules();
    // A frame can hold the end of one clip and the beginning of the next, but hardly eight.
    for (int clips = 0; clips < 8; ++clips) {
        const Clip& clip = Playing();
        double length = Time::ToTicks(clip.length), step = std::min(ticks, length - time);
        time += step;
        age += step;
        ticks -= step;
        if (!RaiseEvents() || time < length) return;
        ended = true;
        if (FollowRules()) continue;
        if (!clip.loop) {
            age += ticks;
            return;
        }
        time = 0;
        nextEvent = 0;
        ended = false;
    }
}

// True when another state has begun, or the same one again.
bool Animator::FollowRules() {
    for (const StateMachine::Exit& exit : machine->states[state].exits) {
        std::optional<size_t> next = Choose(exit);
        if (!next) continue;
        bool usesMoment = UseTriggers(exit);
        if (*next == state && !usesMoment) return false;
        bool goesOn = *next == state && ended;
        Begin(*next, goesOn ? 0 : ClipOf(machine->states[*next]).fade);
        return true;
    }
    return false;
}

std::optional<size_t> Animator::Choose(const StateMachine::Exit& exit) const {
    using Kind = StateMachine::Condition::Kind;
    for (const StateMachine::Condition& condition : exit.conditions) {
        float value = condition.kind == Kind::End ? 0 : values[condition.parameter].number;
        bool holds = false;
        switch (condition.kind) {
            case Kind::End: holds = ended; break;
            case Kind::True: holds = value != 0; break;
            case Kind::False: holds = value == 0; break;
            case Kind::Equal: holds = value == condition.value; break;
            case Kind::More: holds = value > condition.value; break;
            case Kind::Less: holds = value < condition.value; break;
        }
        if (!holds) return {};
    }
    if (!exit.number) return exit.to[0].second;
    for (auto [number, to] : exit.to) {
        if (static_cast<float>(number) == values[*exit.number].number) return to;
    }
    return {};
}

// Whether the exit came from a moment, not from what holds all the time.
bool Animator::UseTriggers(const StateMachine::Exit& exit) {
    using Kind = StateMachine::Condition::Kind;
    bool used = false;
    for (const StateMachine::Condition& condition : exit.conditions) {
        if (condition.kind == Kind::End) used = true;
        if (condition.kind != Kind::True || !values[condition.parameter].isTrigger) continue;
        values[condition.parameter] = {};
        used = true;
    }
    return used;
}

// False when one of them began another state or switched the animator off.
bool Animator::RaiseEvents() {
    uint32_t run = runs;
    const Clip& clip = Playing();
    while (nextEvent < clip.events.size() && Time::ToTicks(clip.events[nextEvent].time) <= time) {
        const Clip::Event& event = clip.events[nextEvent++];
        CallAbove(*GetNode(), event.operation, event.value);
        if (run != runs || !IsLive() || GetNode()->IsDoomed()) return false;
    }
    return true;
}

// What it looks like

void Animator::Pose() {
    for (Part& part : parts) part.Clear();
    if (machine->always && !Playing().alone) {
        const Clip& always = *machine->always;
        size_t bound = Bind(always);
        double length = Time::ToTicks(always.length);
        Lay(bindings[bound], length > 0 ? std::fmod(alwaysAge, length) : 0, alwaysAge);
    }
    Lay(bindings[binding], time, age);
    float share = age < fade ? static_cast<float>(age / fade) : 1;
    for (Part& part : parts) part.Write(share);
    SwitchParts(binding, time);
}

void Animator::Lay(const Binding& binding, double pass, double whole) {
    float seconds = static_cast<float>(pass / Time::ticksPerSecond);
    float age = static_cast<float>(whole / Time::ticksPerSecond);
    for (const Clip::Track& track : binding.clip->tracks) {
        Part& part = parts[binding.parts[track.part]];
        part.Move(track.channel, track.side * track.motion.At(seconds, age, part.Rest(track.channel)));
    }
    for (const Clip::Switch& change : binding.clip->switches) {
        if (change.isPicture) parts[binding.parts[change.part]].Show(change.pictures[change.At(seconds)]);
    }
}

// Whoever is switched on or off may do anything, also to this animator.
void Animator::SwitchParts(size_t binding, double pass) {
    uint32_t run = runs;
    const Clip& clip = *bindings[binding].clip;
    for (const Clip::Switch& change : clip.switches) {
        if (change.isPicture) continue;
        size_t at = change.At(static_cast<float>(pass / Time::ticksPerSecond));
        parts[bindings[binding].parts[change.part]].SetActive(change.active[at]);
        if (run != runs || !IsLive()) return;
    }
    for (size_t index = 0; index < parts.size(); ++index) parts[index].RestoreActive();
}

COMPONENT(Animator)

}   // namespace engine
