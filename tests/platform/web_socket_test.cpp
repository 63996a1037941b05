#include "platform/net/web_socket.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <openssl/evp.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "harness/process.h"
#include "platform/io/files.h"
#include "server/certificate.h"
#include "server/listener.h"

namespace {

// As RFC 6455 wants it, which clients check.
std::string SwitchingProtocols(const std::string& request) {
    const std::string name = "Sec-WebSocket-Key: ";
    const size_t start = request.find(name) + name.size();
    const std::string key = request.substr(start, request.find('\r', start) - start);
    const std::string text = key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    unsigned char hash[EVP_MAX_MD_SIZE], accept[2 * EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(text.data(), text.size(), hash, &size, EVP_sha1(), nullptr);
    EVP_EncodeBlock(accept, hash, static_cast<int>(size));
    return "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: " +
           std::string(reinterpret_cast<char*>(accept)) + "\r\n\r\n";
}

}   // namespace

// libwebsockets 4.1 spins for ever if it closes a connection with unsent output and still gets input from it.
TEST(WebSocket, CannotBeFrozenByAServerThatReadsNothing) {
    const std::string folder = engine::CreateTempFolder();
    const server::Certificate certificate = server::Certificate::LoadOrCreate(folder);
    const std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    SSL_CTX_use_certificate_file(context.get(), certificate.file.c_str(), SSL_FILETYPE_PEM);
    SSL_CTX_use_PrivateKey_file(context.get(), certificate.keyFile.c_str(), SSL_FILETYPE_PEM);
    std::filesystem::remove_all(folder);
    server::Listener listener("127.0.0.1", 0);
    // So small that the client's system doesn't take a whole message.
    const int segmentSize = 536, bufferSize = 4096;
    setsockopt(listener.Descriptor(), IPPROTO_TCP, TCP_MAXSEG, &segmentSize, sizeof segmentSize);
    setsockopt(listener.Descriptor(), SOL_SOCKET, SO_RCVBUF, &bufferSize, sizeof bufferSize);

    engine::WebSocket client(
        {.host = "127.0.0.1", .port = listener.Port(), .acceptKey = [](std::string_view) { return true; }});
    client.Send(std::string(250'000, 'x'));
    std::optional<server::Listener::Accepted> accepted;
    ASSERT_TRUE(WaitUntil([&] { return (accepted = listener.Accept()).has_value(); }));
    const int descriptor = accepted->descriptor;
    fcntl(descriptor, F_SETFL, 0);   // blocking
    const std::shared_ptr<SSL> tls(SSL_new(context.get()), SSL_free);
    SSL_set_fd(tls.get(), descriptor);
    ASSERT_EQ(SSL_accept(tls.get()), 1);
    auto send = [&](const std::string& bytes) { SSL_write(tls.get(), bytes.data(), static_cast<int>(bytes.size())); };
    char request[2000] = {};
    ASSERT_GT(SSL_read(tls.get(), request, sizeof request - 1), 0);
    send(SwitchingProtocols(request));
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    send("\x83" + std::string(15'000, ' '));   // a bad opcode
    EXPECT_TRUE(WaitUntil([&] { return client.Failure().has_value(); }, 20));
    close(descriptor);
}
