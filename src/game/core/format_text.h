#pragma once

#include <concepts>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

// An argument for FormatText.
class FormatArg {
public:
    FormatArg(std::string value) : text(std::move(value)) {}
    FormatArg(std::string_view value) : text(value) {}
    FormatArg(const char* value) : text(value) {}
    FormatArg(std::nullptr_t) = delete;
    FormatArg(std::integral auto value)
        : text(std::to_string(value)), number(static_cast<double>(value)), isNumber(true) {}
    FormatArg(std::floating_point auto value) : FormatArg(value, 0) {}

    // Formats: "" default, "000" minimum digits, "0.00" decimal places, "N0" thousands separators.
    std::string Format(std::string_view format) const;

private:
    FormatArg(double value, int);

    std::string text;
    double number = 0;
    bool isNumber = false;
};

// Replaces "{0}", "{1}" ... with the values. "{0,5}" right-aligns to a minimum width, "{0,-5}" left-aligns, and a
// format follows a colon: "{0:00}". Placeholders without a matching value are left unchanged.
std::string FormatText(std::string_view text, std::initializer_list<FormatArg> values);

// With thousands separators: "12,500".
inline std::string FormatAmount(const FormatArg& amount) { return amount.Format("N0"); }

// Returns nullopt unless the whole text is an integer.
std::optional<int> ParseInt(std::string_view text);
