/*
 * Parses long options with getopt_long and formats their help text, both from the same span of
 * entries. The code getopt_long returns leads back to an index in that span, and the entry's apply
 * function runs at once, so earlier options have already taken effect when a later one throws. The
 * position is getopt's global optind, which is not reset here.
 */
#include "platform/app/command_line.h"

#include <getopt.h>

#include <algorithm>
#include <vector>

namespace engine {

namespace {

constexpr size_t helpColumn = 25;

int ArgumentKind(const CommandLineOption& option) {
    if (option.valueName.empty()) return no_argument;
    return option.valueName.starts_with('[') ? optional_argument : required_argument;
}

}   // namespace

void ParseCommandLine(int argc, char** argv, std::span<const CommandLineOption> options) {
    // Each option gets its own code, above all characters, or getopt_long would accept ambiguous abbreviations.
    constexpr int firstCode = 256;
    std::vector<option> table;
    for (const CommandLineOption& entry : options) {
        table.push_back({entry.name, ArgumentKind(entry), nullptr, firstCode + static_cast<int>(table.size())});
    }
    // getopt_long recognises the end of the table by an all-zero entry.
    table.push_back({});

    while (optind < argc) {
        // Taken before the call, which moves optind past the argument that the messages quote.
        const std::string argument = argv[optind];
        // "+" stops at the first non-option; ":" leaves the error messages to us.
        int code = getopt_long(argc, argv, "+:", table.data(), nullptr);
        if (code == -1) throw std::invalid_argument("unexpected argument " + argument);
        if (code == ':') throw std::invalid_argument(argument + " needs a value");
        if (code < firstCode) throw std::invalid_argument("unknown option " + argument);

        const CommandLineOption& entry = options[static_cast<size_t>(code - firstCode)];
        const char* value = optarg;
        // getopt_long only finds an optional value after "=".
        bool valueFollows = !value && optind < argc && argv[optind][0] != '-';
        // Steps over the value, or the next round would reject it as an unexpected argument.
        if (valueFollows && ArgumentKind(entry) == optional_argument) value = argv[optind++];
        try {
            entry.apply(value ? value : "");
        } catch (const std::invalid_argument& error) {
            throw std::invalid_argument(std::string("--") + entry.name + ": " + error.what());
        }
    }
}

std::string DescribeOptions(std::span<const CommandLineOption> options) {
    std::string text;
    for (const CommandLineOption& entry : options) {
        std::string line = std::string("  --") + entry.name + " " + entry.valueName;
        // A 10-character line is padded to 25; a 30-character one grows to 31, which keeps a space
        // before the help.
        line.resize(std::max(line.size() + 1, helpColumn), ' ');
        text += line + entry.help + "\n";
    }
    return text;
}

}   // namespace engine
