/*
 * Builds state graphs from animation files and keeps them for reuse. Load finds and caches a file,
 * and Read merges it with the file it inherits from. ReadRule turns each rule's text into patterns
 * and parameter indices, which BuildStates and AddTransitions expand into transitions between
 * concrete states. The order matters: parameters are inherited before rules are read, clips and
 * rules are merged before states are built, and states get their final positions before
 * transitions refer to them by index.
 */
#include "platform/animation/state_machine.h"

#include <sstream>
#include <unordered_map>

#include "platform/base/log.h"
#include "platform/io/resources.h"

namespace engine {

namespace {

std::string Trimmed(std::string_view text) {
    // For blank text begin is the size, and npos + 1 wraps to 0, so the result is empty.
    size_t begin = std::min(text.find_first_not_of(' '), text.size());
    return std::string(text.substr(begin, text.find_last_not_of(' ') + 1 - begin));
}

// Returns the number that "#" matched (0 if there is none), or nullopt if the name doesn't match the pattern.
std::optional<int> Match(std::string_view pattern, std::string_view name) {
    // "Attack#" gives 12 for "Attack12", 0 for "Attack", and no match for "AttackEnd", because
    // "End" isn't a number.
    size_t mark = pattern.find('#');
    if (mark == std::string_view::npos) return pattern == name ? std::optional(0) : std::nullopt;
    std::string_view before = pattern.substr(0, mark), after = pattern.substr(mark + 1);
    // The size check keeps the two ends from overlapping. Without it "a#a" would accept "a", and
    // the length of the digits below would wrap around.
    if (name.size() + 1 < pattern.size() || !name.starts_with(before) || !name.ends_with(after)) return {};
    std::string digits(name.substr(mark, name.size() - before.size() - after.size()));
    // Six digits at most keep the number well within an int.
    if (digits.find_first_not_of("0123456789") != std::string::npos || digits.size() > 6) return {};
    return std::atoi(digits.c_str());
}

}   // namespace

const StateMachine* StateMachine::Load(std::string_view path) {
    static std::unordered_map<std::string, std::shared_ptr<const StateMachine>> machines;
    // The entry is created as null before loading. A file that failed is therefore not tried
    // again, and a file that inherits from itself finds null instead of recursing forever.
    auto [found, isNew] = machines.try_emplace(FoldCase(path));
    if (!isNew) return found->second.get();
    // The key is copied because Read may load a base file, and inserting that into the map can
    // invalidate the iterator.
    std::string name(path), key = found->first;
    std::filesystem::path file = FindResource("Animations/" + name + ".json");
    if (file.empty()) {
        LogError("there is no animation file " + name);
        return nullptr;
    }
    try {
        std::shared_ptr<const StateMachine> loaded = Read(Json::Load(file.string()), "Animations/" + name);
        return (machines[key] = loaded).get();
    } catch (const DataError& error) {
        LogError(error.what());
        return nullptr;
    }
}

std::shared_ptr<const StateMachine> StateMachine::Read(const Json& from, const std::string& path) {
    Reader reader(path, Reader::Unknown::Error);
    auto machine = std::make_shared<StateMachine>();
    machine->path = path;
    // If the base can't be loaded, the file is read on its own.
    const StateMachine* base = from.Has("from") ? Load(from["from"].AsString()) : nullptr;
    // These are defaults that the file's own "first" and "always" replace. The parameters must
    // come first and in the same order, since the base's rules refer to them by index.
    if (base) {
        machine->initialState = base->initialState;
        machine->always = base->always;
        machine->parameters = base->parameters;
    }
    for (size_t index = 0; index < from.Size(); ++index) {
        const std::string& key = from.Key(index);
        const Json& value = from[index];
        Reader::Scope scope(reader, key);
        if (key == "first") ReadValue(value, machine->initialState, reader);
        else if (key == "rules") {
            for (const Json& rule : value.Items()) machine->rules.push_back(machine->ReadRule(rule.AsString(), reader));
        } else if (key == "always") {
            machine->always = std::make_shared<Clip>(Clip::Read(value, key, reader));
            if (!machine->always->events.empty()) reader.Error("can't have events");
        } else if (key == "clips") {
            for (size_t clip = 0; clip < value.Size(); ++clip) {
                Reader::Scope scope(reader, value.Key(clip));
                machine->clips.push_back(std::make_shared<Clip>(Clip::Read(value[clip], value.Key(clip), reader)));
            }
        } else if (key != "from") reader.Error("is unknown");
    }
    if (base) {
        // Inherited rules go last, so the file's own rules win when both match.
        machine->rules.insert(machine->rules.end(), base->rules.begin(), base->rules.end());
        for (const auto& clip : base->clips) {
            // A clip of the file hides the base's clip of the same name. Other clips are shared,
            // not copied.
            if (!machine->FindClip(clip->name)) machine->clips.push_back(clip);
        }
    }
    // Built from the merged lists, so inherited rules also apply to the file's own clips.
    machine->BuildStates();
    for (const auto& clip : machine->clips) {
        // Checked once the states exist, as a clip may lead to a state such as "Attack1/loop" that
        // has no clip of that name.
        if (!clip->then.empty() && !machine->FindState(clip->then)) {
            reader.Error("clip " + clip->name + " leads to \"" + clip->then + "\", which is missing");
        }
    }
    return machine;
}

// Names are only appended, so indices already stored in conditions stay valid.
size_t StateMachine::FindOrAddParameter(const std::string& name) {
    std::optional<size_t> known = FindParameter(name);
    if (known) return *known;
    parameters.push_back(name);
    return parameters.size() - 1;
}

// "Idle > Attack{AttackIndex}: Ready Speed>2" gives the target "Attack#" with AttackIndex as its
// index parameter, and the conditions Ready is true and Speed is greater than 2.
StateMachine::Rule StateMachine::ReadRule(const std::string& text, Reader& reader) {
    using Kind = Condition::Kind;
    Rule rule;
    // Only the first ">" is the arrow, so conditions after the colon can use the same sign.
    size_t arrow = text.find('>'), colon = text.find(':');
    if (arrow == std::string::npos || colon == std::string::npos || colon < arrow) {
        reader.Error("\"" + text + "\" should be \"from > to: conditions\"");
        // Without names the rule matches no named state and adds no transitions.
        return rule;
    }
    rule.from = Trimmed(std::string_view(text).substr(0, arrow));
    rule.to = Trimmed(std::string_view(text).substr(arrow + 1, colon - arrow - 1));
    size_t open = rule.to.find('{'), close = rule.to.find('}');
    // The braces become "#", so the target is matched like other numbered patterns while the
    // parameter is kept separately.
    if (open != std::string::npos && close != std::string::npos) {
        rule.indexParameter = FindOrAddParameter(rule.to.substr(open + 1, close - open - 1));
        rule.to.replace(open, close + 1 - open, "#");
    }
    std::istringstream words(text.substr(colon + 1));
    for (std::string word; words >> word;) {
        Condition& condition = rule.conditions.emplace_back();
        size_t comparison = word.find_first_of("=<>");
        if (word == "end") condition.kind = Kind::End;
        else if (comparison != std::string::npos) {
            condition.kind = word[comparison] == '='   ? Kind::Equal
                             : word[comparison] == '>' ? Kind::Greater
                                                       : Kind::Less;
            condition.parameter = FindOrAddParameter(word.substr(0, comparison));
            condition.value = std::strtof(word.c_str() + comparison + 1, nullptr);
        } else {
            condition.kind = word[0] == '!' ? Kind::False : Kind::True;
            // The comparison serves as the offset, 1 to skip the "!" and 0 otherwise.
            condition.parameter = FindOrAddParameter(word.substr(word[0] == '!'));
        }
    }
    return rule;
}

void StateMachine::BuildStates() {
    // States hold plain pointers, which stay valid because clips shares ownership, including that
    // of inherited clips.
    for (const auto& clip : clips) states.push_back({clip->name, clip.get(), {}});
    for (const Rule& rule : rules) {
        // A target such as "Attack#/loop" adds "Attack1/loop" and "Attack2/loop" if those clips
        // exist. Two rules with the same target add the state once.
        size_t slash = rule.to.find('/');
        if (slash == std::string::npos) continue;
        for (const auto& clip : clips) {
            std::string name = clip->name + rule.to.substr(slash);
            if (Match(rule.to.substr(0, slash), clip->name) && !FindState(name)) {
                states.push_back({name, clip.get(), {}});
            }
        }
    }
    // Must happen before transitions store state indices. If the name isn't found, the first
    // clip's state stays the initial one.
    if (std::optional<size_t> begin = FindState(initialState)) std::swap(states[0], states[*begin]);
    for (State& state : states) {
        for (const Rule& rule : rules) AddTransitions(state, rule);
        // The clip's own successor acts as a rule with the condition "end". It is added last, so
        // the written rules take precedence.
        if (!state.clip->then.empty())
            AddTransitions(state, {state.name, state.clip->then, {{Condition::Kind::End}}, {}});
    }
}

void StateMachine::AddTransitions(State& state, const Rule& rule) const {
    // "any" counts as number 0, so "any > Attack#" leads to "Attack" but not to "Attack1".
    std::optional<int> from = rule.from == "any" ? 0 : Match(rule.from, state.name);
    if (!from) return;
    Transition transition{.conditions = rule.conditions, .indexParameter = rule.indexParameter};
    // From "Attack2", the target "AttackEnd#" keeps only "AttackEnd2". With an index parameter all
    // numbers are kept, because the choice depends on the parameter's value.
    bool needsSameNumber = !rule.indexParameter && rule.to.find('#') != std::string::npos;
    for (size_t index = 0; index < states.size(); ++index) {
        std::optional<int> to = Match(rule.to, states[index].name);
        if (to && (!needsSameNumber || *to == *from)) transition.to.emplace_back(*to, index);
    }
    if (!transition.to.empty()) state.transitions.push_back(std::move(transition));
}

// Compares the full name, including a suffix such as "/loop", and takes no patterns.
std::optional<size_t> StateMachine::FindState(std::string_view name) const {
    for (size_t index = 0; index < states.size(); ++index) {
        if (states[index].name == name) return index;
    }
    return {};
}

// The returned clip is owned by the machine's list, so callers don't free it.
const Clip* StateMachine::FindClip(std::string_view name) const {
    for (const auto& clip : clips) {
        if (clip->name == name) return clip.get();
    }
    return nullptr;
}

std::optional<size_t> StateMachine::FindParameter(std::string_view name) const {
    for (size_t index = 0; index < parameters.size(); ++index) {
        if (parameters[index] == name) return index;
    }
    return {};
}

}   // namespace engine
