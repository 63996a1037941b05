#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace engine {

// The folder for saves and preferences, inside the user's data directory. No trailing slash.
const std::string& DataFolder();
// For tests.
void SetDataFolder(std::string folder);

// Creates an empty folder with a unique name in the system's temporary directory. Throws std::system_error.
std::string CreateTempFolder();

// False if the file exists, and also if that cannot be determined (for example in a folder that cannot be entered).
bool IsFileMissing(const std::string& file);

// Returns nullopt if the file is missing or unreadable.
std::optional<std::string> ReadFile(const std::string& file);

// Writes atomically: the file keeps its old contents if the game is killed meanwhile. Creates the folder if needed.
// Logs an error and returns false on failure.
bool WriteFile(const std::string& file, std::string_view text);

// The same for any thread: returns the error instead of logging it.
std::error_code TryWriteFile(const std::string& file, std::string_view text);

// Renames a corrupt file to "<file>.damaged", so that it isn't overwritten. Returns false on failure.
bool QuarantineFile(const std::string& file);
// The same, but leaves the file in place until the caller replaces it.
bool QuarantineCopy(const std::string& file);

// Prefers a hard link, which takes no space and keeps the old contents when WriteFile replaces the file.
bool LinkOrCopyFile(const std::string& file, const std::string& copy);

}   // namespace engine
