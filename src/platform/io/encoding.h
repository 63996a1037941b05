#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// RFC 4648, with padding and without line breaks. Decoding returns nullopt for anything else.
std::string Base64Encode(std::string_view bytes);
std::optional<std::string> Base64Decode(std::string_view text);

// One gzip member (RFC 1952).
std::string Gzip(std::string_view bytes);
// Returns nullopt if the member is damaged or would inflate to more than `maxSize` bytes.
std::optional<std::string> Gunzip(std::string_view member, size_t maxSize);

// The MD5 digest (RFC 1321) as 32 lower-case hexadecimal digits. It names cache files; it is not secure.
std::string Md5(std::string_view bytes);

}   // namespace engine
