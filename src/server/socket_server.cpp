#include "server/socket_server.h"

#include <libwebsockets.h>
#include <openssl/ssl.h>
#include <poll.h>
#include <strings.h>
#include <sys/resource.h>
#include <unistd.h>

#include <chrono>
#include <utility>

#include "platform/base/log.h"
#include "server/tls_output.h"

namespace server {

namespace {

constexpr int tickInterval = 10;            // ms
constexpr size_t ticksPerRound = 50;        // in which every socket is checked once; all at once would stall the duels
constexpr int acceptRetryInterval = 1000;   // ms, after running out of descriptors
constexpr int acceptsAtOnce = 8;            // each costs a TLS handshake
constexpr int lateHandshakesPerTick = 2;
constexpr size_t receiveBufferSize = 1024, maxWriteSize = 1 << 30;   // bytes; the library must never split a message
constexpr unsigned handshakeTimeout = 20;                            // s
constexpr rlim_t maxDescriptors = 1 << 18;

void RaiseDescriptorLimit() {
    rlimit limit{};
    getrlimit(RLIMIT_NOFILE, &limit);
    limit.rlim_cur = std::min(limit.rlim_max, maxDescriptors);
    setrlimit(RLIMIT_NOFILE, &limit);
}

bool HasHungUp(int descriptor) {
    pollfd watch{descriptor, POLLRDHUP};
    return poll(&watch, 1, 0) > 0;
}

}   // namespace

double MonotonicSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

class SocketServer::Socket : public backend::Link {
public:
    explicit Socket(SocketServer& server) : server(server) {}

    void Send(std::string_view message) override {
        if (isEnding) return;
        if (unsentBytes > server.limits.unsentBytes) return Disconnect("not reading");
        std::string frame;
        frame.reserve(LWS_PRE + message.size());
        frame.append(LWS_PRE, '\0').append(message);   // the library puts the header in front
        // Waiting until the socket is writable would cost five more system calls.
        if (isOpen && unsent.empty() && SendKeptOutput(lws_get_ssl(socket))) return Write(frame, LWS_WRITE_TEXT);
        unsentBytes += message.size();
        unsent.push_back(std::move(frame));
        if (unsent.size() == 1) lws_callback_on_writable(socket);
    }

    void Disconnect(const char* reason) override {
        if (std::exchange(isEnding, true)) return;
        engine::LogDebug(std::string("disconnecting a client: ") + reason);
        server.disconnected.push_back(this);
    }

    void Check(double now) {
        if (!isOpen || isEnding) return;
        const double silence = now - lastHeard, timeout = receiver->SilenceTimeout();
        if (silence > timeout) return Disconnect("no answer to pings");
        if (messageStart && now - *messageStart > server.limits.messageTimeout) return Disconnect("unfinished message");
        if (!ChargeOverhead(now)) return Disconnect("too many frames");
        if (silence < timeout / 2 || ping != Ping::None) return;
        ping = Ping::Due;
        lws_callback_on_writable(socket);
    }

    static int OnEvent(lws* socket, lws_callback_reasons reason, void* user, void* data, size_t size) {
        // OpenSSL would also accept curves that take ten times as long.
        if (reason == LWS_CALLBACK_OPENSSL_LOAD_EXTRA_SERVER_VERIFY_CERTS)
            return SSL_CTX_set1_groups_list(static_cast<SSL_CTX*>(user), "X25519:P-256") == 1 ? 0 : -1;
        auto* self = socket ? static_cast<Socket*>(lws_get_opaque_user_data(socket)) : nullptr;
        if (!self) return 0;
        switch (reason) {
            // The library would also serve pages, tunnels and HTTP/2, whose streams our limits don't see.
            case LWS_CALLBACK_HTTP:
            case LWS_CALLBACK_RAW_ADOPT: return -1;
            case LWS_CALLBACK_HTTP_CONFIRM_UPGRADE:
                if (strcasecmp(static_cast<const char*>(data), "websocket") != 0) return -1;
                KeepUnsentOutput(lws_get_ssl(socket));
                break;
            case LWS_CALLBACK_ESTABLISHED:
                self->isOpen = true;
                self->Heard();
                break;
            case LWS_CALLBACK_RECEIVE: self->OnData({static_cast<const char*>(data), size}); break;
            case LWS_CALLBACK_RECEIVE_PONG: self->Heard(); break;
            case LWS_CALLBACK_SERVER_WRITEABLE: self->OnWritable(); break;
            case LWS_CALLBACK_CLOSED:
            case LWS_CALLBACK_WSI_DESTROY:   // comes alone if the handshakes never ended
                lws_set_opaque_user_data(socket, nullptr);
                self->server.Remove(*self);
                break;
            default: break;
        }
        return 0;
    }

