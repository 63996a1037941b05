/*
 * Runs a state machine and poses the animator's parts with the clip of its current state. Each
 * AnimationUpdate moves time through the clip, raising events and taking transitions on the way,
 * then samples the clips into the parts and writes them. States are entered through EnterState,
 * which raises stateSerial; code that calls out to events or hooks compares the serial afterwards
 * to notice that its state is gone. IsReady loads the machine on first use, so it has to succeed
 * before a state or clip is looked up.
 */
#include "platform/animation/animator.h"

#include "platform/base/log.h"
#include "platform/base/random.h"
#include "platform/collision/collider.h"
#include "platform/scene/time.h"
#include "platform/ui/button.h"

namespace engine {

bool Animator::IsReady() {
    if (!machine && !states.empty()) {
        static const StateMachine empty;
        const StateMachine* loaded = StateMachine::Load(states);
        // After a failed load the empty machine stands in, so later calls return false without
        // trying the file again.
        machine = loaded ? loaded : &empty;
        values.resize(machine->parameters.size());
    }
    return machine && !machine->states.empty();
}

void Animator::SetMachine(const StateMachine& other) {
    machine = &other;
    // Values are found by parameter index and overrides by clip pointer, so neither carries over
    // to another machine.
    values.assign(machine->parameters.size(), {});
    overrides.clear();
    if (IsActiveAndEnabled()) OnEnable();
}

void Animator::Reset() {
    for (AnimatedPart& part : parts) {
        part.Bind(*GetNode());
        part.Clear();
        // With nothing driven, a full blend writes the rest values and releases the channels. Bind
        // comes first so that this reaches the current node.
        part.Write(1);
        part.RestoreActive();
    }
    std::ranges::fill(values, Value{});
    overrides.clear();
    state = 0;
    if (IsActiveAndEnabled()) OnEnable();
}

// Control

void Animator::Set(std::string_view name, float value) {
    if (!IsReady()) return;
    // A plain value also clears the trigger mark, so no transition will consume it.
    if (std::optional<size_t> index = machine->FindParameter(name)) values[*index] = {value};
}

float Animator::Get(std::string_view name) {
    std::optional<size_t> index = IsReady() ? machine->FindParameter(name) : std::nullopt;
    return index ? values[*index].number : 0;
}

void Animator::Trigger(std::string_view name) {
    if (!IsActiveAndEnabled() || !IsReady()) return;
    // The number 1 makes True conditions hold, and the mark has ConsumeTriggers set it back to 0
    // after use. A parameter takes precedence over a state of the same name.
    if (std::optional<size_t> index = machine->FindParameter(name)) values[*index] = {1, true};
    else if (machine->FindState(name)) Play(name);
}

void Animator::Play(std::string_view name, From from) {
    if (!IsActiveAndEnabled() || !IsReady()) return;
    std::optional<size_t> next = machine->FindState(name);
    if (!next) return LogError("Animations/" + states + " has no state \"" + std::string(name) + "\"");
    EnterState(*next, from == From::End ? 0 : ClipOf(machine->states[*next]).fade);
    justStarted = true;
    if (from == From::Start) return;
    // Time stands at the end and nextEvent past the last event, so the next Advance finds the clip
    // finished without raising anything.
    time = age = Time::ToTicks(CurrentClip().length);
    nextEvent = CurrentClip().events.size();
}

const std::string& Animator::State() {
    static const std::string empty;
    return IsReady() ? machine->states[state].name : empty;
}

const Clip* Animator::PlayingClip() { return IsReady() ? &CurrentClip() : nullptr; }

float Animator::Length(std::string_view clip) {
    const Clip* original = IsReady() ? machine->FindClip(clip) : nullptr;
    // A temporary state around the clip lets ClipOf apply an override, so the length is that of
    // the clip that would play.
    return original ? ClipOf({{}, original, {}}).length : 0;
}

void Animator::OverrideClip(std::string_view clip, const Clip* replacement) {
    const Clip* original = IsReady() ? machine->FindClip(clip) : nullptr;
    if (!original) return LogError("Animations/" + states + " has no clip \"" + std::string(clip) + "\" to replace");
    // Compared again below, so that replacing a clip other than the current one doesn't restart
    // the state.
    const Clip* previous = &CurrentClip();
    std::erase_if(overrides, [&](const auto& pair) { return pair.first == original; });
    if (replacement && replacement != original) overrides.emplace_back(original, replacement);
    if (previous != &CurrentClip() && IsActiveAndEnabled()) EnterState(state, CurrentClip().fade);
}

const Clip& Animator::ClipOf(const StateMachine::State& state) const {
    for (const auto& [original, replacement] : overrides) {
        if (original == state.clip) return *replacement;
    }
    return *state.clip;
}

// Playback

void Animator::OnEnable() {
    if (!IsReady()) return;
    // A trigger left over from before the animator was disabled is dropped; plain parameters stay.
    for (Value& value : values) {
        if (value.isTrigger) value = {};
    }
    for (AnimatedPart& part : parts) part.Bind(*GetNode());
    // Identical enemies don't move in sync. Their clips also move muzzles and hit boxes, which is gameplay.
    const bool collides = GetNode()->GetInParents<Collider>() || GetNode()->GetInChildren<Collider>();
    alwaysAge = Time::ToTicks((collides ? Random::gameplay : Random::cosmetic).Float(0, 60));
    EnterState(0, 0);
    justStarted = true;
    ApplyPose();   // it may be drawn before its first update
}

void Animator::EnterState(size_t next, float fadeTime) {
    state = next;
    // Bind may add parts, so it runs before the loop below, which starts the fade for those too.
    binding = Bind(CurrentClip());
    time = age = 0;
    fade = Time::ToTicks(fadeTime);
    nextEvent = 0;
    ended = false;
    ++stateSerial;
    // The fade starts from the last blended pose, so a state entered in mid-fade doesn't make the
    // parts jump.
    for (AnimatedPart& part : parts) part.BeginFade();
}

// Returns an index rather than a reference, since a later call may grow the vector and move its
// elements.
size_t Animator::Bind(const Clip& clip) {
    for (size_t index = 0; index < bindings.size(); ++index) {
        if (bindings[index].clip == &clip) return index;
    }
    Binding& added = bindings.emplace_back(Binding{&clip, {}});
    for (const std::string& name : clip.parts) {
        auto known =
            std::find_if(parts.begin(), parts.end(), [&](const AnimatedPart& part) { return part.name == name; });
        // For a new name the distance to the end is the index it is about to get: with three parts
        // known, 3. This must come before emplace_back, which invalidates the iterator.
        added.parts.push_back(static_cast<size_t>(known - parts.begin()));
        if (known == parts.end()) parts.emplace_back(name).Bind(*GetNode());
    }
    return bindings.size() - 1;
}

void Animator::AnimationUpdate() {
    if (!IsReady()) return;
    double ticks = Time::ticksPerFrame * (GetNode()->IsRealTime() ? 1 : Time::Scale()) * speed;
    alwaysAge += ticks;
    Advance(std::exchange(justStarted, false) ? 0 : ticks);
    // An event raised in Advance may have disabled the animator.
    if (IsActiveAndEnabled()) ApplyPose();
}

void Animator::Advance(double ticks) {
    // Parameters set since the last frame take effect before time moves on.
    TryTransition();
    // One frame can span several clips; the limit guards against cycles of zero-length clips.
    for (int clips = 0; clips < 8; ++clips) {
        const Clip& clip = CurrentClip();
        // With a length of 10 ticks, time at 8 and 5 ticks to spend, the step is 2. The other 3 go
        // to the next clip or loop.
        double length = Time::ToTicks(clip.length), step = std::min(ticks, length - time);
        time += step;
        age += step;
        ticks -= step;
        if (!RaiseEvents() || time < length) return;
        ended = true;
        if (TryTransition()) continue;
        if (!clip.loop) {
            // Time stays at the end while age runs on, so a fade longer than the clip still
            // completes.
            age += ticks;
            return;
        }
        // Age isn't reset here, so a fade goes on across loops.
        time = 0;
        nextEvent = 0;
        ended = false;
    }
}

// Returns true if a state was entered or re-entered.
bool Animator::TryTransition() {
    for (const StateMachine::Transition& transition : machine->states[state].transitions) {
        std::optional<size_t> next = Evaluate(transition);
        if (!next) continue;
        bool isOneShot = ConsumeTriggers(transition);
        // Parameters alone would restart the state in every frame while they hold. Instead the
        // state is kept, and the rules after this one aren't tried.
        if (*next == state && !isOneShot) return false;
        // A clip that repeats through its own end condition restarts without a fade, as a loop
        // would.
        bool isLooping = *next == state && ended;
        EnterState(*next, isLooping ? 0 : ClipOf(machine->states[*next]).fade);
        return true;
    }
    return false;
}

std::optional<size_t> Animator::Evaluate(const StateMachine::Transition& transition) const {
    using Kind = StateMachine::Condition::Kind;
    for (const StateMachine::Condition& condition : transition.conditions) {
        float value = condition.kind == Kind::End ? 0 : values[condition.parameter].number;
        bool holds = false;
        switch (condition.kind) {
            case Kind::End: holds = ended; break;
            case Kind::True: holds = value != 0; break;
            case Kind::False: holds = value == 0; break;
            case Kind::Equal: holds = value == condition.value; break;
            case Kind::Greater: holds = value > condition.value; break;
            case Kind::Less: holds = value < condition.value; break;
        }
        if (!holds) return {};
    }
    // Without an index parameter the first target is taken. Otherwise the parameter's number picks
    // it: 2 leads to the target numbered 2, and if there is none, the rule doesn't apply.
    if (!transition.indexParameter) return transition.to[0].second;
    for (auto [number, to] : transition.to) {
        if (static_cast<float>(number) == values[*transition.indexParameter].number) return to;
    }
    return {};
}

// Returns true if the transition was caused by a trigger or the clip's end rather than by parameters alone.
bool Animator::ConsumeTriggers(const StateMachine::Transition& transition) {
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
    uint32_t serial = stateSerial;
    const Clip& clip = CurrentClip();
    while (nextEvent < clip.events.size() && Time::ToTicks(clip.events[nextEvent].time) <= time) {
        // The index moves on before the call, because a method that enters a state resets it to 0
        // and that must stand.
        const Clip::Event& event = clip.events[nextEvent++];
        CallInParents(*GetNode(), event.method, event.value);
        if (serial != stateSerial || !IsActiveAndEnabled() || GetNode()->IsPendingDestroy()) return false;
    }
    return true;
}

// Posing

void Animator::ApplyPose() {
    for (AnimatedPart& part : parts) part.Clear();
    // Sampled first, so the state's clip adds to its movement and overrides its colours.
    if (machine->always && !CurrentClip().alone) {
        const Clip& always = *machine->always;
        size_t bound = Bind(always);
        double length = Time::ToTicks(always.length);
        SampleClip(bindings[bound], length > 0 ? std::fmod(alwaysAge, length) : 0, alwaysAge);
    }
    SampleClip(bindings[binding], time, age);
    // With a fade of 10 ticks and an age of 4 the blend is 0.4; a fade of 0 gives 1 at once.
    float blend = age < fade ? static_cast<float>(age / fade) : 1;
    for (AnimatedPart& part : parts) part.Write(blend);
    ApplyActiveTracks(binding, time);
}

void Animator::SampleClip(const Binding& binding, double loopTicks, double totalTicks) {
    float seconds = static_cast<float>(loopTicks / Time::ticksPerSecond);
    double age = totalTicks / Time::ticksPerSecond;
    for (const Clip::Track& track : binding.clip->tracks) {
        AnimatedPart& part = parts[binding.parts[track.part]];
        // RestValue also takes hold of the channel. Without that, Write would pass over the
        // accumulated value.
        part.Accumulate(track.channel, track.sign * track.motion.Evaluate(seconds, age, part.RestValue(track.channel)));
    }
    for (const Clip::DiscreteTrack& track : binding.clip->discreteTracks) {
        if (track.isPicture) parts[binding.parts[track.part]].SetSprite(track.pictures[track.IndexAt(seconds)]);
    }
}

// Activating a part runs arbitrary hooks, which may change this animator.
void Animator::ApplyActiveTracks(size_t binding, double loopTicks) {
    uint32_t serial = stateSerial;
    const Clip& clip = *bindings[binding].clip;
    for (const Clip::DiscreteTrack& track : clip.discreteTracks) {
        if (track.isPicture) continue;
        size_t at = track.IndexAt(static_cast<float>(loopTicks / Time::ticksPerSecond));
        // Parts and bindings are looked up by index each time, since a hook that plays another
        // state may grow both vectors.
        parts[bindings[binding].parts[track.part]].SetActive(track.active[at]);
        if (serial != stateSerial || !IsActiveAndEnabled()) return;
    }
    for (size_t index = 0; index < parts.size(); ++index) parts[index].RestoreActive();
}

COMPONENT(Animator)

}   // namespace engine
