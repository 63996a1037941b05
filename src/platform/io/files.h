#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Where everything lies that the game keeps: in the user's data home. Without "/" at the end.
const std::string& DataFolder();
// Tests keep their files elsewhere.
void SetDataFolder(std::string folder);

// None if there is no such file or it can't be read.
std::optional<std::string> ReadFile(const std::string& file);

// The file holds the whole text afterwards, or what it held before: also when the game is killed meanwhile.
// Makes the folder when needed. False, with a line in the log, if it could not be done.
bool WriteFile(const std::string& file, std::string_view text);

// Gives a file that nobody understands another name, so that nothing is written over it.
void SetAside(const std::string& file);

}   // namespace engine
