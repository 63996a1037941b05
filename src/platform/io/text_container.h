#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Save files hold one text each, in the form of the published binary format MS-NRBF for a single string. Files of all
// versions have it.
std::string PackText(std::string_view text);
// None if the bytes are anything else.
std::optional<std::string> UnpackText(std::string_view bytes);

}   // namespace engine
