// Sockets without the service behind them.

#include "server/socket_server.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <list>
#include <thread>

#include "harness/process.h"
#include "harness/raw_socket.h"
#include "platform/io/files.h"
#include "server/web_socket_frames.h"

using namespace std::chrono_literals;
using server::MonotonicSeconds;

namespace {

constexpr size_t answerSize = 900'000;

struct SocketServerTest : testing::Test {
    struct Receiver : server::Receiver {
        Receiver(SocketServerTest& test, backend::Link& link) : test(test), link(link) { test.latest = &link; }
        void OnMessage(std::string_view message) override {
            if (message == "pause") std::this_thread::sleep_for(300ms);
            if (message == "drop the latest") test.latest->Disconnect("test");
            link.Send(message == "fill" ? std::string(answerSize, 'x') : std::string(message),
                      backend::Link::Cause::Client);
        }
        size_t MaxMessageSize() const override { return 1000; }
        double SilenceTimeout() const override { return 60; }
        SocketServerTest& test;
        backend::Link& link;
    };

    void Start() {
        sockets.emplace(
            loop, shares.emplace(limits), listener, server::Certificate::LoadOrCreate(folder), limits,
            [&](backend::Link& link, const std::string&) { return std::make_unique<Receiver>(*this, link); });
        thread = std::jthread([&] { loop.Run(); });
    }
    ~SocketServerTest() override {
        stop();
        thread.join();
        std::filesystem::remove_all(folder);
    }

    const std::string folder = engine::CreateTempFolder();
    backend::Limits limits{.threadTimeInARow = {}, .answeredBytes = {}, .sentBytes = {}};
    server::EventLoop loop;
    server::Listener listener{"127.0.0.1", 0};
    const backend::ServerAddress address{"127.0.0.1", listener.Port()};
    std::optional<server::Shares> shares;
    std::optional<server::SocketServer> sockets;
    backend::Link* latest = nullptr;
    const server::EventLoop::Callback finish = loop.OnWake([this] { sockets->Finish(); });
    const server::EventLoop::Callback stop = loop.OnWake([this] { loop.Stop(); });
    std::jthread thread;
};

}   // namespace

// What a connection had not read must not count against its address for ever. Beyond the limit, others would pay.
TEST_F(SocketServerTest, ForgetsTheOutputOfAConnectionThatEndsWhileItHasInput) {
    limits.allUnsentBytes = answerSize * 3 / 2;
    Start();
    RawSocket first(address), second(address);
    {
        RawSocket behind(address);
        behind.Send("fill");
        std::this_thread::sleep_for(200ms);
        first.Send("pause");
        std::this_thread::sleep_for(100ms);
        second.Send("drop the latest");   // both are handled in one round
        behind.Send("more");
        EXPECT_TRUE(WaitUntil([&] { return behind.IsClosed(); }));
    }
    RawSocket next(address);
    next.Send("fill");
    std::this_thread::sleep_for(500ms);
    EXPECT_FALSE(next.IsClosed());
}

// Otherwise one address could fill the server's line.
TEST_F(SocketServerTest, SendsAnAddressItsShareOnly) {
    limits.sentBytes = {1.0 / answerSize, 1};
    Start();
    RawSocket reader(address), other(address, RawSocket::Stage::WebSocket, 1);
    const double start = MonotonicSeconds();
    for (const char* message : {"fill", "next", "fill", "last"}) reader.Send(message);
    other.Send("hello");
    EXPECT_EQ(other.Receive(), "hello");
    EXPECT_LT(MonotonicSeconds() - start, 1.9) << "it waited for the reader";
    EXPECT_EQ(reader.Receive().value_or("").size(), answerSize);
    EXPECT_EQ(reader.Receive(), "next");
    EXPECT_EQ(reader.Receive().value_or("").size(), answerSize);
    EXPECT_EQ(reader.Receive(), "last");
    EXPECT_GT(MonotonicSeconds() - start, 1.9);
}

TEST_F(SocketServerTest, SendsAnAddressShortMessagesFirst) {
    limits.sentBytes = {1.0 / (20 << 10), 1};
    Start();
    RawSocket player(address);
    std::list<RawSocket> others;
    while (others.size() < 10) others.emplace_back(address);
    for (RawSocket& other : others) other.Send("fill");
    std::this_thread::sleep_for(100ms);
    const double start = MonotonicSeconds();
    player.Send("hello");
    EXPECT_EQ(player.Receive(), "hello");
    EXPECT_LT(MonotonicSeconds() - start, 4) << "each of the others gets 16 KB in 0.8 s";
}

TEST_F(SocketServerTest, EndsOnlyConnectionsThatStayBehind) {
    limits.sentBytes = {0.1 / answerSize, 1};
    limits.unsentTimeout = 3;
    Start();
    RawSocket reader(address), silent(address);
    for (RawSocket* socket : {&reader, &silent}) socket->Send("fill");
    EXPECT_EQ(reader.Receive().value_or("").size(), answerSize);
    EXPECT_TRUE(WaitUntil([&] { return silent.IsClosed(); }));
    std::this_thread::sleep_for(600ms);   // until each connection has been checked again
    EXPECT_FALSE(reader.IsClosed());
}

// Also to clients that go on writing, which a closed socket would answer with a reset.
TEST_F(SocketServerTest, SendsItsAnswersBeforeItStops) {
    limits.sentBytes = {0.2 / answerSize, 1};
    Start();
    std::list<RawSocket> players;
    while (players.size() < 3) players.emplace_back(address).Send("fill");
    finish();
    for (RawSocket& player : players) {
        player.Send("more");
        EXPECT_EQ(player.Receive().value_or("").size(), answerSize);
    }
}

TEST(AcceptWebSocket, RefusesWebPages) {
    const std::string request =
        "GET / HTTP/1.1\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\n"
        "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n";
    EXPECT_TRUE(server::AcceptWebSocket(request + "\r\n"));
    EXPECT_FALSE(server::AcceptWebSocket(request + "Origin: https://page.example\r\n\r\n"));
}
