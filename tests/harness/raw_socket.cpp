/*
 * Speaks TCP, TLS and WebSocket by hand, so that a test controls every byte it sends. The
 * constructor climbs these layers up to the requested stage; the handshakes block, and later calls
 * poll with a time limit. ReadMore decrypts into `received`, from which Receive cuts whole frames,
 * and Response and LogIn build on that. Apart from IsClosed and Descriptor, the methods of an
 * object need at least the TLS stage.
 */
#include "harness/raw_socket.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/tcp.h>
#include <openssl/err.h>
#include <openssl/ssl.h>
#include <poll.h>

#include <csignal>

#include "backend/secrets.h"

namespace {

constexpr double timeout = 60;   // s
constexpr uint8_t finalBit = 0x80, maskBit = 0x80, opcodeBits = 0x0F;
constexpr size_t twoByteLength = 126, eightByteLength = 127;

SSL_CTX* TlsContext() {
    static SSL_CTX* const context = [] {
        // Writing to a connection that the server has closed would otherwise end the whole test
        // program.
        std::signal(SIGPIPE, SIG_IGN);
        SSL_CTX* created = SSL_CTX_new(TLS_client_method());
        // Idle connections give their buffers back, which matters when a test holds very many.
        SSL_CTX_set_mode(created, SSL_MODE_RELEASE_BUFFERS);
        return created;
    }();
    return context;
}

}   // namespace

RawSocket::RawSocket(const backend::ServerAddress& server, Stage stage, int household)
    : descriptor(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)), tls(nullptr, SSL_free) {
    const sockaddr_in own{.sin_family = AF_INET,
                          .sin_addr = {htonl(INADDR_LOOPBACK + static_cast<uint32_t>(household))}};
    // Connecting chooses the port, as it can reuse those of ended connections to other servers. Else a test that floods
    // its server could run only 140 times a minute.
    const int on = 1;
    setsockopt(descriptor, IPPROTO_IP, IP_BIND_ADDRESS_NO_PORT, &on, sizeof on);
    // Household 0 keeps the system's choice of address. Household 3 gets the address three above
    // the usual loopback one.
    if (household) bind(descriptor, reinterpret_cast<const sockaddr*>(&own), sizeof own);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(server.port))};
    inet_pton(AF_INET, server.host.c_str(), &address.sin_addr);
    // The loopback test comes first, so that nothing ever connects to another machine.
    if (!server.IsLoopback() || connect(descriptor, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0)
        throw std::runtime_error("cannot connect to " + server.Text());
    setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    const timeval handshakeTimeout{static_cast<time_t>(timeout), 0};   // or a frozen server would freeze the test too
    setsockopt(descriptor, SOL_SOCKET, SO_RCVTIMEO, &handshakeTimeout, sizeof handshakeTimeout);
    if (stage == Stage::Tcp) return;

    tls.reset(SSL_new(TlsContext()));
    SSL_set_fd(tls.get(), descriptor);
    // After a failed handshake, this makes IsClosed return true, while the descriptor stays valid
    // for the destructor.
    if (SSL_connect(tls.get()) != 1) shutdown(descriptor, SHUT_RDWR);
    // From here on OpenSSL returns instead of blocking, and Wait applies the caller's time limit.
    fcntl(descriptor, F_SETFL, O_NONBLOCK);
    if (stage == Stage::Tls) return;

    SendBytes(
        "GET / HTTP/1.1\r\nHost: test\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
        "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\nSec-WebSocket-Version: 13\r\n\r\n");
    // Reads up to the blank line that ends the HTTP header. The reply itself isn't examined.
    while (!received.ends_with("\r\n\r\n") && ReadMore(timeout)) {
    }
    received.clear();
}

RawSocket::~RawSocket() { close(descriptor); }

std::string RawSocket::Frame(std::string_view payload, Opcode opcode, bool isFinal) {
    const size_t size = payload.size();
    // A payload of 125 bytes fits its length into the second byte. One of 300 bytes puts 126
    // there, followed by 0x01 and 0x2C.
    const int lengthBytes = size < twoByteLength ? 0 : size <= UINT16_MAX ? 2 : 8;
    std::string frame(1, static_cast<char>(opcode | (isFinal ? finalBit : 0)));
    frame += static_cast<char>(maskBit | (lengthBytes == 0   ? size
                                          : lengthBytes == 2 ? twoByteLength
                                                             : eightByteLength));
    for (int byte = lengthBytes - 1; byte >= 0; --byte) frame += static_cast<char>(size >> (8 * byte));
    // The protocol demands a mask from clients, but any value will do, and a fixed one keeps
    // frames reproducible.
    const char mask[] = {0x12, 0x34, 0x56, 0x78};
    frame.append(mask, sizeof mask);
    for (size_t index = 0; index < size; ++index)
        frame += static_cast<char>(payload[index] ^ mask[index % sizeof mask]);
    return frame;
}

