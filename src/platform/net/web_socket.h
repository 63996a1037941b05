#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace engine {

// A client for text messages over WebSocket with TLS. It has a thread of its own, since name lookup and loading the
// system's certificates block; none of its methods does. Use all sockets from one thread.
class WebSocket {
public:
    struct Options {
        std::string host;
        int port = 443;
        // Replaces the check against the system's certificate authorities. It gets the server's public key (DER) on the
        // socket's thread, before any message is sent.
        std::function<bool(std::string_view publicKey)> acceptKey;
        int silenceTimeout = 60;           // s without a message or an answer to pings
        size_t maxMessageSize = 1 << 20;   // bytes
    };

    // Starts connecting.
    explicit WebSocket(Options options);
    // If it is connected, its thread still sends what is waiting.
    ~WebSocket();
    WebSocket(const WebSocket&) = delete;

    void Send(std::string message);
    std::optional<std::string> Receive();
    // Why the connection has ended, once all its messages have been received.
    std::optional<std::string> Failure() const;

    // Call before the program exits: gives destroyed sockets a moment to send their last messages.
    static void FinishClosing();

private:
    class Worker;
    std::unique_ptr<Worker> worker;
};

}   // namespace engine
