#pragma once

#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>

// A value that stands in a text.
class Filling {
public:
    Filling(std::string value) : text(std::move(value)) {}
    Filling(std::string_view value) : text(value) {}
    Filling(const char* value) : text(value) {}
    Filling(std::nullptr_t) = delete;
    Filling(std::integral auto value)
        : text(std::to_string(value)), number(static_cast<double>(value)), isNumber(true) {}
    Filling(std::floating_point auto value) : Filling(value, 0) {}

    // "" as it is, "000" with at least so many digits, "0.00" with so many behind the point, "N0" with groups of three.
    std::string Write(std::string_view format) const;

private:
    Filling(double value, int);

    std::string text;
    double number = 0;
    bool isNumber = false;
};

// Puts the values in for "{0}", "{1}" ...; "{0,5}" is at least so wide, "{0,-5}" too with the blanks behind it, and a
// format follows a colon: "{0:00}". What names no value stays as it is.
std::string FillText(std::string_view text, std::initializer_list<Filling> values);
