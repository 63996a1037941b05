#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Each save file holds a single string in the published MS-NRBF binary format, in all versions of the game.
std::string PackText(std::string_view text);
// Returns nullopt if the bytes are not in that format.
std::optional<std::string> UnpackText(std::string_view bytes);

}   // namespace engine
