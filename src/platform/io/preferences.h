#pragma once

#include <string>
#include <string_view>

namespace engine {

// Small values that outlive the run: settings, switches and the player's records, each under its key.
// They are kept in one file, which a kill at any moment leaves whole.
class Preferences {
public:
    // A value of another kind counts as missing; whole numbers and fractions stand for each other.
    static int Get(std::string_view key, int otherwise);
    static float Get(std::string_view key, float otherwise);
    static std::string Get(std::string_view key, std::string_view otherwise);

    static void Set(std::string_view key, int value);
    static void Set(std::string_view key, float value);
    static void Set(std::string_view key, std::string_view value);

    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static void DeleteAll();

    // Brings what has changed to the disk: now, or once at the end of this frame, however often it is asked for.
    static void Save();
    static void SaveSoon();
    static void FrameEnded();

    // Reads the file again, as a new start of the game does. What was not saved is gone.
    static void Load();
};

}   // namespace engine
