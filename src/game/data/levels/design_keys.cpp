/*
 * Converts single JSON values to and from field types, tolerating numbers and flags given as text.
 */
#include "game/data/levels/design_keys.h"

#include <cmath>
#include <cstdint>
#include <cstdlib>

double NumberOf(const Json& from) {
    return from.IsString() ? std::strtod(from.AsString().c_str(), nullptr) : from.AsNumber();
}

void ReadDesign(const Json& from, int& value) {
    double number = NumberOf(from);
    // Casting a double that doesn't fit an int is undefined, so 3e9 and NaN become 0. Fractions
    // are cut off: 2.7 gives 2.
    value = std::abs(number) <= INT32_MAX ? static_cast<int>(number) : 0;
}

void ReadDesign(const Json& from, float& value) { value = static_cast<float>(NumberOf(from)); }

void ReadDesign(const Json& from, std::string& value) { value = from.IsNumber() ? from.Write() : from.AsString(); }

void ReadDesign(const Json& from, bool& value) {
    // Only "" and "false" are false as text, so "0" reads as true.
    if (from.IsString()) value = !from.AsString().empty() && from.AsString() != "false";
    else value = from.IsNumber() || from.AsBool();
}

void ReadDesign(const Json& from, Vec2& value) {
    ReadDesign(from[0], value.x);
    ReadDesign(from[1], value.y);
}

Json WriteDesign(Vec2 value) { return WriteDesignList(std::array{value.x, value.y}); }

void DesignKeys::Flag(const char* key, bool& value) {
    // When writing, the number passes through unchanged and the last line restores the same value.
    int number = value;
    (*this)(key, number);
    value = number == 1;
}
