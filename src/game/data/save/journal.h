#pragma once

#include <functional>
#include <optional>
#include <string>

// Saves a file together with the player's records, so that neither a kill nor a full disk separates a payment from its
// goods. The text first goes into the preferences, in one write with the records. Only then is the file written, and
// the text stays in the preferences until that has succeeded.
struct Journal {
    const char* key;   // in the preferences
    const char* fileName;

    // With two copies, the file's previous version holds the text too.
    void Save(const std::string& text, int copies = 1) const;
    // Passes the latest text to `read`, which throws DataError if it is damaged. Returns false if there is none.
    bool Load(const std::function<void(const std::string&)>& read) const;
    // The text that hasn't reached the file, if any.
    std::optional<std::string> Pending() const;
    std::string Path() const;

private:
    void WriteToFile(const std::string& text) const;
};
