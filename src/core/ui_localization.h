#pragma once

#include <string>

// Texts in the player's language.
class UILocalization {
public:
    static std::string GetLocalizedValue(const std::string& key) { return key; }
    // With a number in its place.
    static std::string GetLocalizedValue(const std::string& key, int value) {
        return GetLocalizedValue(key) + " " + std::to_string(value);
    }
};
