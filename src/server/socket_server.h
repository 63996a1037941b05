#pragma once

#include <list>
#include <unordered_map>

#include "backend/outage_log.h"
#include "backend/session.h"
#include "server/event_loop.h"
#include "server/listener.h"
#include "server/shares.h"
#include "server/tls_connection.h"

namespace server {

// What is done with one connection's messages. It is destroyed when the connection has ended.
class Receiver {
public:
    virtual ~Receiver() = default;
    virtual void OnMessage(std::string_view message) = 0;
    // Whether the next message has to wait, until the link's Resume.
    virtual bool IsBusy() const { return false; }
    virtual size_t MaxMessageSize() const = 0;
    virtual double SilenceTimeout() const = 0;   // s
};

// Text messages over WebSocket with TLS. It reads no more from an address that has used up its share, and ends
// connections that never finish a message, don't read, or don't answer pings.
class SocketServer {
public:
    // Called before the TLS handshake, so that unfinished handshakes count too. Returning null refuses the connection.
    using OnAccept = std::function<std::unique_ptr<Receiver>(backend::Link& link, const std::string& address)>;

    // Throws std::runtime_error.
    SocketServer(EventLoop& loop, Shares& shares, Listener& listener, const Certificate& certificate,
                 const backend::Limits& limits, OnAccept onAccept);
    ~SocketServer();

    // Stops the loop once all that has arrived by now is done and answered. Who sends without end, or reads nothing, is
    // cut off after some seconds, and everybody when this is called again.
    void Finish();

private:
    class Socket;

    void AcceptWaiting();
    using Waiting = std::list<Socket*>;
    void Resume(Waiting& waiting, bool (Shares::*hasShare)(const std::string&), void (Socket::*goOn)());
    void CheckSome();
    void RemoveEnded();
    void DisconnectAll();
    void CountKept(Socket& socket, size_t bytes);

    EventLoop& loop;
    Shares& shares;
    Listener& listener;
    const TlsConnection::Context tls;
    const backend::Limits limits;
    const OnAccept onAccept;
    EventLoop::Watch acceptor;
    backend::OutageLog outages;
    std::list<Socket> sockets;                           // the next to be checked first
    Waiting readers, writers;                            // their address has no share left for more input or output
    std::vector<Socket*> ended;                          // removed between events
    std::unordered_map<std::string, size_t> keptBytes;   // of output, by address
    std::optional<double> finishUntil;
};

}   // namespace server
