#pragma once

#include <memory>
#include <string>

#include "server/certificate.h"

struct ssl_ctx_st;
struct ssl_st;

namespace server {

// The server's end of a TLS connection on a non-blocking socket, which it closes. It keeps its output until Send.
class TlsConnection {
public:
    using Context = std::shared_ptr<ssl_ctx_st>;
    // Throws std::runtime_error.
    static Context CreateContext(const Certificate& certificate);

    // Does nothing yet, so that connections which are refused cost little.
    TlsConnection(Context context, int descriptor);
    ~TlsConnection();
    TlsConnection(const TlsConnection&) = delete;

    enum class Input { Data, Nothing, End };
    // Appends a part of what has arrived. Does the handshake too, a step at a time.
    Input Read(std::string& data);
    // Returns false if the connection is broken, or if too much is kept.
    bool Write(std::string_view data);
    // Returns how many of at most `size` bytes the socket has taken. On a broken connection, all output is dropped.
    size_t Send(size_t size);
    size_t KeptBytes() const;
    // Whether the client's system has confirmed all that the socket has taken, or seems to be gone.
    bool HasDelivered() const;

private:
    class Transport;
    const Context context;
    const std::unique_ptr<Transport> transport;
    std::unique_ptr<ssl_st, void (*)(ssl_st*)> tls;   // null before the first read
};

}   // namespace server
