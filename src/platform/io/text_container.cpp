#include "platform/io/text_container.h"

#include <cstdint>

namespace engine {

namespace {

using namespace std::string_view_literals;

constexpr std::string_view head =
    "\x00"               // header record
    "\x01\x00\x00\x00"   // root object id
    "\xFF\xFF\xFF\xFF"
    "\x01\x00\x00\x00"   // version 1.0
    "\x00\x00\x00\x00"
    "\x06"   // string record
    "\x01\x00\x00\x00"sv;
constexpr char tail = '\x0B';

}   // namespace

std::string PackText(std::string_view text) {
    std::string bytes(head);
    size_t length = text.size();
    for (; length >= 0x80; length >>= 7) bytes += static_cast<char>(0x80 | (length & 0x7F));
    bytes += static_cast<char>(length);
    return bytes.append(text) += tail;
}

std::optional<std::string> UnpackText(std::string_view bytes) {
    if (!bytes.starts_with(head)) return {};
    bytes.remove_prefix(head.size());
    uint64_t length = 0;
    // The length is a varint: seven bits per byte, low bits first; the high bit means that more follow.
    for (int shift = 0; shift < 35; shift += 7) {
        if (bytes.empty()) return {};
        auto byte = static_cast<unsigned char>(bytes.front());
        bytes.remove_prefix(1);
        length |= uint64_t{byte & 0x7Fu} << shift;
        if (byte & 0x80) continue;
        if (bytes.size() != length + 1 || bytes.back() != tail) return {};
        return std::string(bytes.substr(0, length));
    }
    return {};
}

}   // namespace engine