    lws* socket = nullptr;
    int descriptor = -1;   // until the library has it
    std::unique_ptr<Receiver> receiver;
    std::list<Socket>::iterator position;
    bool isEnding = false;

private:
    enum class Ping { None, Due, Sent };

    void Heard() {
        lastHeard = MonotonicSeconds();
        ping = Ping::None;
    }

    // The library answers pings without telling us, so this counts bytes instead of frames.
    bool ChargeOverhead(double now) {
        const uint64_t received = BIO_number_read(SSL_get_rbio(lws_get_ssl(socket)));
        if (received <= accountedBytes) return true;
        const uint64_t bytes = received - std::exchange(accountedBytes, received);
        return overhead.Take(server.limits.overheadBytes, now, static_cast<double>(bytes));
    }

    void OnData(std::string_view data) {
        if (isEnding) return;
        Heard();
        accountedBytes += data.size();
        const size_t announced = partial.size() + data.size() + lws_remaining_packet_payload(socket);
        if (announced > receiver->MaxMessageSize()) return Disconnect("message too large");
        if (lws_frame_is_binary(socket)) return Disconnect("binary message");
        if (!lws_is_final_fragment(socket)) {
            if (!messageStart) messageStart = lastHeard;
            partial += data;
            return;
        }
        messageStart.reset();
        if (partial.empty()) receiver->OnMessage(data);
        else receiver->OnMessage(std::exchange(partial, {}).append(data));
    }

    // One write for each of these calls, so that no more than one message is kept below us.
    void OnWritable() {
        if (isEnding) return;
        if (!SendKeptOutput(lws_get_ssl(socket))) {
            lws_callback_on_writable(socket);
            return;
        }
        if (ping == Ping::Due) {
            ping = Ping::Sent;
            std::string frame(LWS_PRE + 1, '\0');
            Write(frame, LWS_WRITE_PING);
        } else if (!unsent.empty()) {
            unsentBytes -= unsent.front().size() - LWS_PRE;
            Write(unsent.front(), LWS_WRITE_TEXT);
            unsent.pop_front();
        }
        if (!unsent.empty()) lws_callback_on_writable(socket);
    }

    void Write(std::string& frame, lws_write_protocol kind) {
        if (lws_write(socket, reinterpret_cast<unsigned char*>(&frame[LWS_PRE]), frame.size() - LWS_PRE, kind) < 0)
            return Disconnect("cannot write");
        if (!SendKeptOutput(lws_get_ssl(socket))) lws_callback_on_writable(socket);
    }

