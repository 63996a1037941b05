#pragma once

#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// The names of an enum's values, as the compiler knows them. Values lie between 0 and 127;
// an enum with larger or negative ones says so by a specialisation of EnumRange.
template <class Enum>
struct EnumRange {
    static constexpr int first = 0, last = 127;
};

namespace enum_names {

// All values stand in the name of one function, which is taken apart when first asked for: that costs the compiler
// next to nothing.
template <class Enum, Enum... Values>
const char* Written() {
    return __PRETTY_FUNCTION__;   // "... Values = <Aim::Down, Aim::Ship, (Aim)2>]"
}

template <class Enum, int... Offsets>
const char* WrittenAll(std::integer_sequence<int, Offsets...>) {
    return Written<Enum, static_cast<Enum>(EnumRange<Enum>::first + Offsets)...>();
}

// Empty where a number has no name.
std::vector<std::string_view> Split(std::string_view written);

template <class Enum>
const std::vector<std::string_view>& All() {
    constexpr int count = EnumRange<Enum>::last - EnumRange<Enum>::first + 1;
    static const std::vector<std::string_view> names =
        Split(WrittenAll<Enum>(std::make_integer_sequence<int, count>()));
    return names;
}

std::optional<int> Find(const std::vector<std::string_view>& names, std::string_view name);

}   // namespace enum_names

// Empty for a number that has no name.
template <class Enum>
std::string_view EnumName(Enum value) {
    const std::vector<std::string_view>& names = enum_names::All<Enum>();
    size_t index = static_cast<size_t>(static_cast<int>(value) - EnumRange<Enum>::first);
    return index < names.size() ? names[index] : std::string_view();
}

template <class Enum>
std::optional<Enum> EnumValue(std::string_view name) {
    std::optional<int> found = enum_names::Find(enum_names::All<Enum>(), name);
    return found ? std::optional(static_cast<Enum>(EnumRange<Enum>::first + *found)) : std::nullopt;
}

}   // namespace engine
