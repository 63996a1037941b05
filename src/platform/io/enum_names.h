#pragma once

#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// Enum reflection. Covers the values 0 to 127; specialise EnumRange for an enum with larger or negative values.
template <class Enum>
struct EnumRange {
    static constexpr int first = 0, last = 127;
};

namespace enum_names {

// All values appear in one function signature, which is parsed on first use. This keeps compile time low.
template <class Enum, Enum... Values>
const char* Signature() {
    return __PRETTY_FUNCTION__;   // "... Values = <Aim::Down, Aim::Ship, (Aim)2>]"
}

template <class Enum, int... Offsets>
const char* SignatureOfRange(std::integer_sequence<int, Offsets...>) {
    return Signature<Enum, static_cast<Enum>(EnumRange<Enum>::first + Offsets)...>();
}

// Extracts the names from a signature; empty for values without an enumerator.
std::vector<std::string_view> Split(std::string_view signature);

template <class Enum>
const std::vector<std::string_view>& All() {
    constexpr int count = EnumRange<Enum>::last - EnumRange<Enum>::first + 1;
    static const std::vector<std::string_view> names =
        Split(SignatureOfRange<Enum>(std::make_integer_sequence<int, count>()));
    return names;
}

std::optional<int> Find(const std::vector<std::string_view>& names, std::string_view name);

}   // namespace enum_names

// Returns an empty string for a value without an enumerator.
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
