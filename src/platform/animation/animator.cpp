#include "platform/animation/animator.h"

#include "platform/base/log.h"
#include "platform/base/random.h"
#include "platform/scene/time.h"
#include "platform/ui/button.h"

namespace engine {

bool Animator::IsReady() {
    if (!machine && !states.empty()) {
        static const StateMachine empty;
        const StateMachine* loaded = StateMachine::Load(states);
        machine = loaded ? loaded : &empty;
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

// Control

void Animator::Set(std::string_view name, float value) {
    if (!IsReady()) return;
    if (std::optional<size_t> index = machine->FindParameter(name)) values[*index] = {value};
}

float Animator::Get(std::string_view name) {
    std::optional<size_t> index = IsReady() ? machine->FindParameter(name) : std::nullopt;
    return index ? values[*index].number : 0;
}

void Animator::Trigger(std::string_view name) {
    if (!IsLive() || !IsReady()) return;
    if (std::optional<size_t> index = machine->FindParameter(name)) values[*index] = {1, true};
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
    static const std::string empty;
    return IsReady() ? machine->states[state].name : empty;
}

const Clip* Animator::PlayingClip() { return IsReady() ? &Playing() : nullptr; }

float Animator::Length(std::string_view clip) {
    const Clip* original = IsReady() ? machine->FindClip(clip) : nullptr;
    return original ? ClipOf({{}, original, {}}).length : 0;
}

void Animator::Replace(std::string_view clip, const Clip* replacement) {
    const Clip* original = IsReady() ? machine->FindClip(clip) : nullptr;
    if (!original) return LogFault("Animations/" + states + " has no clip \"" + std::string(clip) + "\" to replace");
    const Clip* previous = &Playing();
    std::erase_if(replaced, [&](const auto& pair) { return pair.first == original; });
    if (replacement && replacement != original) replaced.emplace_back(original, replacement);
    if (previous != &Playing() && IsLive()) Begin(state, Playing().fade);
}

const Clip& Animator::ClipOf(const StateMachine::State& state) const {
    for (const auto& [original, replacement] : replaced) {
        if (original == state.clip) return *replacement;
    }
    return *state.clip;
}

// Playback

void Animator::Enabled() {
    if (!IsReady()) return;
    for (Value& value : values) {
        if (value.isTrigger) value = {};
    }
    for (Part& part : parts) part.Bind(*GetNode());
    alwaysAge = Time::ToTicks(Random::looks.Fraction(0, 60));   // so that identical enemies don't move in sync
    Begin(0, 0);
    fresh = true;
    Pose();   // it may be drawn before its first update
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
    Binding& added = bindings.emplace_back(Binding{&clip, {}});
    for (const std::string& name : clip.parts) {
        auto known = std::find_if(parts.begin(), parts.end(), [&](const Part& part) { return part.name == name; });
        added.parts.push_back(static_cast<size_t>(known - parts.begin()));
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
    // One frame can span several clips; the limit guards against cycles of zero-length clips.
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

// Returns true if a state was entered or re-entered.
bool Animator::FollowRules() {
    for (const StateMachine::Exit& transition : machine->states[state].exits) {
        std::optional<size_t> next = Choose(transition);
        if (!next) continue;
        bool isOneShot = UseTriggers(transition);
        if (*next == state && !isOneShot) return false;
        bool isLooping = *next == state && ended;
        Begin(*next, isLooping ? 0 : ClipOf(machine->states[*next]).fade);
        return true;
    }
    return false;
}

std::optional<size_t> Animator::Choose(const StateMachine::Exit& transition) const {
    using Kind = StateMachine::Condition::Kind;
    for (const StateMachine::Condition& condition : transition.conditions) {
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
    if (!transition.number) return transition.to[0].second;
    for (auto [number, to] : transition.to) {
        if (static_cast<float>(number) == values[*transition.number].number) return to;
    }
    return {};
}

// Returns true if the transition was caused by a trigger or the clip's end rather than by parameters alone.
bool Animator::UseTriggers(const StateMachine::Exit& transition) {
    using Kind = StateMachine::Condition::Kind;
    bool used = false;
    for (const StateMachine::Condition& condition : transition.conditions) {
        if (condition.kind == Kind::End) used = true;
        if (condition.kind != Kind::True || !values[condition.parameter].isTrigger) continue;
        values[condition.parameter] = {};
        used = true;
    }
    return used;
}

// Returns false if an event changed the state or disabled the animator.
bool Animator::RaiseEvents() {
    uint32_t serial = runs;
    const Clip& clip = Playing();
    while (nextEvent < clip.events.size() && Time::ToTicks(clip.events[nextEvent].time) <= time) {
        const Clip::Event& event = clip.events[nextEvent++];
        CallAbove(*GetNode(), event.operation, event.value);
        if (serial != runs || !IsLive() || GetNode()->IsDoomed()) return false;
    }
    return true;
}

// Posing

void Animator::Pose() {
    for (Part& part : parts) part.Clear();
    if (machine->always && !Playing().alone) {
        const Clip& always = *machine->always;
        size_t bound = Bind(always);
        double length = Time::ToTicks(always.length);
        Lay(bindings[bound], length > 0 ? std::fmod(alwaysAge, length) : 0, alwaysAge);
    }
    Lay(bindings[binding], time, age);
    float blend = age < fade ? static_cast<float>(age / fade) : 1;
    for (Part& part : parts) part.Write(blend);
    SwitchParts(binding, time);
}

void Animator::Lay(const Binding& binding, double loopTicks, double totalTicks) {
    float seconds = static_cast<float>(loopTicks / Time::ticksPerSecond);
    float age = static_cast<float>(totalTicks / Time::ticksPerSecond);
    for (const Clip::Track& track : binding.clip->tracks) {
        Part& part = parts[binding.parts[track.part]];
        part.Move(track.channel, track.side * track.motion.At(seconds, age, part.Rest(track.channel)));
    }
    for (const Clip::Switch& track : binding.clip->switches) {
        if (track.isPicture) parts[binding.parts[track.part]].Show(track.pictures[track.At(seconds)]);
    }
}

// Activating a part runs arbitrary hooks, which may change this animator.
void Animator::SwitchParts(size_t binding, double loopTicks) {
    uint32_t serial = runs;
    const Clip& clip = *bindings[binding].clip;
    for (const Clip::Switch& track : clip.switches) {
        if (track.isPicture) continue;
        size_t at = track.At(static_cast<float>(loopTicks / Time::ticksPerSecond));
        parts[bindings[binding].parts[track.part]].SetActive(track.active[at]);
        if (serial != runs || !IsLive()) return;
    }
    for (size_t index = 0; index < parts.size(); ++index) parts[index].RestoreActive();
}

COMPONENT(Animator)

}   // namespace engine
