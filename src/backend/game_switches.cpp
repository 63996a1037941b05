#include "backend/game_switches.h"

#include <charconv>

namespace backend {

std::optional<int> GameSwitch::Read(std::string_view text) const {
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    const bool isNumber = error == std::errc() && end == text.data() + text.size();
    return isNumber && value >= min && value <= max ? std::optional(value) : std::nullopt;
}

}   // namespace backend
