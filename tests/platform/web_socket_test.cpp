#include "platform/net/web_socket.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <openssl/ssl.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "harness/process.h"
#include "platform/io/files.h"
#include "server/certificate.h"
#include "server/listener.h"
#include "server/web_socket_frames.h"

namespace {

// A server for one client that speaks the protocol by hand.
class HandmadeServer {
public:
    HandmadeServer() {
        const std::string folder = engine::CreateTempFolder();
        const server::Certificate certificate = server::Certificate::LoadOrCreate(folder);
        SSL_CTX_use_certificate_file(context.get(), certificate.file.c_str(), SSL_FILETYPE_PEM);
        SSL_CTX_use_PrivateKey_file(context.get(), certificate.keyFile.c_str(), SSL_FILETYPE_PEM);
        std::filesystem::remove_all(folder);
        tls.reset(SSL_new(context.get()), SSL_free);
    }
    ~HandmadeServer() { close(descriptor); }

    engine::WebSocket::Options Address() const {
        return {.host = "127.0.0.1", .port = listener.Port(), .acceptKey = [](std::string_view) { return true; }};
    }
    // Blocks until the client is connected. Returns false if it isn't.
    bool Accept() {
        std::optional<server::Listener::Accepted> accepted;
        if (!WaitUntil([&] { return (accepted = listener.Accept()).has_value(); })) return false;
        descriptor = accepted->descriptor;
        fcntl(descriptor, F_SETFL, 0);
        SSL_set_fd(tls.get(), descriptor);
        char request[2000] = {};
        if (SSL_accept(tls.get()) != 1 || SSL_read(tls.get(), request, sizeof request - 1) <= 0) return false;
        Send(server::AcceptWebSocket(request).value());
        return true;
    }
    void Send(const std::string& bytes) { SSL_write(tls.get(), bytes.data(), static_cast<int>(bytes.size())); }

    server::Listener listener{"127.0.0.1", 0};
    const std::shared_ptr<SSL_CTX> context{SSL_CTX_new(TLS_server_method()), SSL_CTX_free};
    std::shared_ptr<SSL> tls;
    int descriptor = -1;
};

}   // namespace

// As when a broken line comes back during a duel, which has a connection of its own.
TEST(WebSocket, ConnectsWhileAnotherOneBegins) {
    HandmadeServer slow, other;
    engine::WebSocket first(slow.Address());
    std::this_thread::sleep_for(std::chrono::milliseconds(200));   // it waits for the server's certificate
    engine::WebSocket second(other.Address());
    EXPECT_TRUE(other.Accept());
    EXPECT_TRUE(slow.Accept());
}

// libwebsockets 4.1 spins for ever if it closes a connection with unsent output and still gets input from it.
TEST(WebSocket, CannotBeFrozenByAServerThatReadsNothing) {
    HandmadeServer server;
    // So small that the client's system doesn't take a whole message.
    const int segmentSize = 536, bufferSize = 4096;
    setsockopt(server.listener.Descriptor(), IPPROTO_TCP, TCP_MAXSEG, &segmentSize, sizeof segmentSize);
    setsockopt(server.listener.Descriptor(), SOL_SOCKET, SO_RCVBUF, &bufferSize, sizeof bufferSize);

    engine::WebSocket client(server.Address());
    client.Send(std::string(250'000, 'x'));
    ASSERT_TRUE(server.Accept());
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    server.Send("\x83" + std::string(15'000, ' '));   // a bad opcode
    EXPECT_TRUE(WaitUntil([&] { return client.Failure().has_value(); }, 20));
}

TEST(WebSocket, StillSendsWhileTheServerNeverStopsChangingKeys) {
    HandmadeServer server;
    engine::WebSocket client(server.Address());
    ASSERT_TRUE(server.Accept());

    // Made beforehand, as that takes as long as reading them.
    using std::chrono::steady_clock;
    const auto start = steady_clock::now();
    BIO* const made = BIO_new(BIO_s_mem());
    SSL_set0_wbio(server.tls.get(), made);
    for (int count = 0; count < 30'000; ++count) {
        SSL_key_update(server.tls.get(), SSL_KEY_UPDATE_NOT_REQUESTED);
        SSL_do_handshake(server.tls.get());
    }
    char* changes = nullptr;
    const long size = BIO_get_mem_data(made, &changes);
    const auto sent = steady_clock::now();
    const std::jthread sender([&] { send(server.descriptor, changes, static_cast<size_t>(size), MSG_NOSIGNAL); });
    std::this_thread::sleep_for((sent - start) / 20);
    client.Send("x");
    pollfd answer{server.descriptor, POLLIN};
    EXPECT_EQ(poll(&answer, 1, 20'000), 1);
    EXPECT_LT(steady_clock::now() - sent, (sent - start) / 4) << "the client was busy until the last one";
}
