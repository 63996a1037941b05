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

void SendAndReceive(RawSocket& socket, const std::string& frames) {
    socket.SendBytes(frames);
    while (socket.Receive(0)) {
    }
}

struct Attack {
    const char* name;
    // Prepares a connection, and returns what it then repeats.
    std::function<std::function<void()>(RawSocket&)> start;
};

const Attack attacks[] = {
    {"requests for new keys", [](RawSocket& socket) { return [&socket] { socket.RequestNewKeys(1000); }; }},
    {"pings",
     [](RawSocket& socket) {
         return [&socket, pings = Repeated(RawSocket::Frame("", RawSocket::Ping), 2000)] {
             SendAndReceive(socket, pings);
         };
     }},
    // As large as a room can be at once, of characters that take long to write.
    {"large rooms",
     [](RawSocket& socket) {
         socket.LogIn({}, true);
         const std::string room = socket.Call(CreateRoom{})["result"]["name"].AsString();
         for (int key = 0; key < 32; ++key) {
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
        std::list<std::pair<RawSocket, std::function<void()>>> attackers;
        while (attackers.size() < attackerCount) {
            auto& [socket, repeat] = attackers.emplace_back(
                std::piecewise_construct, std::forward_as_tuple(server.address, RawSocket::Stage::WebSocket, 1),
                std::tuple());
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
                ASSERT_EQ(bystander.Call(GetProfile{})["result"]["id"].AsString(), account) << attack.name;
                times.push_back(MonotonicSeconds() - start);
                std::this_thread::sleep_for(std::chrono::milliseconds(60));   // within the player's own limit
            }
            for (auto& [socket, _] : attackers) shutdown(socket.Descriptor(), SHUT_RDWR);   // some are stuck
        }
        std::ranges::sort(times);
        std::printf("%s: a median of %.1f ms, at most %.1f ms\n", attack.name, 1000 * times[times.size() / 2],
                    1000 * times.back());
        EXPECT_LT(times[times.size() / 2], maxMedian) << attack.name;
    }
    server.Stop();
}
