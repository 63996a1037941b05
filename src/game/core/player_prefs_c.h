#pragma once

#include "platform/io/preferences.h"

// Preferences that are on the disk as soon as they are set.
class PlayerPrefsC {
public:
    static void SetInt(std::string_view key, int value) { Set(key, value); }
    static void SetFloat(std::string_view key, float value) { Set(key, value); }
    static void SetString(std::string_view key, std::string_view value) { Set(key, value); }
    static int GetInt(std::string_view key, int otherwise = 0) { return Preferences::Get(key, otherwise); }
    static float GetFloat(std::string_view key, float otherwise = 0) { return Preferences::Get(key, otherwise); }
    static std::string GetString(std::string_view key, std::string_view otherwise = "") {
        return Preferences::Get(key, otherwise);
    }

private:
    template <class Value>
    static void Set(std::string_view key, Value value) {
        Preferences::Set(key, value);
        Preferences::Save();
    }
};
