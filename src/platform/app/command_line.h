#pragma once

#include <charconv>
#include <functional>
#include <span>
#include <stdexcept>
#include <string>

namespace engine {

// A long option: --name, --name VALUE or --name=VALUE.
struct CommandLineOption {
    const char* name;
    std::string valueName;   // for the help text; empty if it takes no value, in [brackets] if the value is optional
    std::string help;
    std::function<void(const std::string& value)> apply;   // may throw std::invalid_argument
};

// Applies the options in the order given. Throws std::invalid_argument for an unknown option, a missing or invalid
// value, or an argument that belongs to no option.
void ParseCommandLine(int argc, char** argv, std::span<const CommandLineOption> options);

// One line of help per option.
std::string DescribeOptions(std::span<const CommandLineOption> options);

// Throws std::invalid_argument unless the whole text is an integer of at least `min`.
template <class Integer>
Integer ParseInteger(const std::string& text, Integer min) {
    Integer value{};
    const char* end = text.data() + text.size();
    auto result = std::from_chars(text.data(), end, value);
    if (result.ec == std::errc() && result.ptr == end && value >= min) return value;
    throw std::invalid_argument("expected an integer of at least " + std::to_string(min) + ", got \"" + text + "\"");
}

}   // namespace engine
