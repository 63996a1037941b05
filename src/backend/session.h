#pragma once

#include <atomic>
#include <memory>

#include "backend/protocol.h"
#include "backend/rate_limit.h"

namespace backend {

using engine::Json;
using protocol::ErrorCode;

// A handler throws this to answer with an error.
struct Refusal : std::runtime_error {
    Refusal(ErrorCode code, const std::string& message, const char* option = "")
        : runtime_error(message), code(code), option(option) {}
    ErrorCode code;
    const char* option;   // of the server, with which the operator can raise the limit that was met
};

inline void Require(bool condition, const char* message, ErrorCode code = ErrorCode::BadRequest,
                    const char* option = "") {
    if (!condition) throw Refusal(code, message, option);
}

template <class Arguments>
Arguments ReadArguments(const Json& from) {
    Arguments arguments;
    if (auto error = protocol::Read(from, arguments)) throw Refusal(ErrorCode::BadRequest, *error);
    return arguments;
}

// What the service knows about the other end of a connection.
struct Caller {
    std::string address;         // IP address
    bool exceedsLimit = false;   // its address has too many connections, so the hello is refused
    bool hasSaidHello = false, isDuel = false;
    std::string country;
    std::string account;   // empty before the login
    std::string pilot;     // the pilot that signed in on this connection, if any
    int onlineStatus = 0;
};

// A connection's socket, or what stands in for it. No method may call back into the service.
class Link {
public:
    // Who has caused a message: this client, who pays for it, or another one.
    enum class Cause { Client, Other };

    virtual ~Link() = default;
    virtual void Send(std::string_view message, Cause cause) = 0;
    // The link's owner then calls Service::Close, outside any call into the service.
    virtual void Disconnect(const char* reason) = 0;
    // The session is no longer busy.
    virtual void Resume() = 0;
};

struct Slot;

// The service's side of one connection. Only the service's own thread may use it, but for IsConnected.
class Session : public std::enable_shared_from_this<Session> {
public:
    Caller caller;

    // An event that passes a call on is written from the call's own record, without a copy.
    template <class Event, class Record = Event>
    static std::string Serialize(const Record& record) {
        Json message = engine::WriteRecord(record);
        message.Set("event", Event::event);
        return message.Write();
    }
    template <class Event>
    void Send(const Event& event) {
        SendText(Serialize<Event>(event), Link::Cause::Other);
    }
    void SendText(std::string_view message, Link::Cause cause = Link::Cause::Client);

    // Nothing more is sent or received. Service::Close follows later, so a handler may disconnect any session.
    void Disconnect(const char* reason);
    bool IsConnected() const { return link != nullptr; }
    // A call is on a worker, and the next one has to wait for it.
    bool IsBusy() const { return isBusy; }

private:
    friend class Service;
    friend class Rooms;

    std::atomic<Link*> link = nullptr;
    double openedAt = 0;
    Slot* slot = nullptr;   // of the player, while in a room
    RateLimit calls, bulkMessages;
    bool isBusy = false, closesWhenIdle = false;
};

}   // namespace backend
