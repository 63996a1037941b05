// Sockets without the service behind them.

#include "server/socket_server.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "harness/raw_socket.h"
#include "platform/io/files.h"

namespace {

using namespace std::chrono_literals;

struct TestReceiver : server::Receiver {
    explicit TestReceiver(std::function<void(std::string_view)> onMessage) : onMessage(std::move(onMessage)) {}
    void OnMessage(std::string_view message) override { onMessage(message); }
    size_t MaxMessageSize() const override { return 1000; }
    double SilenceTimeout() const override { return 60; }
    const std::function<void(std::string_view)> onMessage;
};

}   // namespace

// What a connection had not read must not count against its address for ever. Beyond the limit, others would pay.
TEST(SocketServer, ForgetsTheOutputOfAConnectionThatEndsWhileItHasInput) {
    const std::string folder = engine::CreateTempFolder();
    backend::Limits limits;
    limits.sentBytes = limits.threadTime = {};
    limits.allUnsentBytes = 750'000;   // one connection may be behind by that much, but not two
    server::EventLoop loop;
    server::Shares shares(limits);
    server::Listener listener("127.0.0.1", 0);
    backend::Link* latest = nullptr;
    server::SocketServer sockets(loop, shares, listener, server::Certificate::LoadOrCreate(folder), limits,
                                 [&](backend::Link& link, const std::string&) {
                                     latest = &link;
                                     return std::make_unique<TestReceiver>([&](std::string_view message) {
                                         if (message == "fill")
                                             link.Send(std::string(900'000, 'x'), backend::Link::Cause::Client);
                                         if (message == "pause") std::this_thread::sleep_for(300ms);
                                         if (message == "drop the latest") latest->Disconnect("test");
                                         if (message == "stop") loop.Stop();
                                     });
                                 });
    std::jthread thread([&] { loop.Run(); });
    const backend::ServerAddress address{"127.0.0.1", listener.Port()};
    RawSocket first(address), second(address);
    {
        RawSocket behind(address);
        behind.Send("fill");
        std::this_thread::sleep_for(200ms);
        first.Send("pause");
        std::this_thread::sleep_for(100ms);
        second.Send("drop the latest");   // both are handled in one round
        behind.Send("more");
        std::this_thread::sleep_for(500ms);
        EXPECT_TRUE(behind.IsClosed());
    }
    RawSocket next(address);
    next.Send("fill");
    std::this_thread::sleep_for(500ms);
    first.Send("stop");
    thread.join();
    EXPECT_FALSE(next.IsClosed());
    std::filesystem::remove_all(folder);
}
