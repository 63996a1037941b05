// What one IP address sends must cost the players at other addresses no time, however much work it makes.

#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <sys/socket.h>

#include <list>
#include <thread>

#include "backend/room_protocol.h"
#include "backend/secrets.h"
#include "harness/raw_socket.h"
#include "server/event_loop.h"
#include "server/server_process.h"

using namespace protocol;
using server::MonotonicSeconds;

namespace {

constexpr double attackSeconds = 1;
constexpr int attackerCount = 6;
// s. Most calls take less than a hundredth, but other tests may keep the machine busy.
constexpr double maxMedian = 0.1;

std::string Repeated(const std::string& text, int count) {
    std::string repeated;
    while (count-- > 0) repeated += text;
    return repeated;
}

// Takes in whatever answers have arrived before the next round, so they don't pile up unread.
void SendAndReceive(RawSocket& socket, const std::string& frames) {
    socket.SendBytes(frames);
    while (socket.Receive(0)) {
    }
}

// The work has two stages: start runs once per connection, and the function it returns is
// repeated. That function keeps a reference to the socket, which must therefore outlive it and
// stay where it is in memory.
struct Attack {
    const char* name;
    // Prepares a connection, and returns what it then repeats.
    std::function<std::function<void()>(RawSocket&)> start;
};

const Attack attacks[] = {
    {"requests for new keys", [](RawSocket& socket) { return [&socket] { socket.RequestNewKeys(1000); }; }},
    {"pings",
     [](RawSocket& socket) {
         // The 2000 pings are joined once, here, so the repeated part spends its time on sending.
         return [&socket, pings = Repeated(RawSocket::Frame("", RawSocket::Ping), 2000)] {
             SendAndReceive(socket, pings);
         };
     }},
    // As large as a room can be at once, of characters that take long to write.
    {"large rooms",
     [](RawSocket& socket) {
         socket.LogIn({}, true);
         const std::string room = socket.Call(CreateRoom{})["result"]["name"].AsString();
         // Six calls set three properties for each of two actors: key 5 sets property "2" of actor
         // 1. JSON has to escape the character \x01 as six, so 300 of them become 1800.
         for (int key = 0; key < 6; ++key) {
             Json properties = Json::MakeObject();
             properties.Set(std::to_string(key / 2), std::string(300, '\x01'));
             EXPECT_TRUE(socket.Call(SetProperties{key % 2, properties}).Has("result"));
         }
         return
             [&socket, rejoin = RawSocket::Frame(CallText(JoinRoom{room, true}))] { SendAndReceive(socket, rejoin); };
     }},
    {"large saves",
     [](RawSocket& socket) {
         socket.LogIn();
         const std::string save = CallText(SetUserData{{{"Data", std::string(100'000, 'x')}}});
         // Each round stores the 100,000 characters and asks for them back, so the server has to
         // both read and write them.
         return [&socket, frames = RawSocket::Frame(save) + RawSocket::Frame(CallText(GetUserData{}))] {
             SendAndReceive(socket, frames);
         };
     }},
};

}   // namespace

TEST(LongServerFairness, NobodyWaitsForWhatAnotherAddressSends) {
    Deployment deployment;
    ServerProcess server(deployment, {"--new-accounts", "1000"});
    RawSocket bystander(server.address);
    const std::string account = bystander.LogIn();
    for (const Attack& attack : attacks) {
        // A list, because its elements don't move when it grows and the repeated functions refer
        // to the sockets. It is declared outside the block of the threads, so the sockets outlive
        // them.
        std::list<std::pair<RawSocket, std::function<void()>>> attackers;
        while (attackers.size() < attackerCount) {
            auto& [socket, repeat] = attackers.emplace_back(
                std::piecewise_construct, std::forward_as_tuple(server.address, RawSocket::Stage::WebSocket, 1),
                std::tuple());
            // Logging in and filling rooms happens here, before the clock starts, and isn't part
            // of the measurement.
            repeat = attack.start(socket);
        }
        const double end = MonotonicSeconds() + attackSeconds;
        std::vector<double> times;
        {
            std::list<std::jthread> threads;
            for (auto& [socket, repeat] : attackers) {
                threads.emplace_back([&] {
                    while (MonotonicSeconds() < end && !socket.IsClosed()) repeat();
                });
            }
            while (MonotonicSeconds() < end) {
                const double start = MonotonicSeconds();
                // Comparing the account shows that the answer is the right one, and not merely
                // quick.
                ASSERT_EQ(bystander.Call(GetProfile{})["result"]["id"].AsString(), account) << attack.name;
                times.push_back(MonotonicSeconds() - start);
                // With this pause one second holds at most 17 calls, which is enough for a median.
                std::this_thread::sleep_for(std::chrono::milliseconds(60));   // within the player's own limit
            }
            // The threads look at the time only between rounds, so one that is blocked on its
            // socket would not notice the end. Shutting the socket down wakes it. This has to
            // happen inside the block, because the list of threads joins them as it is destroyed.
            for (auto& [socket, _] : attackers) shutdown(socket.Descriptor(), SHUT_RDWR);   // some are stuck
        }
        std::ranges::sort(times);
        std::printf("%s: a median of %.1f ms, at most %.1f ms\n", attack.name, 1000 * times[times.size() / 2],
                    1000 * times.back());
        // The median is tested and the maximum just printed, so a single slow call doesn't fail
        // the test.
        EXPECT_LT(times[times.size() / 2], maxMedian) << attack.name;
    }
    server.Stop();
}

// Calls that wait for a database call of their connection must not all run at once when it is done.
TEST(LongServerFairness, NobodyWaitsForCallsThatHaveWaited) {
    Deployment deployment;
    ServerProcess server(deployment);
    RawSocket bystander(server.address);
    bystander.LogIn();

    // A large room for each connection: 64 properties of 31 lists each.
    Json nested = 0;
    // Each round wraps the value so far in a list of one element, so 31 rounds put the 0 inside 31
    // lists.
    for (int depth = 1; depth < 32; ++depth) {
        Json list = Json::MakeArray();
        list.Add(nested);
        nested = list;
    }
    std::list<std::pair<RawSocket, std::string>> attackers;
    while (attackers.size() < attackerCount) {
        auto& [socket, frames] =
            attackers.emplace_back(std::piecewise_construct,
                                   std::forward_as_tuple(server.address, RawSocket::Stage::WebSocket, 1), std::tuple());
        socket.LogIn();
        const std::string room = socket.Call(CreateRoom{})["result"]["name"].AsString();
        // Sets keys 0 to 31 in batches of eight, each for both actors. That makes eight calls and
        // 64 properties per connection.
        for (int key = 0; key < 32; key += 8) {
            Json properties = Json::MakeObject();
            for (int each = key; each < key + 8; ++each) properties.Set(std::to_string(each), nested);
            for (int actor : {0, 1}) EXPECT_TRUE(socket.Call(SetProperties{actor, properties}).Has("result"));
        }
        // The profile call goes first, as the database call that the 55 rejoins behind it have to
        // wait for. Six connections make 330 waiting rejoins.
        frames =
            RawSocket::Frame(CallText(GetProfile{})) + Repeated(RawSocket::Frame(CallText(JoinRoom{room, true})), 55);
    }
    std::this_thread::sleep_for(std::chrono::seconds(10));   // until their address may use the thread again

    std::list<std::jthread> threads;
    for (auto& [socket, frames] : attackers) {
        threads.emplace_back([&socket = socket, &frames = frames] {
            socket.SendBytes(frames);
            while (socket.Receive(2)) {
            }
        });
    }
    double longest = 0;
    for (const double end = MonotonicSeconds() + 3; MonotonicSeconds() < end;) {
        const double start = MonotonicSeconds();
        ASSERT_TRUE(bystander.Call(GetProfile{}).Has("result"));
        longest = std::max(longest, MonotonicSeconds() - start);
        std::this_thread::sleep_for(std::chrono::milliseconds(60));
    }
    std::printf("a call took up to %.0f ms\n", 1000 * longest);
    // Here the longest call counts. If the waiting calls ran in one burst, it would delay just a
    // few of the bystander's calls, and a median would hide that.
    EXPECT_LT(longest, maxMedian);
    // Joins the threads while the server still runs, so they finish reading before it stops.
    threads.clear();
    server.Stop();
}

// Stops the server under three burdens: a flood of pings, a client that doesn't read its answers,
// and a save that has just been sent. The stop must end in time, and the save must survive it.
TEST(LongServerFairness, AFloodHoldsUpTheEndOfTheServerForSomeSecondsOnly) {
    Deployment deployment;
    ServerProcess server(deployment);
    RawSocket player(server.address);
    // Kept so that the same account can log in again on the second server.
    const std::string key = backend::NewSecret();
    player.LogIn(key);
    std::list<RawSocket> attackers;
    while (attackers.size() < attackerCount) attackers.emplace_back(server.address, RawSocket::Stage::WebSocket, 1);
    deployment.PublishMuchTitleData();
    RawSocket deaf(server.address, RawSocket::Stage::WebSocket, 2);
    deaf.LogIn();
    for (int count = 0; count < 25; ++count)
        deaf.Send(CallText(GetTitleData{}));   // more than the system's buffers take
    {
        std::list<std::jthread> threads;
        for (RawSocket& socket : attackers) {
            // These threads run until their connection is closed, which the stop of the server
            // brings about. The end of the block then joins them.
            threads.emplace_back([&socket, pings = Repeated(RawSocket::Frame("", RawSocket::Ping), 20'000)] {
                while (!socket.IsClosed()) SendAndReceive(socket, pings);
            });
        }
        // Lets the flood build up before the save is sent.
        std::this_thread::sleep_for(std::chrono::seconds(1));
        // Sent without waiting for the answer, so the stop begins right behind it.
        player.Send(CallText(SetUserData{{{"Data", "last"}}}));
        const double start = MonotonicSeconds();
        server.Stop();
        EXPECT_LT(MonotonicSeconds() - start, 15);
    }
    // Uses the same deployment, so it finds what the first server stored.
    const ServerProcess next(deployment);
    RawSocket returned(next.address);
    returned.LogIn(key);
    EXPECT_EQ(returned.Call(GetUserData{"Data"})["result"]["values"]["Data"].AsString(), "last");
}
