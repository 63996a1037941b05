#include "game/services/online/string_compressor.h"

#include "platform/base/utf8.h"
#include "platform/io/encoding.h"

namespace CompressString {

namespace {

constexpr size_t prefixSize = 4;
constexpr uint32_t maxLength = 512 << 10;   // bytes; a save has less than a fifth of that

std::string RepairUtf8(std::string_view bytes) {
    std::string text;
    for (size_t offset = 0; offset < bytes.size();) {
        size_t start = offset;
        bool isValid = DecodeUtf8(bytes, offset).has_value();
        text += isValid ? bytes.substr(start, offset - start) : "\uFFFD";
    }
    return text;
}

}   // namespace

std::string StringCompressor::CompressString(std::string_view text) {
    std::string buffer;
    for (size_t index = 0; index < prefixSize; ++index) buffer += static_cast<char>(text.size() >> (8 * index));
    return Base64Encode(buffer + Gzip(text));
}

std::optional<std::string> StringCompressor::DecompressString(std::string_view compressedText) {
    std::optional<std::string> buffer = Base64Decode(compressedText);
    if (!buffer || buffer->size() < prefixSize) return {};
    uint32_t length = 0;   // a negative length reads as a huge one
    for (size_t index = 0; index < prefixSize; ++index)
        length |= uint32_t{static_cast<uint8_t>((*buffer)[index])} << (8 * index);
    if (length > maxLength) return {};
    std::optional<std::string> bytes = Gunzip(std::string_view(*buffer).substr(prefixSize), length);
    if (!bytes) return {};
    bytes->resize(length);
    return RepairUtf8(*bytes);
}

}   // namespace CompressString