    SocketServer& server;
    bool isOpen = false;   // the handshakes are done
    double lastHeard = 0;
    Ping ping = Ping::None;
    std::string partial;
    std::optional<double> messageStart;   // of `partial`
    std::list<std::string> unsent;
    size_t unsentBytes = 0;
    uint64_t accountedBytes = 0;   // received as part of a message, or charged as overhead
    backend::RateLimit overhead;
};

SocketServer::SocketServer(EventLoop& loop, Listener& listener, const Certificate& certificate,
                           const backend::Limits& limits, OnAccept onAccept)
    : loop(loop), listener(listener), limits(limits), onAccept(std::move(onAccept)), accepts(limits.accepts) {
    RaiseDescriptorLimit();
    static const lws_protocols protocols[] = {{.name = "text",
                                               .callback = Socket::OnEvent,
                                               .rx_buffer_size = receiveBufferSize,
                                               .tx_packet_size = maxWriteSize},
                                              {}};
    // We ping by ourselves: the library keeps its timers in a sorted list, which is slow with many sockets.
    static const lws_retry_bo_t noPings{};
    void* loops[] = {loop.Native()};
    lws_context_creation_info info{};
    info.port = CONTEXT_PORT_NO_LISTEN_SERVER;
    info.protocols = protocols;
    info.uid = info.gid = -1;
    info.options = LWS_SERVER_OPTION_LIBUV | LWS_SERVER_OPTION_EXPLICIT_VHOSTS | LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT |
                   LWS_SERVER_OPTION_DISABLE_OS_CA_CERTS | LWS_SERVER_OPTION_UV_NO_SIGSEGV_SIGFPE_SPIN;
    info.timeout_secs = info.timeout_secs_ah_idle = handshakeTimeout;
    info.foreign_loops = loops;
    info.pcontext = &context;
    info.alpn = "http/1.1";
    info.retry_and_idle_policy = &noPings;
    info.ssl_cert_filepath = certificate.file.c_str();
    info.ssl_private_key_filepath = certificate.keyFile.c_str();
    lws_set_log_level(0, nullptr);
    context = lws_create_context(&info);
    if (!context) throw std::runtime_error("cannot start libwebsockets; is libwebsockets-evlib-uv installed?");
    host = lws_create_vhost(context, &info);
    if (!host) {
        Shutdown();
        throw std::runtime_error("cannot use the certificate " + certificate.file);
    }

    setAccepting = loop.OnReadable(listener.Descriptor(), [this] { AcceptWaiting(); });
    loop.Every(acceptRetryInterval, [this] { setAccepting(true); });
    loop.Every(tickInterval, [this] {
        StartLateHandshakes();
        CheckSome();
        CloseDisconnected();
    });
}

SocketServer::~SocketServer() { Shutdown(); }

// On a loop of ours, the library closes its handles first and frees its memory in a second call.
void SocketServer::Shutdown() {
    while (!late.empty()) Remove(*late.front());
    lws_context_destroy(context);
    loop.Drain();
    if (context) lws_context_destroy(context);
}

void SocketServer::AcceptWaiting() {
    for (int count = 0; count < acceptsAtOnce; ++count) {
        std::optional<Listener::Accepted> accepted;
        try {
            accepted = listener.Accept();
        } catch (const std::system_error& error) {
            outages.Report(error.what(), MonotonicSeconds());
            setAccepting(false);
        }
        if (!accepted) return;

        Socket& socket = sockets.emplace_back(*this);
        socket.position = std::prev(sockets.end());
        socket.descriptor = accepted->descriptor;
        socket.receiver = onAccept(socket, accepted->address);
        if (!socket.receiver) Remove(socket);
        else if (accepts.Take(accepted->address, MonotonicSeconds())) StartHandshake(socket);
        else late.push_back(&socket);
    }
}

void SocketServer::StartHandshake(Socket& socket) {
    // If this fails, the library closes the descriptor.
    socket.socket = lws_adopt_socket_vhost(host, std::exchange(socket.descriptor, -1));
    if (socket.socket) lws_set_opaque_user_data(socket.socket, &socket);
    else Remove(socket);
}

// A flood of TLS hellos doesn't wait for its turn, and then costs no handshake.
void SocketServer::StartLateHandshakes() {
    for (int started = 0; !late.empty() && started < lateHandshakesPerTick;) {
        Socket& socket = *late.front();
        late.pop_front();
        if (HasHungUp(socket.descriptor)) {
            Remove(socket);
        } else {
            StartHandshake(socket);
            ++started;
        }
    }
}

void SocketServer::CheckSome() {
    const double now = MonotonicSeconds();
    for (size_t count = (sockets.size() + ticksPerRound - 1) / ticksPerRound; count > 0; --count) {
        sockets.front().Check(now);
        sockets.splice(sockets.end(), sockets, sockets.begin());
    }
}

// Not in Disconnect itself, which may be called from inside the library or the service.
void SocketServer::CloseDisconnected() {
    while (!disconnected.empty()) {
        Socket& socket = *disconnected.back();
        disconnected.pop_back();
        lws* handle = socket.socket;
        if (handle) lws_set_opaque_user_data(handle, nullptr);
        Remove(socket);
        if (handle) lws_set_timeout(handle, PENDING_TIMEOUT_USER_OK, LWS_TO_KILL_SYNC);
    }
}

void SocketServer::Remove(Socket& socket) {
    socket.isEnding = true;
    socket.receiver.reset();
    if (socket.descriptor >= 0) {
        close(socket.descriptor);
        std::erase(late, &socket);
    }
    std::erase(disconnected, &socket);
    sockets.erase(socket.position);
}

}   // namespace server
