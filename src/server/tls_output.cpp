#include "server/tls_output.h"

#include <openssl/ssl.h>
#include <sys/socket.h>

#include <cerrno>
#include <string>

namespace server {

namespace {

// Bytes; more than any message. TLS answers each request for new keys, and a client that reads nothing could send them
// for ever.
constexpr size_t maxKept = 2 << 20;

// What is behind the connection's BIO, which owns it.
class Output {
public:
    explicit Output(int descriptor) : descriptor(descriptor) {}

    static Output& Of(BIO* bio) { return *static_cast<Output*>(BIO_get_data(bio)); }

    // Returns false if the connection is broken, or if too much is kept.
    bool Write(std::string_view data) {
        if (!SendKept() || kept.size() > maxKept) return false;
        if (kept.empty() && !Send(data)) return false;
        kept.append(data);
        return true;
    }

    bool SendKept() {
        std::string_view rest = kept;
        if (rest.empty()) return true;
        if (!Send(rest)) return false;
        kept.erase(0, kept.size() - rest.size());
        if (kept.empty()) kept.shrink_to_fit();
        return true;
    }

    bool IsEmpty() const { return kept.empty(); }

private:
    // Removes from `data` what the socket has taken.
    bool Send(std::string_view& data) const {
        const ssize_t sent = send(descriptor, data.data(), data.size(), MSG_NOSIGNAL);
        if (sent < 0) return errno == EAGAIN || errno == EINTR;
        data.remove_prefix(static_cast<size_t>(sent));
        return true;
    }

    const int descriptor;
    std::string kept;
};

const BIO_METHOD* OutputMethod() {
    static const BIO_METHOD* const method = [] {
        BIO_METHOD* created = BIO_meth_new(BIO_get_new_index() | BIO_TYPE_SOURCE_SINK, "kept output");
        BIO_meth_set_write(created, [](BIO* bio, const char* data, int size) {
            return Output::Of(bio).Write({data, static_cast<size_t>(size)}) ? size : -1;
        });
        // TLS flushes after a handshake message, and would wait if that failed.
        BIO_meth_set_ctrl(created, [](BIO*, int command, long, void*) -> long { return command == BIO_CTRL_FLUSH; });
        BIO_meth_set_destroy(created, [](BIO* bio) {
            delete &Output::Of(bio);
            return 1;
        });
        return created;
    }();
    return method;
}

}   // namespace

void KeepUnsentOutput(SSL* tls) {
    BIO* bio = BIO_new(OutputMethod());
    BIO_set_data(bio, new Output(SSL_get_fd(tls)));
    BIO_set_init(bio, 1);
    SSL_set0_wbio(tls, bio);
}

bool SendKeptOutput(SSL* tls) {
    Output& output = Output::Of(SSL_get_wbio(tls));
    return output.SendKept() && output.IsEmpty();
}

}   // namespace server
