#pragma once

#include <optional>
#include <string>

// Saves a file together with the player's records, so that a kill never separates a payment from its goods. The text
// first goes into the preferences, in one write with the records, and stays there until the file has it too.
struct Journal {
    const char* key;   // in the preferences
    const char* fileName;

    void Save(const std::string& text) const;
    // The text that hasn't reached the file, if any.
    std::optional<std::string> Pending() const;
    // Writes the pending text to the file again.
    void Replay() const;
    std::string Path() const;

private:
    void WriteToFile(const std::string& text) const;
};
