#pragma once

#include <optional>
#include <string_view>

namespace backend {

// A remote setting that switches a part of the game on. docs/online.md describes them all.
struct GameSwitch {
    const char* key;
    int min = 0, max = 1;

    // Returns nullopt if the text is no number in this range.
    std::optional<int> Read(std::string_view text) const;
};

inline constexpr GameSwitch gameSwitches[] = {{"show_notify"},          {"enble_buff_damage_purchase"},
                                              {"show_cross_ads"},       {"usedropratemod"},
                                              {"usedynamicdifficulty"}, {"dynamicbonusmax", 1, 10}};

}   // namespace backend
