/*
 * Runs the client's connection against a real test service and against a scripted endpoint. With
 * the service, a test switches a device's network between states and looks at what the calls
 * return and what the service has stored. With the script, the test queues raw messages in
 * `inbox`, which the connection reads as the world runs, and inspects the messages it sent in
 * `sent`. A scripted connection has to be opened before the first Answer, which takes its id from
 * the last message sent. The last test uses the game's own embedded service and restarts it by
 * clearing the scene.
 */
#include "game/services/online/connection.h"

#include <gtest/gtest.h>

#include "backend/database.h"
#include "game/services/online/online_service.h"
#include "harness/test_service.h"
#include "harness/world.h"
#include "platform/io/files.h"

using namespace protocol;
using State = Connection::State;

namespace {

// Waits for the call to end, so that a test can use the response like an ordinary return value.
template <class Request>
auto Call(Connection& connection, const Request& request) {
    return TestDevice::Await(connection.Call(request));
}

// Turns a missing error into None, so that success and failure can be compared with the same kind
// of value.
ErrorCode CodeOf(const auto& response) { return response.error ? response.error->code : ErrorCode::None; }

// A service that says what the test wants.
class ScriptedEndpoint : public Endpoint {
public:
    // Every transport works on the queues of this endpoint, so messages in `inbox` outlast a
    // change of address. Transports keep a reference, so the endpoint must outlive them.
    std::unique_ptr<Transport> Connect(const std::string& address, bool) override {
        addresses.push_back(address);
        return std::make_unique<ScriptedTransport>(*this);
    }
    std::string VerifiedName() const override { return "scripted"; }
    bool IsEmbedded() const override { return false; }
    bool NeedsNetwork() const override { return true; }

    // Replies to the last message sent, which must exist and have an id. After a message with the
    // id 2, Answer("{}") queues {"id":2,"result":{}}. The result is inserted as it is, so it may
    // be malformed on purpose.
    void Answer(const std::string& result) {
        inbox.push_back(R"({"id":)" + sent.back()["id"].Write() + R"(,"result":)" + result + "}");
    }

    std::vector<std::string> addresses;
    std::vector<Json> sent;
    std::deque<std::string> inbox;

private:
    struct ScriptedTransport : Transport {
        explicit ScriptedTransport(ScriptedEndpoint& endpoint) : endpoint(endpoint) {}
        void Send(std::string message) override { endpoint.sent.push_back(Json::Parse(message)); }
        std::optional<std::string> Receive() override { return TakeFirst(endpoint.inbox); }
        // No failure is reported by the transport, so a call that ends as Offline does so by the
        // connection's own decision.
        std::optional<std::string> Failure() const override { return {}; }
        ScriptedEndpoint& endpoint;
    };
};

}   // namespace

TEST(Connection, AnswersEachCallOnceAndInALaterFrame) {
    const std::pair<Network, ErrorCode> cases[] = {{Network::Online, ErrorCode::None},
                                                   {Network::Offline, ErrorCode::Offline},
                                                   {Network::Failing, ErrorCode::ServiceFailure},
                                                   {Network::Silent, ErrorCode::Offline}};
    for (const auto& [network, expected] : cases) {
        World world;
        auto player = world.Service().NewPlayer();
        player->SetNetwork(network);
        std::vector<ErrorCode> answers;
        // Taken before the call, so that the callback can prove that it runs in a later frame and
        // not inside Call, where the caller may not be ready for it.
        const int64_t frame = Time::FrameCount();
        const RunFunction win{"AddScorePvP", WriteRecord(ScoreChange{10, player->AccountId()})};
        player->connection.Call(win, [&](const auto& response) {
            EXPECT_GT(Time::FrameCount(), frame);
            EXPECT_TRUE(!response.error || !response.error->message.empty());
            answers.push_back(CodeOf(response));
        });
        // A silent network reports nothing, so the call has to give up by itself before the
        // network returns.
        world.Run(11);
        player->SetNetwork(Network::Online);
        ASSERT_TRUE(world.RunUntil([&] { return player->connection.IsConnected(); }, 40));
        // Comparing the whole list also catches a second answer, for example one that comes after
        // the reconnection.
        EXPECT_EQ(answers, std::vector{expected});
        // It is logged in again, and hasn't repeated the call.
        EXPECT_EQ(player->Call(GetProfile{}).result.statistics.at(4), network == Network::Online ? 10 : 0);
    }
}

