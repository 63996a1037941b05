#pragma once

#include <deque>
#include <list>
#include <unordered_map>

#include "backend/host.h"
#include "backend/meetings.h"
#include "backend/room_protocol.h"
#include "backend/session.h"
#include "platform/base/random.h"

namespace backend {

struct Room;

// A player's place in a room.
struct Slot {
    Room* room = nullptr;
    int actor = 0;
    std::string account;
    Session* session = nullptr;   // null while the player is inactive
    double expiresAt = 0;         // likewise
    RateLimit relayed;            // bytes, from other players
    Json properties = Json::MakeObject();
};

struct Room {
    struct BufferedCall {
        int sender;
        protocol::RemoteCall call;
    };

    std::string name, lobby;
    bool isVisible = true, isOpen = true;
    int master = 0, lastActor = 0;
    Json properties = Json::MakeObject();
    std::list<Slot> slots;
    std::vector<BufferedCall> bufferedCalls;
    std::optional<std::list<Room*>::iterator> listing;
    Meetings::Meeting meeting;   // of its two players
};

// The rooms in which two players duel. They live in memory, on the service's thread. Only a search looks at more than
// one room, and only at those that wait for a second player. The calls throw Refusal.
class Rooms {
public:
    Rooms(const Host& host, const Limits& limits) : host(host), limits(limits), meetings(host, limits) {}

    protocol::RoomState Create(Session& session, const protocol::CreateRoom& call);
    protocol::RoomState Search(Session& session, const protocol::SearchRoom& call);
    protocol::RoomState Join(Session& session, const protocol::JoinRoom& call);
    // Does nothing outside a room. Must be called before a session ends.
    void Leave(Session& session);

    void SetAccess(Session& session, const protocol::SetRoomAccess& call);
    void SetProperties(Session& session, const protocol::SetProperties& call);
    void Relay(Session& session, const protocol::SendRemoteCall& call);

    // Frees the slots of the players who didn't come back in time.
    void Tick();
    size_t Count() const { return rooms.size(); }

private:
    struct Expiry {
        double time;
        std::string account;
    };

    protocol::RoomState Enter(Session& session, Room& room);
    void Activate(Slot& slot, Session& session);
    void Deactivate(Slot& slot);
    void Free(Slot& slot);
    void UpdateListing(Room& room);
    template <class Event, class Record>
    std::string Relayed(const Slot& slot, const Record& record) const;
    void Merge(Json& table, const Json& changes) const;
    static Slot& SlotOf(const Session& session);
    Slot* FindSlot(const std::string& account);
    static Slot* OpponentOf(const Slot& slot);
    static Session* PeerOf(const Slot& slot);   // null unless the opponent is active
    static protocol::RoomState StateFor(const Slot& slot);

    const Host& host;
    const Limits limits;
    Meetings meetings;
    std::unordered_map<std::string, Room> rooms;   // by name
    std::unordered_map<std::string, Slot*> slotsByAccount;
    std::list<Room*> listed;       // the rooms that a search may find, oldest first
    std::deque<Expiry> expiries;   // in the order of time; an entry is stale if its player came back
    engine::Random random = engine::Random::FromEntropy();
};

}   // namespace backend
