#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Everything the game loads by path lies in Resources/, as people wrote it, or in build/assets/, as the build made
// it. Both are one tree to the game: "Prefabs/Enemies/Worker1.json", "Art/Battle.atlas". Upper and lower case are
// the same.

// Where a file lies; empty if there is none. The caller says who asked for it.
std::filesystem::path FindResource(std::string_view path);

// The files in a folder and below it, as paths that FindResource knows, in the order of their names.
std::vector<std::string> ListResources(std::string_view folder);

// The text by which names are compared: the Latin letters A to Z small, all others as they are.
std::string FoldCase(std::string_view text);

}   // namespace engine
