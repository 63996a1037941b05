#pragma once

#include <string>

// Texts in the player's language.
class UILocalization {
public:
    static std::string GetLocalizedValue(const std::string& key) { return key; }
};
