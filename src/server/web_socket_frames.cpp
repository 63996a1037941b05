#include "server/web_socket_frames.h"

#include <openssl/evp.h>
#include <strings.h>

#include <array>

namespace server {

namespace {

constexpr uint8_t finalBit = 0x80, reservedBits = 0x70, opcodeBits = 0x0F, maskBit = 0x80, lengthBits = 0x7F;
constexpr size_t twoByteLength = 126, eightByteLength = 127, maskSize = 4;
constexpr size_t maxControlPayload = 125;

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

std::string_view Trim(std::string_view text) {
    const size_t start = text.find_first_not_of(" \t"), end = text.find_last_not_of(" \t");
    return start == std::string_view::npos ? "" : text.substr(start, end + 1 - start);
}

// Takes what is before the separator off the text.
std::string_view TakeUntil(std::string_view& text, std::string_view separator) {
    const size_t found = text.find(separator);
    const std::string_view part = text.substr(0, found);
    text.remove_prefix(found == std::string_view::npos ? text.size() : found + separator.size());
    return part;
}

// The first header of this name, or "".
std::string_view FindHeader(std::string_view request, std::string_view name) {
    while (!request.empty()) {
        std::string_view line = TakeUntil(request, "\r\n");
        if (EqualsIgnoringCase(TakeUntil(line, ":"), name)) return Trim(line);
    }
    return "";
}

bool ListContains(std::string_view list, std::string_view word) {
    while (!list.empty()) {
        if (EqualsIgnoringCase(Trim(TakeUntil(list, ",")), word)) return true;
    }
    return false;
}

std::string AcceptKey(std::string_view key) {
    const std::string text = std::string(key) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    std::array<unsigned char, EVP_MAX_MD_SIZE> hash{};
    std::array<unsigned char, 2 * EVP_MAX_MD_SIZE> encoded{};
    unsigned size = 0;
    EVP_Digest(text.data(), text.size(), hash.data(), &size, EVP_sha1(), nullptr);
    const int length = EVP_EncodeBlock(encoded.data(), hash.data(), static_cast<int>(size));
    return {encoded.begin(), encoded.begin() + length};
}

}   // namespace

std::optional<std::string> AcceptWebSocket(std::string_view request) {
    const std::string_view key = FindHeader(request, "Sec-WebSocket-Key");
    // Only browsers name the page that connects, which could use up the limits of its visitors' addresses.
    if (!FindHeader(request, "Origin").empty()) return {};
    if (!request.starts_with("GET ") || key.empty() || !ListContains(FindHeader(request, "Upgrade"), "websocket") ||
        !ListContains(FindHeader(request, "Connection"), "Upgrade") ||
        FindHeader(request, "Sec-WebSocket-Version") != "13")
        return {};
    return "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: " +
           AcceptKey(key) + "\r\n\r\n";
}

std::string WriteFrame(Opcode opcode, std::string_view payload) {
    const size_t size = payload.size();
    const int lengthBytes = size < twoByteLength ? 0 : size <= UINT16_MAX ? 2 : 8;
    std::string frame;
    frame.reserve(2 + 8 + size);
    frame += static_cast<char>(finalBit | static_cast<uint8_t>(opcode));
    frame += static_cast<char>(lengthBytes == 0 ? size : lengthBytes == 2 ? twoByteLength : eightByteLength);
    for (int byte = lengthBytes - 1; byte >= 0; --byte) frame += static_cast<char>(size >> (8 * byte));
    return frame.append(payload);
}

std::optional<FrameHeader> FrameHeader::Read(std::string_view input) {
    if (input.size() < 2) return {};
    const auto first = static_cast<uint8_t>(input[0]), second = static_cast<uint8_t>(input[1]);
    const int opcode = first & opcodeBits;
    FrameHeader header{static_cast<Opcode>(opcode), (first & finalBit) != 0, 2, uint64_t{second} & lengthBits};
    const bool isKnown =
        opcode <= static_cast<int>(Opcode::Binary) || (header.IsControl() && opcode <= static_cast<int>(Opcode::Pong));
    if (!isKnown || (first & reservedBits) || !(second & maskBit) ||
        (header.IsControl() && (!header.isFinal || header.payloadSize > maxControlPayload)))
        throw std::invalid_argument("malformed frame");
    const size_t lengthBytes = header.payloadSize == twoByteLength ? 2 : header.payloadSize == eightByteLength ? 8 : 0;
    header.size += lengthBytes + maskSize;
    if (input.size() < header.size) return {};
    if (lengthBytes > 0) header.payloadSize = 0;
    for (size_t byte = 0; byte < lengthBytes; ++byte)
        header.payloadSize = header.payloadSize << 8 | static_cast<uint8_t>(input[2 + byte]);
    return header;
}

std::string_view Unmask(char* frame, const FrameHeader& header) {
    char* const payload = frame + header.size;
    const char* const mask = payload - maskSize;
    for (size_t index = 0; index < header.payloadSize; ++index) payload[index] ^= mask[index % maskSize];
    return {payload, header.payloadSize};
}

}   // namespace server
