#include "backend/rooms.h"

#include <gtest/gtest.h>

#include "harness/test_service.h"
#include "harness/world.h"

namespace {

using namespace protocol;

// A logged-in device that records the room's events.
struct Player {
    explicit Player(std::unique_ptr<TestDevice> loggedIn) : device(std::move(loggedIn)) {
        Connection& connection = device->connection;
        connection.On<PlayerEntered>(
            [this](const auto& event) { heard += "entered " + std::to_string(event.actor) + ";"; });
        connection.On<PlayerLeft>([this](const auto& event) { heard += "left " + std::to_string(event.actor) + ";"; });
        connection.On<PropertiesChanged>([this](const auto& event) { heard += event.properties.Write() + ";"; });
        connection.On<RemoteCallReceived>([this](const auto& event) { heard += event.method + ";"; });
    }

    template <class Request>
    ErrorCode Try(const Request& request) {
        auto response = device->Call(request);
        if constexpr (std::is_same_v<typename Request::Result, RoomState>) {
            if (!response.error) room = response.result;
        }
        return response.error ? response.error->code : ErrorCode::None;
    }

    std::unique_ptr<TestDevice> device;
    RoomState room;
    std::string heard;
};

struct RoomsTest : testing::Test {
    static constexpr ErrorCode ok = ErrorCode::None;

    void Meet() {
        ASSERT_EQ(host.Try(CreateRoom{}), ok);
        ASSERT_EQ(guest.Try(SearchRoom{}), ok);
    }

