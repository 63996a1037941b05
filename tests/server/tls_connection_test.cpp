/*
 * Runs a server connection against a real OpenSSL client over a socket pair, all in one thread.
 * Neither end may block, so the sockets are nonblocking and the tests give the two ends turns.
 * TlsPair makes the handshake in its constructor but doesn't report whether it succeeded. The
 * tests then look at what comes out at the other end, or at whether the client got through.
 */
#include "server/tls_connection.h"

#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>
#include <functional>

#include "platform/io/files.h"

namespace {

// Both ends of a connection, on one thread.
struct TlsPair {
    explicit TlsPair(const std::function<void(SSL&)>& prepareClient = [](SSL&) {}) {
        const std::string folder = engine::CreateTempFolder();
        const auto context = server::TlsConnection::CreateContext(server::Certificate::LoadOrCreate(folder));
        std::filesystem::remove_all(folder);
        int ends[2];
        if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, ends) != 0) throw std::runtime_error("socketpair");
        server = std::make_unique<server::TlsConnection>(context, ends[0]);
        // SSL_new takes its own reference, so the context may end with the constructor.
        const std::shared_ptr<SSL_CTX> clientContext(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
        client.reset(SSL_new(clientContext.get()), SSL_free);
        // SSL_set_fd leaves closing the descriptor to its caller, hence the destructor.
        SSL_set_fd(client.get(), descriptor = ends[1]);
        // Runs before the first SSL_connect, so it can still change the hello.
        prepareClient(*client);
        std::string nothing;
        // Without input SSL_connect returns at once, and the server gets a turn to read and
        // answer. The limit ends a handshake that never completes.
        for (int step = 0; step < 10 && SSL_connect(client.get()) != 1; ++step) {
            server->Read(nothing);
            server->Send(server->KeptBytes());
        }
        // The client may finish by sending its last message, which the server hasn't read when the
        // loop ends.
        server->Read(nothing);
    }
    ~TlsPair() { close(descriptor); }

    std::unique_ptr<server::TlsConnection> server;
    std::shared_ptr<SSL> client;
    int descriptor;
};

}   // namespace

TEST(TlsConnection, OutputArrivesWholeAndInOrderButIsBounded) {
    TlsPair pair;
    std::string sent, received;
    // The numbers make a lost or swapped piece visible. Nobody reads yet, so Write has to refuse
    // at some point; 10 MB ends the loop if it doesn't.
    for (int number = 0; sent.size() < 10 << 20; ++number) {
        const std::string piece = std::to_string(number) + std::string(10'000, ' ');
        if (!pair.server->Write(piece)) break;
        sent += piece;
    }
    EXPECT_GT(sent.size(), 1u << 20) << "the largest message must fit";
    EXPECT_LT(sent.size(), 4u << 20);
    while (received.size() < sent.size()) {
        pair.server->Send(pair.server->KeptBytes());
        char buffer[50'000];
        int size = 0;
        while ((size = SSL_read(pair.client.get(), buffer, sizeof buffer)) > 0)
            received.append(buffer, static_cast<size_t>(size));
        // Nothing is kept and the client has emptied its socket, so no more can come, even if
        // bytes are missing.
        if (pair.server->KeptBytes() == 0 && size <= 0) break;
    }
    EXPECT_TRUE(sent.starts_with(received));
    EXPECT_GT(received.size() + 20'000, sent.size());
}

// OpenSSL would answer them all in one call, which others would have to wait for.
TEST(TlsConnection, RequestsForNewKeysTakeATurnEach) {
    TlsPair pair;
    constexpr int requests = 200;
    for (int count = 0; count < requests; ++count) {
        // This only schedules the message; SSL_do_handshake sends it, so each round makes a
        // separate one.
        SSL_key_update(pair.client.get(), SSL_KEY_UPDATE_NOT_REQUESTED);   // the system's buffer takes this many
        SSL_do_handshake(pair.client.get());
    }
    // This comes after all the key updates, so its arrival shows that the server got through them.
    SSL_write(pair.client.get(), "x", 1);
    std::string received;
    int turns = 0;
    while (received.empty() && turns < 2 * requests) {
        ASSERT_NE(pair.server->Read(received), server::TlsConnection::Input::End);
        ++turns;
    }
    EXPECT_EQ(received, "x");
    // A server that handled them all in one call would need about one turn, not over 100.
    EXPECT_GT(turns, requests / 2);
}

// OpenSSL takes up to 0.1 s for the lists in a long hello, in one call, and keeps 3 MB of these names.
TEST(TlsConnection, RefusesAHelloThatIsLongerThanAnyGameSends) {
    const TlsPair pair([](SSL& client) {
        STACK_OF(X509_NAME)* names = sk_X509_NAME_new_null();
        while (sk_X509_NAME_num(names) < 16'000) sk_X509_NAME_push(names, X509_NAME_new());
        // The client now owns the names and sends them in its hello: 16,000 empty ones of 4 bytes
        // each make 64,000 bytes.
        SSL_set0_CA_list(&client, names);
    });
    EXPECT_FALSE(SSL_is_init_finished(pair.client.get()));
}
