#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Resources come from Resources/ (hand-written) and build/assets/ (generated). The game sees both as one tree with
// case-insensitive paths: "Prefabs/Enemies/Worker1.json", "Art/Menu.atlas".

// Adds tests/Resources/ to the tree. Call it before the first look-up.
void IncludeTestResources();

// Returns the file's path on disk, or an empty path if it is missing. Reporting that is up to the caller.
std::filesystem::path FindResource(std::string_view path);

// The resource paths of all files under a folder, recursively, sorted by name.
std::vector<std::string> ListResources(std::string_view folder);

// Lower-cases ASCII letters, for case-insensitive comparison.
std::string FoldCase(std::string_view text);

}   // namespace engine