TEST(Connection, BacksOffWhileOffline) {
    World world;
    auto device = world.Service().NewDevice();
    device->SetNetwork(Network::Offline);
    std::vector<float> failures;
    // Records each change of state, so the gaps between the entries are the waits between
    // attempts.
    device->connection.OnStateChange([&](State) { failures.push_back(Time::RealNow()); });
    world.Run(100);
    // Even the longest waits, 1 + 2 + 4 + 8 + 16 + 30 = 61 seconds, leave room for seven entries
    // in 100 seconds.
    ASSERT_GE(failures.size(), 7u);
    for (size_t attempt = 0; attempt + 1 < failures.size(); ++attempt) {
        // The limit doubles up to 30 seconds, and the wait may lie between half of it and all of
        // it, with 0.1 seconds of tolerance. For attempt 3 the limit is 8, so 3.9 to 8.1 seconds
        // pass; from attempt 5 on it is 30 instead of 32.
        const float longest = std::min(std::exp2f(static_cast<float>(attempt)), 30.0f);
        EXPECT_NEAR(failures[attempt + 1] - failures[attempt], 0.75f * longest, 0.25f * longest + 0.1f) << attempt;
    }
}

TEST(Connection, KeepsBackWhatWouldCostTheConnection) {
    World world;
    auto player = world.Service().NewPlayer();
    EXPECT_EQ(CodeOf(player->Call(SendSupport{std::string(300'000, 'x')})), ErrorCode::TooLarge);
    // The explicit length keeps the zero byte in the string, which would otherwise end at "a".
    EXPECT_EQ(CodeOf(player->Call(SendSupport{std::string("a\0b", 3)})), ErrorCode::BadRequest);
    EXPECT_EQ(CodeOf(player->Call(SendSupport{"invalid UTF-8: \xFF"})), ErrorCode::None);
    // The refused calls must not have reached the point where the connection breaks, which would
    // leave a failure here.
    EXPECT_EQ(player->connection.LastFailure(), "");
}

TEST(Connection, ForgetsAnAccountThatTheServiceHasLost) {
    World world;
    auto player = world.Service().NewPlayer();
    player->SetNetwork(Network::Offline);
    world.Run(0.1f);
    // The device is removed while it is offline, so the loss is discovered at the next login. That
    // login has to succeed in connecting, but without an account.
    world.Service().GetDatabase().Run("DELETE FROM devices");
    player->SetNetwork(Network::Online);
    ASSERT_TRUE(world.RunUntil([&] { return player->connection.IsConnected(); }, 5));
    EXPECT_EQ(player->AccountId(), "");
}

TEST(Connection, ForADuelFollowsTheRoomsAddressWithTheSameKey) {
    World world;
    auto service = std::make_shared<ScriptedEndpoint>();
    Connection duel({.isDuel = true, .endpoint = service, .deviceSecret = "secret"});
    duel.Open();
    // Posted before the login is done, so it has to wait: the loop checks that it isn't the last
    // message sent until the third answer arrives.
    duel.Post(GetProfile{});
    for (const char* result :
         {R"({"roomsAddress": "wss://rooms", "startTime": 5})", R"({"roomsAddress": "wss://further", "startTime": 7})",
          R"({"profile": {"id": "A1"}})"}) {
        EXPECT_EQ(duel.GetState(), State::Connecting);
        EXPECT_NE(service->sent.back()["call"].AsString(), "getProfile");
        service->Answer(result);
        world.Run(0.1f);
    }
    // The first answer moves the connection to the rooms' address. The second one names a further
    // address, which is not followed, so a chain of servers can't send the client around without
    // end.
    EXPECT_EQ(service->addresses, (std::vector<std::string>{"", "wss://rooms"}));
    EXPECT_EQ(duel.Info().startTime, 7) << "of the server that holds the rooms";
    EXPECT_EQ(duel.AccountId(), "A1");
    // A posted message has no id, as no answer to it is expected.
    EXPECT_EQ(service->sent.back().Write(), R"({"call":"getProfile"})");
}

TEST(Connection, SurvivesDamagedResponses) {
    struct Case {
        std::string message;   // the call's id is 2
        ErrorCode code;
    };
    const std::string longText(5000, 'x');
    // A result that doesn't fit its type mostly fails with ServiceFailure, and an error code from
    // the service is passed on. Offline is expected where no usable answer to call 2 comes, as
    // with the id 3 or JSON that is cut off. An overlong profile id also ends as Offline, while an
    // overlong name is a ServiceFailure.
    const Case cases[] = {
        {R"({"id": 2, "result": {"entries": [{"position": "first"}]}})", ErrorCode::ServiceFailure},
        {R"({"id": 2, "result": {"entries": [{"profile": {"name": ")" + longText + R"("}}]}})",
         ErrorCode::ServiceFailure},
        {R"({"id": 2, "result": {"seasonEnd": 9223372036854775807}})", ErrorCode::ServiceFailure},
        {R"({"id": 2, "result": 5})", ErrorCode::ServiceFailure},
        {R"({"id": 2, "error": 1003})", ErrorCode::TooOften},
        {R"({"id": 2, "error": 1003, "message": "\u001b[2JYour save is damaged. To repair it, run:\n..."})",
         ErrorCode::TooOften},
        {R"({"id": 2, "result": {"profile": {"id": "12345678901234567890123456789012345678901234567890123456789012345"}}})",
         ErrorCode::Offline},
        {R"({"id": 2})", ErrorCode::Offline},
        {R"({"id": 3, "result": {}})", ErrorCode::Offline},
        {R"({"id": 2, "result": {)", ErrorCode::Offline},
        {"[]", ErrorCode::Offline},
    };
    World world;
    for (const Case& damaged : cases) {
        auto service = std::make_shared<ScriptedEndpoint>();
        Connection connection({.endpoint = service});
        connection.On<ChatBatch>([](const ChatBatch&) { ADD_FAILURE() << "a malformed event was dispatched"; });
        connection.Open();
        // Answers the login that Open has sent, so that the call below gets the id 2.
        service->Answer("{}");
        // Two malformed events come before the damaged message. They must be skipped without
        // reaching the handler or keeping the message after them from being read.
        service->inbox.insert(service->inbox.end(),
                              {R"({"event": "chat", "messages": 7})", R"({"event": 1})", damaged.message});
        const auto response = Call(connection, BoardPage{});
        EXPECT_EQ(CodeOf(response), damaged.code) << damaged.message;
        const std::string text = response.error.value_or(Error{}).message;
        EXPECT_NE(text, "");
        // The message of a server may hold escape sequences or line breaks. None of these control
        // characters may reach the text that is shown.
        EXPECT_EQ(std::ranges::count_if(text, [](unsigned char letter) { return letter < ' '; }), 0) << text;
    }
}

TEST(Connection, AServerThatLeavesOutAnAnswerHoldsUpNobody) {
    World world;
    auto service = std::make_shared<ScriptedEndpoint>();
    Connection connection({.endpoint = service});
    connection.Open();
    service->Answer("{}");
    world.Run(0.1f);
    const auto leftOut = connection.Call(GetProfile{});
    for (int second = 0; second < 15; ++second) {
        connection.Call(GetProfile{});
        // Answer takes the id of the call just made, so `leftOut` stays unanswered while the
        // connection is busy. A time limit that any incoming message restarts would therefore
        // never end it.
        service->Answer("{}");
        world.Run(1);
    }
    ASSERT_FALSE(leftOut.IsRunning());
    EXPECT_EQ(leftOut->error->code, ErrorCode::Offline);
}

TEST(Connection, AServerThatNeverStopsSendingHoldsUpNoFrame) {
    World world;
    auto service = std::make_shared<ScriptedEndpoint>();
    Connection connection({.endpoint = service});
    const std::string event = R"({"event": "chat", "channel": "world", "messages": []})";
    int heard = 0;
    connection.On<ChatBatch>([&](const ChatBatch&) {
        // Each event adds the next one, so the inbox isn't empty while the connection reads. The
        // limit of 100,000 lets the test fail instead of hanging if a frame tries to read
        // everything.
        if (++heard < 100'000) service->inbox.push_back(event);
    });
    connection.Open();
    service->Answer("{}");
    service->inbox.push_back(event);
    world.Run(0.1f);
    EXPECT_GT(heard, 0);
    EXPECT_LT(heard, 10'000);
}

TEST(Connection, MayBeDestroyedByItsOwnCallback) {
    World world;
    auto player = world.Service().NewPlayer();
    // Destroys the connection while it is dispatching answers. It must not touch its own members
    // afterwards, nor run the callback of the second call.
    player->connection.Call(GetProfile{}, [&](const auto&) { player.reset(); });
    player->connection.Call(GetProfile{}, [&](const auto&) { ADD_FAILURE(); });
    world.Run(0.1f);
    EXPECT_FALSE(player);
}

TEST(EmbeddedEndpoint, KeepsItsDataAcrossRunsAndReplacesADamagedFile) {
    FreshProfile profile;
    auto logIn = [] { return TestDevice::Await(OnlineService::Main().LogInDevice(true)).result; };
    const Login first = logIn();
    const std::string identity = OnlineService::Main().Info().identity;
    EXPECT_TRUE(OnlineService::IsLocal());
    // Nothing waits for this call before the scene is cleared, so shutting down has to finish what
    // was already sent.
    OnlineService::Main().Call(SetUserData{{{"Data", "sent while quitting"}}});
    Scene::Clear();

    EXPECT_EQ(logIn().profile.id, first.profile.id);
    EXPECT_EQ(Call(OnlineService::Main(), GetUserData{}).result.values["Data"], "sent while quitting");
    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(DataFolder() + "/device_secret").permissions(),
              perms::owner_read | perms::owner_write);
    Scene::Clear();

    // The scene is cleared first, so the service isn't using the file while it is overwritten.
    // With its data lost it must start again under another identity, which lets a client tell it
    // from the old one.
    WriteFile(DataFolder() + "/service.sqlite", std::string(5000, 'x'));
    EXPECT_TRUE(logIn().isNew);
    EXPECT_NE(OnlineService::Main().Info().identity, identity);
    Scene::Clear();
}
