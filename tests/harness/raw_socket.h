#pragma once

#include <memory>

#include "backend/protocol.h"
#include "backend/server_address.h"

struct ssl_st;

// The text of a call with the id 1.
template <class Request>
std::string CallText(const Request& request) {
    Json message = WriteRecord(request);
    message.Set("call", Request::call);
    message.Set("id", 1);
    return message.Write();
}

// A WebSocket client without a thread that can break every rule, for tests and benchmarks on loopback. It trusts any
// certificate.
class RawSocket {
public:
    enum class Stage { Tcp, Tls, WebSocket };
    enum Opcode : uint8_t { Continuation = 0, Text = 1, Binary = 2, Close = 8, Ping = 9, Pong = 10 };

    // Goes no further than `stage`. If the server refuses, the socket is closed. Each `household` has a loopback address
    // of its own, for limits that count by address.
    explicit RawSocket(const backend::ServerAddress& server, Stage stage = Stage::WebSocket, int household = 0);
    ~RawSocket();
    RawSocket(const RawSocket&) = delete;

    static std::string Frame(std::string_view payload, Opcode opcode = Text, bool isFinal = true);
    // Returns false if the server doesn't take them in time.
    bool SendBytes(std::string_view bytes, double seconds = 60);
    void Send(std::string_view message) { SendBytes(Frame(message)); }
    void RequestNewKeys(int count);
    // Answers pings meanwhile. Returns nullopt on a timeout, or when the connection has ended.
    std::optional<std::string> Receive(double seconds = 60);

    // Skips events. Returns null if there is no response.
    Json Response();
    template <class Request>
    Json Call(const Request& request) {
        Send(CallText(request));
        return Response();
    }
    // Says hello and logs in, as a new device by default. Returns the account's id.
    std::string LogIn(const std::string& key = {}, bool isDuel = false);

    // Whether the server has hung up. It reads nothing.
    bool IsClosed() const;
    int Descriptor() const { return descriptor; }

private:
    bool ReadMore(double seconds);
    bool Wait(short event, double seconds) const;

    int descriptor;
    std::unique_ptr<ssl_st, void (*)(ssl_st*)> tls;
    std::string received;
};
