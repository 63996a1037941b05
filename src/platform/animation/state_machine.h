#pragma once

#include <memory>

#include "platform/animation/clip.h"

namespace engine {

// An animator's clips and transition rules, loaded from a file in Resources/Animations. Each clip is a state of the
// same name. A file inherits shared rules and clips with "from":
//
//     { "from": "Enemies/Fighter",
//       "always": { "tail": { "turn": "sway 6 1.4" } },
//       "clips": {
//         "Idle": { "wing-*": { "turn": "beat 8 0.5" } },
//         "Attack1": { "gun": { "y": [[0.1, 0.03, "OutQuad"], [0.3, 0]] }, "events": [[0.1, "Shoot"]] }
//       } }
//
// A rule reads "from > to: conditions", for example "Attack# > AttackEnd#: end HasEnd !AttackLoop".
// - The first matching rule wins. A rule to the current state restarts it only if it uses a trigger or "end".
// - # matches an optional number, the same on both sides; {AttackIndex} is the value of that parameter.
// - "any" matches every state. A rule whose target clip is missing is ignored.
// - Conditions: end (of the clip or of one loop), Name, !Name, Name=2, Name>2, Name<2. All must be true.
// - "Attack1/loop" is a separate state that plays the clip Attack1.
class StateMachine {
public:
    // Cached. Logs an error and returns null if the file is missing or can't be parsed.
    static const StateMachine* Load(std::string_view path);
    static std::shared_ptr<const StateMachine> Read(const Json& from, const std::string& path);

    struct Condition {
        enum class Kind : uint8_t { End, True, False, Equal, Greater, Less };
        Kind kind;
        size_t parameter = 0;
        float value = 0;
    };
    struct Transition {
        std::vector<Condition> conditions;
        // Targets as {number in the name, state index}; the value of indexParameter selects one.
        std::vector<std::pair<int, size_t>> to;
        std::optional<size_t> indexParameter;
    };
    struct State {
        std::string name;
        const Clip* clip;
        std::vector<Transition> transitions;
    };

    std::optional<size_t> FindState(std::string_view name) const;
    const Clip* FindClip(std::string_view name) const;
    std::optional<size_t> FindParameter(std::string_view name) const;

    std::string path;            // "Animations/Enemies/Worker1"
    std::vector<State> states;   // states[0] is the initial state
    std::vector<std::string> parameters;
    std::shared_ptr<const Clip> always;   // base layer that plays in every state
    std::vector<std::shared_ptr<const Clip>> clips;

private:
    struct Rule {
        std::string from, to;
        std::vector<Condition> conditions;
        std::optional<size_t> indexParameter;
    };
    Rule ReadRule(const std::string& text, Reader& reader);
    size_t FindOrAddParameter(const std::string& name);
    void BuildStates();
    void AddTransitions(State& state, const Rule& rule) const;

    std::string initialState;
    std::vector<Rule> rules;
};

}   // namespace engine
