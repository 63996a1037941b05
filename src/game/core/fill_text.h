#pragma once

#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>

// An argument for FormatText.
class Filling {
public:
    Filling(std::string value) : text(std::move(value)) {}
    Filling(std::string_view value) : text(value) {}
    Filling(const char* value) : text(value) {}
    Filling(std::nullptr_t) = delete;
    Filling(std::integral auto value)
        : text(std::to_string(value)), number(static_cast<double>(value)), isNumber(true) {}
    Filling(std::floating_point auto value) : Filling(value, 0) {}

    // Formats: "" default, "000" minimum digits, "0.00" decimal places, "N0" thousands separators.
    std::string Write(std::string_view format) const;

private:
    Filling(double value, int);

    std::string text;
    double number = 0;
    bool isNumber = false;
};

// Replaces "{0}", "{1}" ... with the values. "{0,5}" right-aligns to a minimum width, "{0,-5}" left-aligns, and a
// format follows a colon: "{0:00}". Placeholders without a matching value are left unchanged.
std::string FillText(std::string_view text, std::initializer_list<Filling> values);
