#pragma once

#include <optional>
#include <string_view>

namespace engine {

// Decodes the code point at `offset`, which must be inside the text, and advances past it. For an invalid sequence
// (truncated, overlong, a surrogate, above U+10FFFF) it returns nullopt and advances by one byte.
std::optional<char32_t> DecodeUtf8(std::string_view text, size_t& offset);

// True for the second and later bytes of a character, where a string must not be split.
constexpr bool IsUtf8Continuation(char byte) { return (byte & 0xC0) == 0x80; }

}   // namespace engine
