#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace engine {

class Json;

// Persistent key-value store for settings, flags and the player's records. Kept in one file that is written atomically.
// The file starts with a checksum; delete that entry when editing it by hand.
class Preferences {
public:
    // A value of another type counts as missing; ints and floats convert to each other.
    static int Get(std::string_view key, int fallback);
    static float Get(std::string_view key, float fallback);
    static std::string Get(std::string_view key, std::string_view fallback);

    static void Set(std::string_view key, int value);
    static void Set(std::string_view key, float value);
    static void Set(std::string_view key, std::string_view value);

    // The value of any type as JSON text, for setting a damaged one aside.
    static std::string GetJson(std::string_view key);

    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static void DeleteAll();

    // Removes the values whose keys begin with `prefix`, and returns them by key.
    static std::map<std::string, Json> Take(std::string_view prefix);
    static void PutBack(const std::map<std::string, Json>& values);

    // Waits until all changes are on disk, and returns false if they can't be written.
    static bool Save();
    // Starts writing the present values, and doesn't wait for the disk. `onDone` hears whether they are on it.
    static void SaveInBackground(std::function<void(bool)> onDone = {});
    // Requests a single background write at the end of the frame.
    static void SaveSoon();
    static void OnFrameEnd();
    // Called before each write, so that related values reach the disk together.
    static inline std::function<void()> beforeSave;

    // Reloads the file, discarding unsaved changes.
    static void Load();
};

}   // namespace engine