bool RawSocket::Wait(short event, double seconds) const {
    pollfd watch{descriptor, event};
    // Errors and hang-ups also end the wait with true, so the caller has to try its operation
    // again to learn the outcome.
    return poll(&watch, 1, static_cast<int>(seconds * 1000)) > 0;
}

bool RawSocket::IsClosed() const { return Wait(POLLRDHUP, 0); }

bool RawSocket::SendBytes(std::string_view bytes, double seconds) {
    for (;;) {
        // SSL_get_error also looks at the thread's error queue, where an old entry would distort
        // the answer.
        ERR_clear_error();
        const int result = SSL_write(tls.get(), bytes.data(), static_cast<int>(bytes.size()));
        // A broken connection also returns true; false means only that the server stopped taking
        // data. After a wait the loop repeats the same write, as OpenSSL requires.
        if (SSL_get_error(tls.get(), result) != SSL_ERROR_WANT_WRITE) return true;
        if (!Wait(POLLOUT, seconds)) return false;
    }
}

void RawSocket::RequestNewKeys(int count) {
    while (count-- > 0) {
        // Fails unless the connection uses TLS 1.3. The handshake call below sends the request.
        if (SSL_key_update(tls.get(), SSL_KEY_UPDATE_REQUESTED) != 1) return;
        while (SSL_do_handshake(tls.get()) != 1) {
            if (IsClosed() || !Wait(POLLOUT, timeout)) return;
        }
    }
}

bool RawSocket::ReadMore(double seconds) {
    char buffer[16 << 10];
    for (;;) {
        ERR_clear_error();
        // Reads before it waits, since OpenSSL may hold decrypted bytes that poll can't see. With
        // 0 seconds it takes only what is already there.
        const int size = SSL_read(tls.get(), buffer, sizeof buffer);
        if (size > 0) {
            received.append(buffer, static_cast<size_t>(size));
            return true;
        }
        if (SSL_get_error(tls.get(), size) != SSL_ERROR_WANT_READ || seconds == 0 || !Wait(POLLIN, seconds))
            return false;
    }
}

std::optional<std::string> RawSocket::Receive(double seconds) {
    // The time limit applies to each wait for more bytes, not to the whole message.
    auto have = [&](size_t size) {
        while (received.size() < size) {
            if (!ReadMore(seconds)) return false;
        }
        return true;
    };
    while (have(2)) {
        size_t size = static_cast<uint8_t>(received[1]);
        const size_t header = 2 + (size == twoByteLength ? 2 : size == eightByteLength ? 8 : 0);
        if (!have(header)) break;
        if (header > 2) size = 0;
        // The length has its highest byte first: 0x01 and 0x2C give 1 * 256 + 44 = 300. Frames
        // from a server have no mask, so the payload follows directly.
        for (size_t byte = 2; byte < header; ++byte) size = size << 8 | static_cast<uint8_t>(received[byte]);
        // Nothing has been removed yet, so after a timeout the next call resumes with the partial
        // frame.
        if (!have(header + size)) break;

        const int opcode = received[0] & opcodeBits;
        std::string payload = received.substr(header, size);
        received.erase(0, header + size);
        if (opcode == Text) return payload;
        if (opcode == Ping) SendBytes(Frame(payload, Pong));
    }
    return {};
}

Json RawSocket::Response() {
    while (std::optional<std::string> text = Receive()) {
        if (Json message = Json::Parse(*text); !message.Has("event")) return message;
    }
    return {};
}

std::string RawSocket::LogIn(const std::string& key, bool isDuel) {
    // The service's answer to the greeting is read here, or the login would take it for its own.
    Call(protocol::Hello{protocol::version, "", isDuel});
    return Call(protocol::DeviceLogin{key.empty() ? backend::NewSecret() : key, true})["result"]["profile"]["id"]
        .AsString();
}
