/*
 * Decodes one character per call: the lead byte gives the length, each continuation byte adds six
 * bits, and range checks reject what is left.
 */
#include "platform/base/utf8.h"

namespace engine {

std::optional<char32_t> DecodeUtf8(std::string_view text, size_t& offset) {
    auto first = static_cast<unsigned char>(text[offset++]);
    if (first < 0x80) return first;
    if (first < 0xC0 || first >= 0xF8) return {};

    size_t remaining = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (text.size() - offset < remaining) return {};
    // Keeps the lead byte's payload bits. For E2 82 AC the mask is 0x0F, so the value goes 2,
    // 0x82, 0x20AC.
    char32_t codePoint = first & (0x3F >> remaining);
    for (char byte : text.substr(offset, remaining)) {
        if (!IsUtf8Continuation(byte)) return {};
        codePoint = codePoint << 6 | (byte & 0x3F);
    }

    constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};   // by number of continuation bytes
    bool isSurrogate = codePoint >= 0xD800 && codePoint <= 0xDFFF;
    if (codePoint < smallest[remaining] || codePoint > 0x10FFFF || isSurrogate) return {};
    offset += remaining;
    return codePoint;
}

}   // namespace engine
