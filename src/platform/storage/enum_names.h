#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

// The names of an enum's values, as the compiler knows them. Values lie between 0 and 127;
// an enum with larger or negative ones says so by a specialisation of EnumRange.
template <class Enum>
struct EnumRange {
    static constexpr int first = 0, last = 127;
};

namespace enum_names {

template <auto Value>
constexpr std::string_view Written() {
    std::string_view text = __PRETTY_FUNCTION__;   // "... [Value = Aim::Down]", or "(Aim)9" where there is no name
    text = text.substr(text.rfind('=') + 2);
    text.remove_suffix(1);
    if (text.front() == '(') return {};
    return text.substr(text.rfind(':') + 1);
}

template <class Enum, size_t... Offset>
constexpr auto List(std::index_sequence<Offset...>) {
    return std::array<std::string_view, sizeof...(Offset)>{
        Written<static_cast<Enum>(EnumRange<Enum>::first + static_cast<int>(Offset))>()...};
}

template <class Enum>
constexpr auto all =
    List<Enum>(std::make_index_sequence<static_cast<size_t>(EnumRange<Enum>::last - EnumRange<Enum>::first + 1)>());

}   // namespace enum_names

// Empty for a number that has no name.
template <class Enum>
std::string_view EnumName(Enum value) {
    int index = static_cast<int>(value) - EnumRange<Enum>::first;
    const auto& names = enum_names::all<Enum>;
    return index >= 0 && index < static_cast<int>(names.size()) ? names[static_cast<size_t>(index)] : "";
}

template <class Enum>
std::optional<Enum> EnumValue(std::string_view name) {
    const auto& names = enum_names::all<Enum>;
    for (size_t index = 0; index < names.size(); ++index) {
        if (!name.empty() && names[index] == name) {
            return static_cast<Enum>(EnumRange<Enum>::first + static_cast<int>(index));
        }
    }
    return {};
}
