#pragma once

#include <deque>
#include <list>

#include "backend/limits.h"
#include "backend/outage_log.h"
#include "backend/session.h"
#include "server/certificate.h"
#include "server/event_loop.h"
#include "server/listener.h"

struct lws_context;
struct lws_vhost;

namespace server {

double MonotonicSeconds();

// What is done with one connection's messages. It is destroyed when the connection has ended.
class Receiver {
public:
    virtual ~Receiver() = default;
    virtual void OnMessage(std::string_view message) = 0;
    virtual size_t MaxMessageSize() const = 0;
    virtual double SilenceTimeout() const = 0;   // s
};

// Text messages over WebSocket with TLS. It ends connections that send too much at once, flood it with frames, never
// finish a message, don't read, or don't answer pings.
class SocketServer {
public:
    // Called before the TLS handshake, so that unfinished handshakes count too. Returning null refuses the connection.
    using OnAccept = std::function<std::unique_ptr<Receiver>(backend::Link& link, const std::string& address)>;

    // Throws std::runtime_error.
    SocketServer(EventLoop& loop, Listener& listener, const Certificate& certificate, const backend::Limits& limits,
                 OnAccept onAccept);
    // Ends all connections and drains the loop.
    ~SocketServer();

private:
    class Socket;

    void Shutdown();
    void AcceptWaiting();
    void StartHandshake(Socket& socket);
    void StartLateHandshakes();
    void CloseDisconnected();
    void CheckSome();
    void Remove(Socket& socket);

    EventLoop& loop;
    Listener& listener;
    const backend::Limits limits;
    const OnAccept onAccept;
    std::function<void(bool)> setAccepting;
    backend::OutageLog outages;
    lws_context* context = nullptr;
    lws_vhost* host = nullptr;
    backend::RateLimits accepts;   // by address
    std::list<Socket> sockets;     // the next to be checked first
    std::deque<Socket*> late;      // from addresses that are above their rate; their handshakes have yet to start
    std::vector<Socket*> disconnected;
};

}   // namespace server
