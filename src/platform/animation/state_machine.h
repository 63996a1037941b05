#pragma once

#include <memory>

#include "platform/animation/clip.h"

namespace engine {

// What an animator can do, from a file of Resources/Animations: clips, and the rules by which it goes from one to
// another. Each clip is a state of the same name. The rules of a kind of machine stand in one file, from which the
// others start:
//
//     { "from": "Enemies/Fighter",
//       "always": { "tail": { "turn": "sway 6 1.4" } },
//       "clips": {
//         "Idle": { "wing-*": { "turn": "beat 8 0.5" } },
//         "Attack1": { "gun": { "y": [[0.1, 0.03, "OutQuad"], [0.3, 0]] }, "events": [[0.1, "Shoot"]] }
//       } }
//
// A rule reads "from > to: conditions", for example "Attack# > AttackEnd#: end HasEnd !AttackLoop".
// - The first rule that holds wins; one that leads to the state itself keeps it, unless it used a trigger or the end.
// - # is a number or nothing, the same on both sides; {AttackIndex} the number that the animator was given.
// - "any" is every state. A rule to a clip that the file lacks is left out.
// - Conditions: end (of the clip or of one of its passes), Name, !Name, Name=2, Name>2, Name<2; all must hold.
// - "Attack1/loop" is another state with the clip Attack1.
class StateMachine {
public:
    // None, with a line in the log, when there is no such file.
    static const StateMachine* Load(std::string_view path);
    static std::shared_ptr<const StateMachine> Read(const Json& from, const std::string& path);

    struct Condition {
        enum class Kind : uint8_t { End, True, False, Equal, More, Less };
        Kind kind;
        size_t parameter = 0;
        float value = 0;
    };
    struct Exit {
        std::vector<Condition> conditions;
        // The states that it can lead to; with several, that of the parameter's number.
        std::vector<std::pair<int, size_t>> to;
        std::optional<size_t> number;
    };
    struct State {
        std::string name;
        const Clip* clip;
        std::vector<Exit> exits;
    };

    std::optional<size_t> FindState(std::string_view name) const;
    const Clip* FindClip(std::string_view name) const;
    std::optional<size_t> FindParameter(std::string_view name) const;

    std::string path;            // "Animations/Enemies/Worker1"
    std::vector<State> states;   // the first of them is the state to begin with
    std::vector<std::string> parameters;
    std::shared_ptr<const Clip> always;   // goes on beneath all states
    std::vector<std::shared_ptr<const Clip>> clips;

private:
    struct Rule {
        std::string from, to;
        std::vector<Condition> conditions;
        std::optional<size_t> number;
    };
    Rule ReadRule(const std::string& text, Reader& reader);
    size_t Parameter(const std::string& name);
    void MakeStates();
    void AddExits(State& state, const Rule& rule) const;

    std::string first;
    std::vector<Rule> rules;
};

}   // namespace engine
