/*
 * Tests the buffer behind a TLS connection's output without any TLS: it writes straight to the
 * write BIO, so the same bytes must come out of the socket's other end.
 */
#include "server/tls_output.h"

#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <memory>
#include <string>

TEST(TlsOutput, ArrivesWholeAndInOrderButIsBounded) {
    int ends[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, ends), 0);
    const std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_method()), SSL_CTX_free);
    const std::shared_ptr<SSL> tls(SSL_new(context.get()), SSL_free);
    SSL_set_fd(tls.get(), ends[0]);
    // SSL_set_fd comes first, as it sets the BIO that the test writes to.
    server::KeepUnsentOutput(tls.get());

    std::string sent, received;
    for (int number = 0; sent.size() < 10 << 20; ++number) {
        const std::string piece = std::to_string(number) + std::string(10'000, ' ');
        // Nobody reads yet, so the socket fills up and the rest must be kept, until the bound
        // gives an error.
        if (BIO_write(SSL_get_wbio(tls.get()), piece.data(), static_cast<int>(piece.size())) < 0) break;
        sent += piece;
    }
    EXPECT_GT(sent.size(), 1u << 20) << "the largest message must fit";
    EXPECT_LT(sent.size(), 4u << 20);
    bool isAllSent = false;
    for (char buffer[50'000]; !isAllSent && received.size() < sent.size();) {
        // Reading follows sending, so the last round still empties the socket.
        isAllSent = server::SendKeptOutput(tls.get());
        for (ssize_t size; (size = read(ends[1], buffer, sizeof buffer)) > 0;)
            received.append(buffer, static_cast<size_t>(size));
    }
    EXPECT_TRUE(received == sent);
    close(ends[0]);
    close(ends[1]);
}
