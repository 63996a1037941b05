/*
 * Typed setters and getters over Preferences: the setters share one template that stores and then
 * saves, while the getters only read, passing on the caller's fallback.
 */
#pragma once

#include "platform/io/preferences.h"

// Preferences whose write to disk starts at once.
class PlayerPrefsC {
public:
    static void SetInt(std::string_view key, int value) { Set(key, value); }
    static void SetFloat(std::string_view key, float value) { Set(key, value); }
    static void SetString(std::string_view key, std::string_view value) { Set(key, value); }
    static int GetInt(std::string_view key, int fallback = 0) { return Preferences::Get(key, fallback); }
    static float GetFloat(std::string_view key, float fallback = 0) { return Preferences::Get(key, fallback); }
    static std::string GetString(std::string_view key, std::string_view fallback = "") {
        return Preferences::Get(key, fallback);
    }

private:
    template <class Value>
    static void Set(std::string_view key, Value value) {
        // Stored first, so that the save started next can include the new value. Each setter call
        // requests its own save.
        Preferences::Set(key, value);
        Preferences::SaveInBackground();
    }
};
