#include "backend/rooms.h"

namespace backend {

using protocol::Comparison;
using protocol::RoomState;

namespace {

constexpr size_t maxConditions = 8, maxLobbyName = 64;
constexpr int roomNameLength = 12;
constexpr size_t maxRelayedValues = 32;

size_t CountValues(const Json& value) {
    size_t count = 1;
    for (const Json& item : value.Items()) count += CountValues(item);
    return count;
}

// Whoever joins gets all properties and buffered calls in one response, which must stay small and shallow enough to read.
void RequireSmall(const Json& relayed) {
    Require(CountValues(relayed) <= maxRelayedValues, "too many values", ErrorCode::TooLarge);
}

bool Meets(const Json& properties, const protocol::RoomCondition& condition) {
    const Json &value = properties[condition.key], &wanted = condition.value;
    if (value.GetType() != wanted.GetType()) return false;
    auto order = value.IsString() ? value.AsString() <=> wanted.AsString() : value.AsInt() <=> wanted.AsInt();
    switch (condition.comparison) {
        case Comparison::Equal: return order == 0;
        case Comparison::NotEqual: return order != 0;
        case Comparison::AtMost: return order <= 0;
        case Comparison::AtLeast: return order >= 0;
    }
    return false;
}

std::string RandomName(engine::Random& random) {
    std::string name;
    for (int index = 0; index < roomNameLength; ++index) name += static_cast<char>(random.Int('a', 'z' + 1));
    return name;
}

}   // namespace

// Entering

RoomState Rooms::Create(Session& session, const protocol::CreateRoom& call) {
    Require(call.lobby.size() <= maxLobbyName, "the lobby's name is too long");
    Room room{.lobby = call.lobby, .isVisible = call.isVisible};
    Merge(room.properties, call.properties);
    do room.name = RandomName(random);
    while (rooms.contains(room.name));
    return Enter(session, rooms[room.name] = room);
}

RoomState Rooms::Search(Session& session, const protocol::SearchRoom& call) {
    Require(call.filter.size() <= maxConditions, "too many conditions");
    for (const protocol::RoomCondition& condition : call.filter) {
        Require(condition.value.IsString() || condition.value.GetType() == Json::Type::Int,
                "a condition needs an integer or a string");
    }
    const Slot* own = FindSlot(session.caller.account);
    Room* metLately = nullptr;
    for (Room* room : listed) {
        auto isMet = [room](const protocol::RoomCondition& condition) { return Meets(room->properties, condition); };
        if (room->lobby != call.lobby || (own && own->room == room)) continue;
        const std::string& other = room->slots.front().session->caller.address;
        if (!std::ranges::all_of(call.filter, isMet) || !meetings.MayMeet(session.caller.address, other, false))
            continue;
        if (!meetings.HaveMetLately(session.caller.address, other)) return Enter(session, *room);
        if (!metLately) metLately = room;
    }
    // They come last, or one who only holds players up would get the same ones again and again.
    if (metLately) return Enter(session, *metLately);
    throw Refusal(ErrorCode::RoomGone, "no room matches");
}

RoomState Rooms::Join(Session& session, const protocol::JoinRoom& call) {
    auto found = rooms.find(call.name);
    Require(found != rooms.end(), "the room doesn't exist", ErrorCode::RoomGone);
    Room& room = found->second;
    if (Slot* own = FindSlot(session.caller.account); own && own->room == &room) {
        Activate(*own, session);
        return StateFor(*own);
    }
    Require(!call.rejoin, "the player's slot is gone", ErrorCode::RoomGone);
    Require(room.isOpen, "the room is closed", ErrorCode::RoomClosed);
    Require(room.slots.size() < protocol::roomCapacity, "the room is full", ErrorCode::RoomFull);
    const Session* waiting = room.slots.front().session;
    Require(!waiting || meetings.MayMeet(session.caller.address, waiting->caller.address, !room.isVisible),
            "too many duels between these addresses", ErrorCode::RoomFull);
    return Enter(session, room);
}

RoomState Rooms::Enter(Session& session, Room& room) {
    if (Slot* previous = FindSlot(session.caller.account)) Free(*previous);
    Slot& slot = room.slots.emplace_back(Slot{&room, ++room.lastActor, session.caller.account});
    slotsByAccount[slot.account] = &slot;
    Activate(slot, session);
    if (const Session* peer = PeerOf(slot)) room.meeting = meetings.Begin(session.caller.address, peer->caller.address);
    return StateFor(slot);
}

// The slot may still belong to a connection that isn't yet known to be dead.
void Rooms::Activate(Slot& slot, Session& session) {
    // A connection that has switched accounts may hold another slot.
    if (session.slot && session.slot != &slot) Free(*session.slot);
    if (slot.session && slot.session != &session) {
        slot.session->slot = nullptr;
        slot.session->Disconnect("the player rejoined on another connection");
    }
    slot.session = &session;
    session.slot = &slot;
    if (Session* peer = PeerOf(slot)) peer->Send(protocol::PlayerEntered{slot.actor});
    else slot.room->master = slot.actor;
    UpdateListing(*slot.room);
}

RoomState Rooms::StateFor(const Slot& slot) {
    const Room& room = *slot.room;
    RoomState state{room.name, slot.actor, room.master, room.properties};
    for (const Slot& each : room.slots) state.players.push_back({each.actor, each.session != nullptr, each.properties});
    for (const Room::BufferedCall& buffered : room.bufferedCalls) {
        if (buffered.sender != slot.actor) state.bufferedCalls.push_back(buffered.call);
    }
    return state;
}

// Inside

void Rooms::SetAccess(Session& session, const protocol::SetRoomAccess& call) {
    Room& room = *SlotOf(session).room;
    // Or a duellist could leave the match and send a stranger into it.
    Require(room.isOpen || !call.isOpen.value_or(false), "a closed room can't be opened again", ErrorCode::NotAllowed);
    room.isVisible = call.isVisible.value_or(room.isVisible);
    room.isOpen = call.isOpen.value_or(room.isOpen);
    UpdateListing(room);
}

// What the other player is sent. A slow line has to carry it, whoever comes and goes at the other end.
template <class Event, class Record>
std::string Rooms::Relayed(const Slot& slot, const Record& record) const {
    std::string text = Session::Serialize<Event>(record);
    Require(text.size() <= limits.relayedSize, "too large", ErrorCode::TooLarge);
    Slot* opponent = OpponentOf(slot);
    Require(!opponent || opponent->relayed.Take(limits.relayedBytes, host.Now(), static_cast<double>(text.size())),
            "too much at once", ErrorCode::TooOften);
    return text;
}

void Rooms::SetProperties(Session& session, const protocol::SetProperties& call) {
    Slot& slot = SlotOf(session);
    const std::string event = Relayed<protocol::PropertiesChanged>(slot, call);
    if (call.actor == 0) {
        Merge(slot.room->properties, call.properties);
    } else if (call.actor == slot.actor) {
        Merge(slot.properties, call.properties);
    } else {
        Slot* opponent = OpponentOf(slot);
        Require(opponent && opponent->actor == call.actor && !opponent->session,
                "only an inactive opponent's properties can be set", ErrorCode::NotAllowed);
        const double leftAt = opponent->expiresAt - protocol::playerTimeToLive;
        Require(host.Now() >= leftAt + protocol::shortAbsence, "the opponent has only just left",
                ErrorCode::NotAllowed);
        Merge(opponent->properties, call.properties);
    }
    if (Session* peer = PeerOf(slot)) peer->SendText(event, Link::Cause::Other);
}

// Changes nothing if it refuses.
void Rooms::Merge(Json& table, const Json& changes) const {
    Require(changes.IsObject(), "properties must be an object");
    Require(changes.Size() <= limits.roomKeys, "too many properties", ErrorCode::TooLarge);
    std::ranges::for_each(changes.Items(), RequireSmall);
    size_t keys = changes.Size(), size = 0;
    for (size_t index = 0; index < table.Size(); ++index) {
        if (changes.Has(table.Key(index))) continue;
        ++keys;
        size += table.Key(index).size() + table[index].Write().size();
    }
    Require(keys <= limits.roomKeys && size <= limits.tableSize, "too many properties", ErrorCode::TooLarge);
    for (size_t index = 0; index < changes.Size(); ++index) table.Set(changes.Key(index), changes[index]);
}

void Rooms::Relay(Session& session, const protocol::SendRemoteCall& call) {
    Slot& slot = SlotOf(session);
    RequireSmall(call.arguments);
    const std::string event = Relayed<protocol::RemoteCallReceived, protocol::RemoteCall>(slot, call);
    if (call.isBuffered) {
        std::vector<Room::BufferedCall>& buffer = slot.room->bufferedCalls;
        if (buffer.size() >= limits.bufferedCalls) buffer.erase(buffer.begin());
        buffer.push_back({slot.actor, call});
    }
    if (Session* peer = PeerOf(slot)) peer->SendText(event, Link::Cause::Other);
}

// Leaving

void Rooms::Leave(Session& session) {
    if (!session.slot) return;
    Slot& slot = *session.slot;
    Deactivate(slot);
    slot.expiresAt = host.Now() + protocol::playerTimeToLive;
    expiries.push_back({slot.expiresAt, slot.account});
}

void Rooms::Deactivate(Slot& slot) {
    std::exchange(slot.session, nullptr)->slot = nullptr;
    if (Session* peer = PeerOf(slot)) {
        slot.room->master = OpponentOf(slot)->actor;
        peer->Send(protocol::PlayerLeft{slot.actor});
    }
    UpdateListing(*slot.room);
}

void Rooms::Tick() {
    const double now = host.Now();
    for (; !expiries.empty() && expiries.front().time <= now; expiries.pop_front()) {
        Slot* slot = FindSlot(expiries.front().account);
        if (slot && !slot->session && slot->expiresAt <= now) Free(*slot);
    }
}

void Rooms::Free(Slot& slot) {
    if (slot.session) Deactivate(slot);
    Room& room = *slot.room;
    meetings.End(std::exchange(room.meeting, {}));
    slotsByAccount.erase(slot.account);
    room.slots.remove_if([actor = slot.actor](const Slot& each) { return each.actor == actor; });
    UpdateListing(room);
    if (room.slots.empty()) rooms.erase(rooms.find(room.name));
}

// Look-ups

void Rooms::UpdateListing(Room& room) {
    bool isWaiting = room.isVisible && room.isOpen && room.slots.size() == 1 && room.slots.front().session;
    if (isWaiting == room.listing.has_value()) return;
    if (isWaiting) room.listing = listed.insert(listed.end(), &room);
    else listed.erase(*std::exchange(room.listing, std::nullopt));
}

Slot& Rooms::SlotOf(const Session& session) {
    Require(session.slot, "the player is in no room", ErrorCode::NotAllowed);
    return *session.slot;
}

Slot* Rooms::FindSlot(const std::string& account) {
    auto found = slotsByAccount.find(account);
    return found == slotsByAccount.end() ? nullptr : found->second;
}

Slot* Rooms::OpponentOf(const Slot& slot) {
    for (Slot& each : slot.room->slots) {
        if (&each != &slot) return &each;
    }
    return nullptr;
}

Session* Rooms::PeerOf(const Slot& slot) {
    const Slot* opponent = OpponentOf(slot);
    return opponent ? opponent->session : nullptr;
}

}   // namespace backend
