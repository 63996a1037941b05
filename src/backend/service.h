#pragma once

#include <unordered_map>

#include "backend/chat.h"
#include "backend/request.h"
#include "backend/rooms.h"

namespace backend {

struct CallDefinition;

// The online service: checks each message, runs its call and sends the response. It lives on one thread, together with
// the sessions, the rooms and the chat's listeners; everything that needs the database runs on the host's workers.
class Service {
public:
    struct Settings {
        Limits limits;
        std::string roomsAddress;   // where duels are played; empty for here
    };

    // The database must be migrated, and is used during this call only.
    Service(Host& host, Database& database, Settings settings);

    // Returns null if the address has too many connections. The link must stay valid until Close.
    std::shared_ptr<Session> Open(Link& link, const std::string& address);
    // Not while the session is busy.
    void Receive(Session& session, std::string_view message);
    void Close(Session& session);
    // Call about every 10 ms.
    void Tick();

    // The size above which the session's next message will be refused, so that a server needn't collect more.
    static size_t MaxMessageSize(const Session& session);

    // For handlers.
    double Now() const { return host.Now(); }
    const Limits& GetLimits() const { return shared.limits; }
    protocol::ServiceInfo Info() const;
    Chat chat;
    Rooms rooms;

private:
    using CallId = std::optional<int64_t>;

    void Run(Session& session, CallId id, const CallDefinition& call, Json message);
    void RunOnWorker(Session& session, CallId id, const CallDefinition& call, Json message);
    // The end of a closed session, once its call has run.
    void Forget(Session& session);
    void DisconnectIdlers();
    void CleanUp();

    Host& host;
    SharedState shared;
    const std::string identity, roomsAddress;
    const int64_t startTime;
    struct Address {
        int connections = 0;
        int signIns = 0;   // those that are being hashed or wait for it
    };
    std::unordered_map<std::string, Address> addresses;
    std::deque<std::weak_ptr<Session>> newcomers;   // oldest first, until their time to log in is over
    double nextCleanUp = 0;
};

}   // namespace backend
