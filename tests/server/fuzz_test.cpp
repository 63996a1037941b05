// Random traffic against the real server, from clients that read, don't read and leave. Most messages are almost right,
// since the parser refuses mere noise at once. Before a release, run it for longer and under the sanitizers:
//
//     FUZZ_SECONDS=1800 build/check/tests --gtest_filter='ServerFuzz.*'

#include <gtest/gtest.h>

#include "backend/room_protocol.h"
#include "backend/secrets.h"
#include "harness/raw_socket.h"
#include "platform/base/random.h"
#include "server/server.h"
#include "server/server_process.h"

using namespace protocol;
using server::MonotonicSeconds;

namespace {

// More than the ten keys of the test, so that several connections often belong to one account at a
// time.
constexpr size_t clientCount = 30;
constexpr int households = 8;
constexpr double defaultSeconds = 5, checkInterval = 0.2, maxResponseTime = 10;   // s

// A list or object goes on growing with a chance of 0.7, so it holds 0.7 / 0.3, about 2.3 values
// on average. Fewer than one value in three is itself a list or object, so each brings less than
// one further container on average, and the recursion dies out.
Json RandomValue(Random& random) {
    switch (random.Int(0, 9)) {
        case 0: return {};
        case 1: return random.Chance(0.5f);
        case 2: return random.Int(-2, 3);
        case 3: return random.Chance(0.5f) ? INT64_MAX : INT64_MIN;
        case 4: return random.Float(-1e30f, 1e30f);
        // One character repeated, which may be NUL or another control character that JSON text has
        // to escape.
        case 5: return std::string(static_cast<size_t>(random.Int(0, 500)), static_cast<char>(random.Int(0, 128)));
        // A quote that would end an SQL literal, a character of four UTF-8 bytes and the
        // right-to-left override.
        case 6: return "'; DROP TABLE accounts; -- \xF0\x9F\x9A\x80\u202E";
        case 7: {
            Json list = Json::MakeArray();
            while (random.Chance(0.7f)) list.Add(RandomValue(random));
            return list;
        }
        default: {
            Json object = Json::MakeObject();
            while (random.Chance(0.7f)) object.Set(std::to_string(random.Int(0, 40)), RandomValue(random));
            return object;
        }
    }
}

// Starts from a correct call and swaps some argument values for random ones. The keys stay, so the
// result is still well-formed JSON that gets past the parser.
std::string RandomCall(Random& random) {
    // Built once, at the first call, so the secrets in the examples stay the same for the whole
    // run. They are kept parsed because the loop below replaces members by index.
    static const std::vector<Json> examples = [] {
        Json settings = Json::MakeObject();
        settings.Set("mode", 1);
        std::vector<Json> parsed;
        for (const std::string& text : {CallText(Hello{version, "vn"}),
                                        CallText(DeviceLogin{backend::NewSecret(), false}),
                                        CallText(LinkDevice{backend::NewSecret()}),
                                        CallText(GetProfile{}),
                                        CallText(PilotSignIn{"Pilot", "correct horse", true, AvatarName(1)}),
                                        CallText(LinkPilot{}),
                                        CallText(PilotLogin{}),
                                        CallText(SetAvatar{AvatarName(2)}),
                                        CallText(SetUserData{{{"Data", "save"}}, {""}}),
                                        CallText(GetUserData{}),
                                        CallText(GetUserData{"Data"}),
                                        CallText(GetMail{}),
                                        CallText(DeleteMail{{"1"}}),
                                        CallText(SendSupport{"Help"}),
                                        CallText(SendEvents{"[]"}),
                                        CallText(GetTitleData{}),
                                        CallText(GetRemoteSettings{}),
                                        CallText(SetStatistic{"Stars", 3}),
                                        CallText(BoardPage{"Default", 0, 50}),
                                        CallText(BoardAround{"PvPLeague", 50}),
                                        CallText(RunFunction{"AddScorePvP", WriteRecord(ScoreChange{5})}),
                                        CallText(Subscribe{chatChannels[0]}),
                                        CallText(Unsubscribe{chatChannels[0]}),
                                        CallText(SendChat{chatChannels[0], "hi"}),
                                        CallText(SetOnlineStatus{1}),
                                        CallText(CreateRoom{"lobby", true, settings}),
                                        CallText(SearchRoom{"lobby", {{"mode", Comparison::AtLeast, 1}}}),
                                        CallText(JoinRoom{"room", true}),
                                        CallText(LeaveRoom{}),
                                        CallText(SetRoomAccess{true, false}),
                                        CallText(SetProperties{1, settings}),
                                        CallText(SendRemoteCall{{1, "Fire", Json::MakeArray()}, true})})
            parsed.push_back(Json::Parse(text));
        return parsed;
    }();
    Json call = random.Pick(examples);
    // A wrong call or id, which come last, costs the connection.
    const int arguments = static_cast<int>(call.Size()) - (random.Chance(0.99f) ? 2 : 0);
    // Seven calls in ten go out unchanged, and a call may lose the same argument twice. One with
    // five members normally offers its first three. With none to offer, the loop must not start,
    // as there would be no index to draw.
    while (arguments > 0 && random.Chance(0.3f))
        call.Set(call.Key(static_cast<size_t>(random.Int(0, arguments))), RandomValue(random));
    return call.Write();
}

// One message, or something like it.
std::string RandomFrames(Random& random) {
    const std::string call = RandomCall(random);
    std::string frame = RawSocket::Frame(call);
    // At most the call's length, which keeps each substr below in range, also the one on the
    // frame, as that is longer by its header. A cut at either end leaves an empty or a whole part.
    const auto somewhere = static_cast<size_t>(random.Int(0, static_cast<int>(call.size())));
    // Only eleven of some 500 outcomes touch the framing, about one message in 45, so most batches
    // get through to the handling of calls.
    switch (random.Int(0, 500)) {
        case 0: frame[0] = static_cast<char>(random.Int(0, 256)); break;   // the opcode and the reserved bits
        case 1: frame[1] = static_cast<char>(random.Int(0, 256)); break;   // the length
        // A correct frame around the tail of a call, so that only the JSON is broken.
        case 2: return RawSocket::Frame(call.substr(somewhere));
        // Without its first bytes, the frame makes the server take payload for a header and lose
        // step with what follows.
        case 3: return frame.substr(somewhere);
        case 4: return RawSocket::Frame(std::string(static_cast<size_t>(random.Int(0, 300'000)), ' '));
        case 5:
        case 6:
        case 7: {
            // WebSocket limits control frames to 125 bytes, so 130 bytes of a long call make a
            // Close, Ping or Pong too long, while a short call makes one of legal size. The intact
            // frame follows in either case.
            const RawSocket::Opcode opcodes[] = {RawSocket::Binary, RawSocket::Close, RawSocket::Ping, RawSocket::Pong};
            return RawSocket::Frame(call.substr(0, 130), random.Pick(opcodes)) + frame;
        }
        case 8:
        case 9:
        case 10:
            // A message in two fragments with a ping between them, which WebSocket allows. The
            // server has to answer the ping without losing the first half.
            return RawSocket::Frame(call.substr(0, somewhere), RawSocket::Text, false) +
                   RawSocket::Frame("ping", RawSocket::Ping) +
                   RawSocket::Frame(call.substr(somewhere), RawSocket::Continuation);
        default: break;
    }
    return frame;
}

// Most won't become a WebSocket connection.
std::string RandomHttpRequest(Random& random) {
    // A complete upgrade request, of which the loop then overwrites four bytes on average. One
    // request in five stays as it is.
    std::string request =
        "GET / HTTP/1.1\r\nHost: test\r\nConnection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\n"
        "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\nContent-Length: 9\r\nCookie: a=b\r\n\r\n";
    while (random.Chance(0.8f)) random.Pick(request) = static_cast<char>(random.Int(0, 256));
    return request;
}

// One connection with habits drawn at its start: one in ten sends a raw HTTP request instead of
// opening a WebSocket, and three in ten never read what the server sends.
struct FuzzClient {
    FuzzClient(const backend::ServerAddress& server, Random& random, const std::vector<std::string>& keys)
        : stage(random.Chance(0.1f) ? RawSocket::Stage::Tls : RawSocket::Stage::WebSocket),
          socket(server, stage, random.Int(1, households)),
          reads(random.Chance(0.7f)) {
        // One in ten of the WebSocket clients doesn't log in, so its calls reach the server
        // without an account.
        if (stage == RawSocket::Stage::Tls) socket.SendBytes(RandomHttpRequest(random));
        else if (random.Chance(0.9f)) socket.LogIn(random.Pick(keys), random.Chance(0.3f));
        // More than the system's buffers take.
        for (int count = reads ? 0 : random.Int(10, 25); count > 0; --count) socket.Send(CallText(GetTitleData{}));
    }

    // Members are initialised in the order of their declaration, and the socket is made from the
    // stage, so this must stay first.
    const RawSocket::Stage stage;
    RawSocket socket;
    const bool reads;
};

}   // namespace

// A single thread plays all the clients in turn, while a well-behaved bystander calls the server
// at intervals. The test fails if the bystander gets a wrong answer or waits too long, whatever
// becomes of the others.
TEST(ServerFuzz, RandomClientsNeitherStopNorDelayTheOthers) {
    const char* chosen = std::getenv("FUZZ_SECONDS");
    // The time runs from here, so starting the server and creating the accounts count towards it.
    const double end = MonotonicSeconds() + (chosen ? std::atof(chosen) : defaultSeconds);
    Random random = Random::FromEntropy();
    Deployment deployment;
    ServerProcess server(deployment, {"--connections", "10000"});   // or its clients would mostly wait
    // Adds 250,000 bytes to the title data, so the ten or more requests of a client that doesn't
    // read ask for at least 2.5 MB.
    deployment.PublishMuchTitleData();
    std::vector<std::string> keys;
    // Each owner logs in once and disconnects. The keys remain for the fuzz clients.
    while (keys.size() < 10) {
        RawSocket owner(server.address);
        owner.LogIn(keys.emplace_back(backend::NewSecret()));
    }
    RawSocket bystander(server.address);
    const std::string account = bystander.LogIn();

    std::vector<std::unique_ptr<FuzzClient>> clients(clientCount);
    size_t messages = 0, connections = 0;
    double nextCheck = 0, slowest = 0;
    while (MonotonicSeconds() < end) {
        std::unique_ptr<FuzzClient>& client = random.Pick(clients);
        // Slots start empty and are filled when first picked. One pick in 500 also drops a working
        // connection without a goodbye.
        if (!client || client->socket.IsClosed() || random.Chance(0.002f)) {
            client = std::make_unique<FuzzClient>(server.address, random, keys);
            ++connections;
        }
        std::string bytes;
        for (int count = random.Int(1, 20); count > 0; --count, ++messages) bytes += RandomFrames(random);
        // The server listens to nobody who hasn't read enough.
        if (!client->socket.SendBytes(bytes, 0.01)) client.reset();
        // Takes only what has already arrived. The client may have been dropped just above, hence
        // the first condition.
        while (client && client->reads && client->socket.Receive(0)) {
        }
        if (const double start = MonotonicSeconds(); start > nextCheck) {
            nextCheck = start + checkInterval;
            // The call blocks this loop, so no new traffic is sent until the answer is there.
            ASSERT_EQ(bystander.Call(GetProfile{})["result"]["id"].AsString(), account) << server.Output();
            slowest = std::max(slowest, MonotonicSeconds() - start);
        }
    }
    std::printf("%zu messages on %zu connections; the slowest response to another player took %.2f s\n", messages,
                connections, slowest);
    EXPECT_LT(slowest, maxResponseTime);
    // The clients leave before the server is told to stop, and Stop then searches its whole log
    // for errors.
    clients.clear();
    server.Stop();
}
