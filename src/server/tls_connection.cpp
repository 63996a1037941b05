#include "server/tls_connection.h"

#include <linux/sockios.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <openssl/err.h>
#include <openssl/ssl.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <stdexcept>

namespace server {

namespace {

// Bytes; a whole record. OpenSSL goes on for as long as there is input that isn't data, such as requests for new keys.
constexpr size_t maxInputAtOnce = 17 << 10;
constexpr size_t maxRecord = 16 << 10;
// Bytes; a game sends 2 KB at most. OpenSSL compares a hello's lists with each other in one call, and keeps some of them.
constexpr size_t maxHandshake = 4 << 10;
// Bytes; about a packet. The system takes one such part while the client takes no more, so that little is left to go out
// all at once when the client does.
constexpr size_t sentPart = 1400;
// Bytes; more than any message. TLS answers each request for new keys, and a client that reads nothing could send them
// for ever.
constexpr size_t maxKept = 2 << 20;
constexpr int vainTries = 3;   // to send something, until the client counts as gone; the system takes 2 s for them

}   // namespace

// What OpenSSL reads from and writes to.
class TlsConnection::Transport {
public:
    explicit Transport(int descriptor) : descriptor(descriptor) {}
    // The system would go on sending after the end, and keep what a client doesn't read for as long as that client likes.
    ~Transport() {
        const linger discard{1, 0};
        const unsigned timeout = 10'000;   // ms
        if (kept.empty()) setsockopt(descriptor, IPPROTO_TCP, TCP_USER_TIMEOUT, &timeout, sizeof timeout);
        else setsockopt(descriptor, SOL_SOCKET, SO_LINGER, &discard, sizeof discard);
        close(descriptor);
    }

    BIO* CreateBio() {
        static const BIO_METHOD* const method = [] {
            BIO_METHOD* created = BIO_meth_new(BIO_get_new_index() | BIO_TYPE_SOURCE_SINK, "transport");
            BIO_meth_set_read(created, [](BIO* bio, char* data, int size) {
                BIO_clear_retry_flags(bio);
                const ssize_t received = Of(bio).Receive(data, static_cast<size_t>(size));
                if (received < 0 && errno == EAGAIN) BIO_set_retry_read(bio);
                return static_cast<int>(received);
            });
            BIO_meth_set_write(created, [](BIO* bio, const char* data, int size) {
                BIO_clear_retry_flags(bio);
                return Of(bio).Keep({data, static_cast<size_t>(size)}) ? size : -1;
            });
            // TLS flushes after a handshake message.
            BIO_meth_set_ctrl(created,
                              [](BIO*, int command, long, void*) -> long { return command == BIO_CTRL_FLUSH; });
            return created;
        }();
        BIO* bio = BIO_new(method);
        BIO_set_data(bio, this);
        BIO_set_init(bio, 1);
        return bio;
    }

    void AllowInput() { inputLeft = maxInputAtOnce; }
    bool HasInputLeft() const { return inputLeft > 0; }

    size_t Send(size_t size) {
        const std::string_view output = std::string_view(kept).substr(0, size);
        size_t total = 0;
        while (total < output.size()) {
            const std::string_view part = output.substr(total, sentPart);
            const ssize_t sent = send(descriptor, part.data(), part.size(), MSG_NOSIGNAL);
            if (sent < 0 && errno != EAGAIN && errno != EINTR) {
                kept = {};   // what has arrived can still be read, and then the end
                return 0;
            }
            if (sent < 0) break;
            total += static_cast<size_t>(sent);
        }
        kept.erase(0, total);
        if (kept.empty()) kept.shrink_to_fit();
        return total;
    }

    size_t KeptBytes() const { return kept.size(); }

    bool HasDelivered() const {
        int unconfirmed = 0;   // bytes
        ioctl(descriptor, SIOCOUTQ, &unconfirmed);
        tcp_info info{};
        socklen_t size = sizeof info;
        getsockopt(descriptor, IPPROTO_TCP, TCP_INFO, &info, &size);
        return unconfirmed == 0 || info.tcpi_state == TCP_CLOSE || info.tcpi_backoff >= vainTries;
    }

private:
    static Transport& Of(BIO* bio) { return *static_cast<Transport*>(BIO_get_data(bio)); }

    ssize_t Receive(char* data, size_t size) {
        if (inputLeft == 0) {
            errno = EAGAIN;
            return -1;
        }
        const ssize_t received = recv(descriptor, data, std::min(size, inputLeft), 0);
        if (received > 0) inputLeft -= static_cast<size_t>(received);
        return received;
    }

    bool Keep(std::string_view data) {
        if (kept.size() > maxKept) return false;
        kept.append(data);
        return true;
    }

    const int descriptor;
    size_t inputLeft = maxHandshake;
    std::string kept;
};

TlsConnection::Context TlsConnection::CreateContext(const Certificate& certificate) {
    Context context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    SSL_CTX* created = context.get();
    if (!created || SSL_CTX_use_certificate_chain_file(created, certificate.file.c_str()) != 1 ||
        SSL_CTX_use_PrivateKey_file(created, certificate.keyFile.c_str(), SSL_FILETYPE_PEM) != 1 ||
        SSL_CTX_set1_groups_list(created, "X25519:P-256") != 1)   // others take ten times as long
        throw std::runtime_error("cannot use the certificate " + certificate.file);
    SSL_CTX_set_min_proto_version(created, TLS1_2_VERSION);
    SSL_CTX_set_mode(created, SSL_MODE_RELEASE_BUFFERS);
    SSL_CTX_clear_mode(created, SSL_MODE_AUTO_RETRY);
    // Games never resume a session.
    SSL_CTX_set_session_cache_mode(created, SSL_SESS_CACHE_OFF);
    SSL_CTX_set_options(created, SSL_OP_NO_TICKET);
    SSL_CTX_set_num_tickets(created, 0);
    return context;
}

TlsConnection::TlsConnection(Context context, int descriptor)
    : context(std::move(context)), transport(std::make_unique<Transport>(descriptor)), tls(nullptr, SSL_free) {}

// Tells the client that nothing was cut off.
TlsConnection::~TlsConnection() {
    if (tls && SSL_is_init_finished(tls.get()) && KeptBytes() == 0) {
        SSL_shutdown(tls.get());
        Send(KeptBytes());
    }
    ERR_clear_error();
}

TlsConnection::Input TlsConnection::Read(std::string& data) {
    if (!tls) {
        tls.reset(SSL_new(context.get()));
        if (!tls) return Input::End;
        BIO* bio = transport->CreateBio();
        SSL_set_bio(tls.get(), bio, bio);
        SSL_set_accept_state(tls.get());
    }
    char record[maxRecord];
    if (SSL_is_init_finished(tls.get())) transport->AllowInput();
    else if (!transport->HasInputLeft()) return Input::End;
    ERR_clear_error();
    const int size = SSL_read(tls.get(), record, sizeof record);
    if (size <= 0) return SSL_get_error(tls.get(), size) == SSL_ERROR_WANT_READ ? Input::Nothing : Input::End;
    data.append(record, static_cast<size_t>(size));
    return Input::Data;
}

bool TlsConnection::Write(std::string_view data) {
    ERR_clear_error();
    return SSL_write(tls.get(), data.data(), static_cast<int>(data.size())) > 0;
}

size_t TlsConnection::Send(size_t size) { return transport->Send(size); }

size_t TlsConnection::KeptBytes() const { return transport->KeptBytes(); }

bool TlsConnection::HasDelivered() const { return transport->HasDelivered(); }

}   // namespace server
