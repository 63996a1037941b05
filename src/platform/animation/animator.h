#pragma once

#include "platform/animation/animated_part.h"
#include "platform/animation/state_machine.h"

namespace engine {

// Animates the node's descendants with the clips of a file in Resources/Animations. It never moves the node itself,
// whose transform belongs to game code. Runs in game time unless the node is marked real-time. Clip events call methods
// on the nearest component of this node or an ancestor that has them.
class Animator : public Component {
public:
    // Bool (0 or 1) and number parameters drive the transitions. They can be set while the animator is disabled and
    // survive re-enabling, which restarts the initial state.
    void Set(std::string_view name, float value);
    float Get(std::string_view name);
    // Stays set until a transition consumes it. If no rule mentions the name, plays the state of that name.
    void Trigger(std::string_view name);

    enum class From : uint8_t { Start, End };
    // From::End skips the clip's events. Does nothing while the animator is disabled.
    void Play(std::string_view state, From from = From::Start);

    const std::string& State();               // empty if there are no states
    const Clip* PlayingClip();                // null if there are no states
    bool HasEnded() const { return ended; }   // a non-looping clip has finished

    // In seconds; 0 when there is no such clip.
    float Length(std::string_view clip);
    // Plays `replacement` instead of the named clip from now on; null restores the original.
    void OverrideClip(std::string_view clip, const Clip* replacement);

    // Puts the parts back in their rest pose, and clears all parameters and clip overrides.
    void Reset();

    // Switches to another state machine, starting in its initial state.
    void SetMachine(const StateMachine& other);
    const StateMachine* Machine() { return IsReady() ? machine : nullptr; }   // null if there are no states

    float speed = 1;

    void OnEnable() override;
    void AnimationUpdate() override;

private:
    struct Value {
        float number = 0;
        bool isTrigger = false;
    };
    // Maps a clip's part indices to indices into `parts`.
    struct Binding {
        const Clip* clip;
        std::vector<size_t> parts;
    };

    bool IsReady();   // true if there are states; loads the file on first use
    const Clip& ClipOf(const StateMachine::State& state) const;
    const Clip& CurrentClip() const { return ClipOf(machine->states[state]); }
    size_t Bind(const Clip& clip);
    void EnterState(size_t next, float fadeTime);
    void Advance(double ticks);
    bool TryTransition();
    std::optional<size_t> Evaluate(const StateMachine::Transition& transition) const;
    bool ConsumeTriggers(const StateMachine::Transition& transition);
    bool RaiseEvents();
    void ApplyPose();
    void SampleClip(const Binding& binding, double loopTicks, double totalTicks);
    void ApplyActiveTracks(size_t binding, double loopTicks);

    std::string states;
    const StateMachine* machine = nullptr;
    std::vector<Value> values;   // of the machine's parameters
    std::vector<std::pair<const Clip*, const Clip*>> overrides;
    std::vector<AnimatedPart> parts;
    std::vector<Binding> bindings;

    size_t state = 0, binding = 0, nextEvent = 0;
    double time = 0, age = 0, fade = 0;   // ticks: time in this loop, time in this state, cross-fade length
    double alwaysAge = 0;
    uint32_t stateSerial = 0;   // incremented on every state entry
    bool justStarted = false;   // skip the first advance, so the clip ends together with a wait of its length
    bool ended = false;

    PROPERTIES(Component, states, speed)
};

}   // namespace engine