    World world;
    Player host{world.Service().NewPlayer()}, guest{world.Service().NewPlayer()}, third{world.Service().NewPlayer()};
};

TEST_F(RoomsTest, SearchComparesTypedValues) {
    using enum Comparison;
    const std::pair<RoomCondition, bool> cases[] = {
        {{"league", AtMost, 3}, true},     {{"league", AtMost, 2}, false},       {{"league", AtLeast, 3}, true},
        {{"league", AtLeast, 4}, false},   {{"league", Equal, "3"}, false},      {{"league", NotEqual, "3"}, false},
        {{"missing", NotEqual, 1}, false}, {{"id", NotEqual, "a' OR '1"}, true}, {{"id", NotEqual, "a"}, false},
        {{"id", Equal, "a"}, true},
    };
    for (const auto& [condition, matches] : cases) {
        ASSERT_EQ(host.Try(CreateRoom{.properties = Json::Parse(R"({"league": 3, "id": "a"})")}), ok);
        EXPECT_EQ(guest.Try(SearchRoom{.filter = {condition}}) == ok, matches) << WriteRecord(condition).Write();
        guest.Try(LeaveRoom{});
        world.Run(60);   // they would meet too often
    }
}

TEST_F(RoomsTest, SearchFindsOnlyRoomsThatWait) {
    host.Try(CreateRoom{});
    EXPECT_EQ(host.Try(SearchRoom{}), ErrorCode::RoomGone);
    EXPECT_EQ(guest.Try(SearchRoom{.lobby = "other"}), ErrorCode::RoomGone);
    host.Try(SetRoomAccess{.isVisible = false});
    EXPECT_EQ(guest.Try(SearchRoom{}), ErrorCode::RoomGone);
    host.Try(SetRoomAccess{.isVisible = true, .isOpen = false});
    EXPECT_EQ(guest.Try(SearchRoom{}), ErrorCode::RoomGone);
    EXPECT_EQ(guest.Try(JoinRoom{host.room.name}), ErrorCode::RoomClosed);
    // Or a duellist could send a stranger into the match.
    EXPECT_EQ(host.Try(SetRoomAccess{.isOpen = true}), ErrorCode::NotAllowed);

    host.Try(CreateRoom{});
    host.Try(LeaveRoom{});
    EXPECT_EQ(guest.Try(SearchRoom{}), ErrorCode::RoomGone);

    host.Try(CreateRoom{});
    third.Try(CreateRoom{});
    ASSERT_EQ(guest.Try(SearchRoom{}), ok);
    EXPECT_EQ(guest.room.name, host.room.name);   // it has waited longer
    EXPECT_EQ(third.Try(SearchRoom{}), ErrorCode::RoomGone);
    EXPECT_EQ(third.Try(JoinRoom{host.room.name}), ErrorCode::RoomFull);
}

TEST_F(RoomsTest, SlotIsKeptForTenSeconds) {
    Meet();
    host.Try(SetProperties{1, Json::Parse(R"({"score": 5})")});
    host.Try(SendRemoteCall{{1, "Own"}, true});
    host.Try(LeaveRoom{});
    guest.Try(SendRemoteCall{{1, "Missed"}, false});
    guest.Try(SendRemoteCall{{1, "Kept"}, true});
    world.Run(9);
    EXPECT_EQ(third.Try(JoinRoom{host.room.name}), ErrorCode::RoomFull);
    ASSERT_EQ(host.Try(JoinRoom{host.room.name, true}), ok);
    EXPECT_EQ(host.room.actor, 1);
    EXPECT_EQ(host.room.master, 2);
    EXPECT_EQ(host.room.players[0].properties["score"], Json(5));
    ASSERT_EQ(host.room.bufferedCalls.size(), 1u);
    EXPECT_EQ(host.room.bufferedCalls[0].method, "Kept");
    world.Run(2);   // past the first expiry
    EXPECT_EQ(guest.heard, R"({"score":5};Own;left 1;entered 1;)");
    EXPECT_EQ(host.Try(LeaveRoom{}), ok);

    world.Run(10.1f);
    EXPECT_EQ(host.Try(JoinRoom{host.room.name, true}), ErrorCode::RoomGone);
    guest.device->connection.Close();
    world.Run(10.1f);
    EXPECT_EQ(third.Try(JoinRoom{host.room.name}), ErrorCode::RoomGone);
}

TEST_F(RoomsTest, AnAccountHasOneSlot) {
    Meet();
    Connection second(guest.device->Options(true));
    second.Open();
    auto rejoined = TestDevice::Await(second.Call(JoinRoom{host.room.name, true}));   // the first one still lives
    EXPECT_EQ(rejoined.result.actor, 2);
    EXPECT_NE(guest.Try(SendRemoteCall{{1, "Stale"}}), ok);
    TestDevice::Await(second.Call(CreateRoom{.isVisible = false}));
    ASSERT_EQ(third.Try(SearchRoom{}), ok);
    world.Run(0.1f);
    EXPECT_EQ(host.heard, "entered 2;entered 2;left 2;entered 3;");
}

TEST_F(RoomsTest, TablesHaveOwnersAndLimits) {
    const Json table = Json::Parse(R"({"a": 1})");
    EXPECT_EQ(host.Try(SetProperties{0, table}), ErrorCode::NotAllowed);
    Meet();
    EXPECT_EQ(host.Try(SetProperties{2, table}), ErrorCode::NotAllowed);
    EXPECT_EQ(host.Try(SetProperties{1, Json::MakeArray()}), ErrorCode::BadRequest);
    guest.Try(LeaveRoom{});
    EXPECT_EQ(host.Try(SetProperties{2, table}), ErrorCode::NotAllowed);   // the guest may be back at once
    world.Run(shortAbsence);
    EXPECT_EQ(host.Try(SetProperties{3, table}), ErrorCode::NotAllowed);
    EXPECT_EQ(host.Try(SetProperties{2, table}), ok);

    Json list = Json::MakeArray(), bulky = Json::MakeObject();
    while (list.Size() < 100) list.Add(0);
    bulky.Set("a", list);
    EXPECT_EQ(host.Try(SetProperties{1, bulky}), ErrorCode::TooLarge);
    EXPECT_EQ(host.Try(SendRemoteCall{{1, "Bulky", list}, true}), ErrorCode::TooLarge);

    const backend::Limits limits;
    Json full = Json::MakeObject();
    for (size_t key = 0; key < limits.roomKeys; ++key) full.Set(std::to_string(key), 0);
    EXPECT_EQ(host.Try(SetProperties{1, full}), ok);
    EXPECT_EQ(host.Try(SetProperties{1, full}), ok);
    EXPECT_EQ(host.Try(SetProperties{1, table}), ErrorCode::TooLarge);
    for (size_t call = 0; call <= limits.bufferedCalls; ++call)
        host.Try(SendRemoteCall{{1, std::to_string(call)}, true});
    ASSERT_EQ(guest.Try(JoinRoom{host.room.name, true}), ok);
    EXPECT_EQ(guest.room.players[0].properties, full);
    EXPECT_EQ(guest.room.players[1].properties, table);
    ASSERT_EQ(guest.room.bufferedCalls.size(), limits.bufferedCalls);
    EXPECT_EQ(guest.room.bufferedCalls[0].method, "1");
}

// A player who leaves by entering another room can come back at once, in a new slot.
TEST_F(RoomsTest, ComingBackBringsNoNewAllowanceToRelay) {
    Meet();
    const SendRemoteCall large{{.method = std::string(1800, 'x'), .arguments = Json::MakeArray()}};
    auto relay = [&] {
        int relayed = 0;
        while (relayed < 60 && guest.Try(large) == ok) ++relayed;
        return relayed;
    };
    EXPECT_LT(relay(), 60);
    const std::string room = host.room.name;
    ASSERT_EQ(guest.Try(CreateRoom{}), ok);
    ASSERT_EQ(guest.Try(JoinRoom{room}), ok);
    EXPECT_LT(relay(), 5);
}

TEST_F(RoomsTest, SearchPrefersPlayersWhoWereNotMetLately) {
    for (const Player* expected : {&host, &third, &host}) {
        host.Try(CreateRoom{});
        third.Try(CreateRoom{});
        ASSERT_EQ(guest.Try(SearchRoom{}), ok);
        EXPECT_EQ(guest.room.name, expected->room.name);
        guest.Try(LeaveRoom{});
        world.Run(expected == &host ? 60 : 590);
    }
}

// Rooms without a service around them.
struct Clock : backend::Host {
    double Now() const override { return now; }
    int64_t UtcTime() const override { return 0; }
    void RunOnWorker(Worker, const std::string&, Work, Done) override {}
    double now = 0;
};

TEST(Rooms, TenThousandPlayersPairUpAndLeaveNothingBehind) {
    Clock clock;
    backend::Rooms rooms(clock, {});
    std::vector<backend::Session> sessions(10'000);
    const size_t half = sessions.size() / 2;
    for (size_t index = 0; index < sessions.size(); ++index) {
        sessions[index].caller.account = std::to_string(index);
        if (index < half) rooms.Create(sessions[index], {});
        else rooms.Search(sessions[index], {});
    }
    EXPECT_EQ(rooms.Count(), half);
    for (backend::Session& session : sessions) rooms.Leave(session);
    clock.now = playerTimeToLive - 1;
    rooms.Tick();
    EXPECT_EQ(rooms.Count(), half);
    clock.now = playerTimeToLive;
    rooms.Tick();
    EXPECT_EQ(rooms.Count(), 0u);
}

TEST(Rooms, AnAddressWithManyAccountsLeavesTheOthersEachOther) {
    Clock clock;
    backend::Rooms rooms(clock, {.foreignDuels = 2});
    std::list<backend::Session> sessions;
    auto player = [&](const std::string& address) -> backend::Session& {
        backend::Session& session = sessions.emplace_back();
        session.caller.account = std::to_string(sessions.size());
        session.caller.address = address.empty() ? session.caller.account : address;
        return session;
    };
    auto finds = [&](backend::Session& session) {
        try {
            return rooms.Search(session, {}).players.size() == 2;
        } catch (const backend::Refusal&) {
            return false;
        }
    };
    for (int count = 0; count < 4; ++count) rooms.Create(player("farm"), {});
    backend::Session &first = player(""), &second = player(""), &third = player(""), &fourth = player("");
    EXPECT_TRUE(finds(first));
    EXPECT_TRUE(finds(second));
    EXPECT_FALSE(finds(third));
    rooms.Create(third, {});
    EXPECT_TRUE(finds(fourth));

    // Neither leaving one for the next helps, nor making them leave.
    rooms.Create(sessions.front(), {});
    rooms.SetAccess(first, {.isVisible = false});
    rooms.Create(second, {.isVisible = false});
    EXPECT_FALSE(finds(player("")));
    clock.now = 60;
    EXPECT_TRUE(finds(player("")));
    EXPECT_TRUE(finds(player("")));
    EXPECT_FALSE(finds(player("")));
}

// Anybody can answer an invitation in the chat, or learn the name of a public room from a search.
TEST(Rooms, InvitedFriendsDuelMoreOftenAndKeepNobodyElseFromIt) {
    Clock clock;
    backend::Rooms rooms(clock, {});
    std::list<backend::Session> sessions;
    auto player = [&](const std::string& address) -> backend::Session& {
        backend::Session& session = sessions.emplace_back();
        session.caller.account = std::to_string(sessions.size());
        session.caller.address = address;
        return session;
    };
    // How many of `count` guests get into rooms of their own.
    auto joined = [&](const std::string& guests, const std::string& hosts, bool isVisible, int count) {
        int joined = 0;
        for (; count > 0; --count) {
            const std::string name = rooms.Create(player(hosts), {.isVisible = isVisible}).name;
            try {
                rooms.Join(player(guests), {.name = name});
                ++joined;
            } catch (const backend::Refusal&) {
            }
        }
        return joined;
    };
    EXPECT_EQ(joined("south", "north", true, 9), 2);
    EXPECT_EQ(joined("south", "north", false, 9), 3);
    EXPECT_EQ(joined("north", "south", false, 9), 3);
    for (const char* home : {"north", "south"}) {
        int others = 0;
        for (const char* stranger : {"a", "b", "c", "d"}) others += joined(stranger, home, true, 1);
        EXPECT_EQ(others, 3) << home;
        EXPECT_EQ(joined("friend", home, false, 1), 1) << "strangers keep no invited friend from " << home;
    }
    int answered = 0;
    for (const char* home : {"e", "f", "g", "h", "i", "j"}) answered += joined("everywhere", home, false, 1);
    EXPECT_EQ(answered, 5);

    // An address that only holds hosts up soon has no more than its share of strangers.
    for (backend::Session& session : sessions) rooms.Leave(session);
    clock.now = 60;
    rooms.Tick();
    EXPECT_EQ(joined("south", "north", false, 9), 2);
    clock.now = 180;
    EXPECT_EQ(joined("south", "north", false, 9), 3);
}

}   // namespace
