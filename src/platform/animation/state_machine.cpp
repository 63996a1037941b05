#include "platform/animation/state_machine.h"

#include <sstream>
#include <unordered_map>

#include "platform/base/log.h"
#include "platform/io/resources.h"

namespace engine {

namespace {

std::string Trimmed(std::string_view text) {
    size_t begin = std::min(text.find_first_not_of(' '), text.size());
    return std::string(text.substr(begin, text.find_last_not_of(' ') + 1 - begin));
}

// The number that stands in a name for the "#" of a pattern, 0 when there is none or no "#". Nothing if the name
// is another.
std::optional<int> Match(std::string_view pattern, std::string_view name) {
    size_t mark = pattern.find('#');
    if (mark == std::string_view::npos) return pattern == name ? std::optional(0) : std::nullopt;
    std::string_view before = pattern.substr(0, mark), after = pattern.substr(mark + 1);
    if (name.size() + 1 < pattern.size() || !name.starts_with(before) || !name.ends_with(after)) return {};
    std::string digits(name.substr(mark, name.size() - before.size() - after.size()));
    if (digits.find_first_not_of("0123456789") != std::string::npos || digits.size() > 6) return {};
    return std::atoi(digits.c_str());
}

}   // namespace

const StateMachine* StateMachine::Load(std::string_view path) {
    static std::unordered_map<std::string, std::shared_ptr<const StateMachine>> machines;
    auto [found, isNew] = machines.try_emplace(FoldCase(path));
    if (!isNew) return found->second.get();
    std::string name(path), key = found->first;
    std::filesystem::path file = FindResource("Animations/" + name + ".json");
    if (file.empty()) {
        LogFault("there is no animation file " + name);
        return nullptr;
    }
    try {
        std::shared_ptr<const StateMachine> read = Read(Json::Load(file.string()), "Animations/" + name);
        return (machines[key] = read).get();
    } catch (const DataFault& fault) {
        LogFault(fault.what());
        return nullptr;
    }
}

std::shared_ptr<const StateMachine> StateMachine::Read(const Json& from, const std::string& path) {
    Reader reader(path, Reader::Unknown::Fault);
    auto made = std::make_shared<StateMachine>();
    made->path = path;
    const StateMachine* base = from.Has("from") ? Load(from["from"].AsText()) : nullptr;
    if (base) {
        made->first = base->first;
        made->always = base->always;
        made->parameters = base->parameters;
    }
    for (size_t index = 0; index < from.Size(); ++index) {
        const std::string& key = from.Key(index);
        const Json& value = from[index];
        Reader::Place place(reader, key);
        if (key == "first") ReadValue(value, made->first, reader);
        else if (key == "rules") {
            for (const Json& rule : value.Items()) made->rules.push_back(made->ReadRule(rule.AsText(), reader));
        } else if (key == "always") {
            made->always = std::make_shared<Clip>(Clip::Read(value, key, reader));
            if (!made->always->events.empty()) reader.Fault("calls nothing: that is for clips");
        } else if (key == "clips") {
            for (size_t clip = 0; clip < value.Size(); ++clip) {
                Reader::Place place(reader, value.Key(clip));
                made->clips.push_back(std::make_shared<Clip>(Clip::Read(value[clip], value.Key(clip), reader)));
            }
        } else if (key != "from") reader.Fault("is unknown");
    }
    if (base) {
        made->rules.insert(made->rules.end(), base->rules.begin(), base->rules.end());
        for (const auto& clip : base->clips) {
            if (!made->FindClip(clip->name)) made->clips.push_back(clip);
        }
    }
    made->MakeStates();
    for (const auto& clip : made->clips) {
        if (!clip->then.empty() && !made->FindState(clip->then)) {
            reader.Fault("clip " + clip->name + " leads to \"" + clip->then + "\", which is missing");
        }
    }
    return made;
}

size_t StateMachine::Parameter(const std::string& name) {
    std::optional<size_t> known = FindParameter(name);
    if (known) return *known;
    parameters.push_back(name);
    return parameters.size() - 1;
}

StateMachine::Rule StateMachine::ReadRule(const std::string& text, Reader& reader) {
    using Kind = Condition::Kind;
    Rule rule;
    size_t arrow = text.find('>'), colon = text.find(':');
    if (arrow == std::string::npos || colon == std::string::npos || colon < arrow) {
        reader.Fault("\"" + text + "\" should be \"from > to: conditions\"");
        return rule;
    }
    rule.from = Trimmed(std::string_view(text).substr(0, arrow));
    rule.to = Trimmed(std::string_view(text).substr(arrow + 1, colon - arrow - 1));
    size_t open = rule.to.find('{'), close = rule.to.find('}');
    if (open != std::string::npos && close != std::string::npos) {
        rule.number = Parameter(rule.to.substr(open + 1, close - open - 1));
        rule.to.replace(open, close + 1 - open, "#");
    }
    std::istringstream words(text.substr(colon + 1));
    for (std::string word; words >> word;) {
        Condition& condition = rule.conditions.emplace_back();
        size_t sign = word.find_first_of("=<>");
        if (word == "end") condition.kind = Kind::End;
        else if (sign != std::string::npos) {
            condition.kind = word[sign] == '=' ? Kind::Equal : word[sign] == '>' ? Kind::More : Kind::Less;
            condition.parameter = Parameter(word.substr(0, sign));
            condition.value = std::strtof(word.c_str() + sign + 1, nullptr);
        } else {
            condition.kind = word[0] == '!' ? Kind::False : Kind::True;
            condition.parameter = Parameter(word.substr(word[0] == '!'));
        }
    }
    return rule;
}

void StateMachine::MakeStates() {
    for (const auto& clip : clips) states.push_back({clip->name, clip.get(), {}});
    for (const Rule& rule : rules) {
        size_t slash = rule.to.find('/');
        if (slash == std::string::npos) continue;
        for (const auto& clip : clips) {
            std::string name = clip->name + rule.to.substr(slash);
            if (Match(rule.to.substr(0, slash), clip->name) && !FindState(name)) {
                states.push_back({name, clip.get(), {}});
            }
        }
    }
    if (std::optional<size_t> begin = FindState(first)) std::swap(states[0], states[*begin]);
    for (State& state : states) {
        for (const Rule& rule : rules) AddExits(state, rule);
        if (!state.clip->then.empty()) AddExits(state, {state.name, state.clip->then, {{Condition::Kind::End}}, {}});
    }
}

void StateMachine::AddExits(State& state, const Rule& rule) const {
    std::optional<int> from = rule.from == "any" ? 0 : Match(rule.from, state.name);
    if (!from) return;
    Exit exit{.conditions = rule.conditions, .number = rule.number};
    bool isSame = !rule.number && rule.to.find('#') != std::string::npos;
    for (size_t index = 0; index < states.size(); ++index) {
        std::optional<int> to = Match(rule.to, states[index].name);
        if (to && (!isSame || *to == *from)) exit.to.emplace_back(*to, index);
    }
    if (!exit.to.empty()) state.exits.push_back(std::move(exit));
}

std::optional<size_t> StateMachine::FindState(std::string_view name) const {
    for (size_t index = 0; index < states.size(); ++index) {
        if (states[index].name == name) return index;
    }
    return {};
}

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
