#pragma once

#include "platform/animation/part.h"
#include "platform/animation/state_machine.h"

namespace engine {

// Moves the parts below its node by the clips of a file in Resources/Animations, never the node itself, whose place
// belongs to the code. Game time, or real time where the node is marked so. Clips call operations of the components on
// this node or the nearest one above that has it.
class Animator : public Component {
public:
    // Bools (0 and 1) and numbers choose among the states. They can be set while the animator is off, and stay when it
    // is switched off and on, which begins its first state again.
    void Set(std::string_view name, float value);
    float Get(std::string_view name);
    // Lasts until a rule has used it. Without any rule about it, the state of that name is played.
    void Trigger(std::string_view name);

    enum class From : uint8_t { Start, End };
    // By name; at its end a clip calls no operations. Does nothing while the animator is off.
    void Play(std::string_view state, From from = From::Start);

    const std::string& State();               // empty while it has none
    const Clip* PlayingClip();                // none while it has none
    bool HasEnded() const { return ended; }   // a clip that does not go on again and again

    // In seconds; 0 when there is no such clip.
    float Length(std::string_view clip);
    // From now on another clip stands in for the one of that name; none brings back its own.
    void Replace(std::string_view clip, const Clip* by);

    // Another machine's states, from the first one on.
    void Use(const StateMachine& other);
    const StateMachine* Machine() { return IsReady() ? machine : nullptr; }   // none while it has no states

    float speed = 1;

    void Enabled() override;
    void Animate() override;

private:
    struct Value {
        float number = 0;
        bool isTrigger = false;
    };
    // Which of `parts` a clip's parts are.
    struct Binding {
        const Clip* clip;
        std::vector<size_t> parts;
    };

    bool IsReady();   // has states; reads the file when first asked
    const Clip& ClipOf(const StateMachine::State& state) const;
    const Clip& Playing() const { return ClipOf(machine->states[state]); }
    size_t Bind(const Clip& clip);
    void Begin(size_t next, float fadeTime);
    void Advance(double ticks);
    bool FollowRules();
    std::optional<size_t> Choose(const StateMachine::Exit& exit) const;
    bool UseTriggers(const StateMachine::Exit& exit);
    bool RaiseEvents();
    void Pose();
    void Lay(const Binding& binding, double pass, double whole);
    void SwitchParts(size_t binding, double pass);

    std::string states;
    const StateMachine* machine = nullptr;
    std::vector<Value> values;   // of the machine's parameters
    std::vector<std::pair<const Clip*, const Clip*>> replaced;
    std::vector<Part> parts;
    std::vector<Binding> bindings;

    size_t state = 0, binding = 0, nextEvent = 0;
    double time = 0, age = 0, fade = 0;   // ticks: in this pass of the clip, since it began, to go over to it
    double alwaysAge = 0;
    uint32_t runs = 0;    // counts the states begun
    bool fresh = false;   // begun by code: first drawn as it begins, so that it ends with a wait of its length
    bool ended = false;

    AUTHORED(Component, states, speed)
};

}   // namespace engine
