#pragma once

#include <optional>
#include <string>

namespace CompressString {

// The form in which large values are stored in an account's user data: Base64 of the text's length in bytes (32 bits,
// little-endian) followed by a gzip member.
class StringCompressor {
public:
    static std::string CompressString(std::string_view text);
    // Returns nullopt for a damaged value, an absurd length, or data that inflates beyond its length.
    static std::optional<std::string> DecompressString(std::string_view compressedText);
};

}   // namespace CompressString
