#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>

// The server's side of the WebSocket protocol (RFC 6455), without its sockets.
namespace server {

enum class Opcode : uint8_t { Continuation = 0, Text = 1, Binary = 2, Close = 8, Ping = 9, Pong = 10 };

// The answer to the request with which a client switches to the protocol. Null for any other request.
std::optional<std::string> AcceptWebSocket(std::string_view request);

std::string WriteFrame(Opcode opcode, std::string_view payload);

// The start of a frame from a client.
struct FrameHeader {
    Opcode opcode;
    bool isFinal;
    size_t size;   // bytes of the header itself
    uint64_t payloadSize;

    bool IsControl() const { return opcode >= Opcode::Close; }
    // Null if more bytes are needed. Throws std::invalid_argument if no client may send this.
    static std::optional<FrameHeader> Read(std::string_view input);
};

// Takes the mask off the payload of the whole frame that starts at `frame`, in place.
std::string_view Unmask(char* frame, const FrameHeader& header);

}   // namespace server
