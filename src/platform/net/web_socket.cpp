#include "platform/net/web_socket.h"

#include <libwebsockets.h>
#include <openssl/ssl.h>

#include <atomic>
#include <chrono>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace engine {

namespace {

using namespace std::chrono_literals;

constexpr auto closingTimeout = 1s;
constexpr size_t maxWaitingBytes = 16 << 20;   // received, but not yet taken
constexpr unsigned maxFileDescriptors = 8;     // the library sizes its tables by this
// A whole TLS record. If the library had read only a part when it closes a connection with unsent output, 4.1 would spin
// for ever.
constexpr unsigned readBufferSize = 16 << 10;

// The library's set-up and clean-up touch global state. Never destroyed, since a thread may outlive main.
std::mutex& libraryMutex = *new std::mutex;

// Shared by all connections, and never freed. The library leaks the one it would make itself if two connections overlap.
SSL_CTX* TlsContext() {
    static SSL_CTX* const shared = [] {
        SSL_CTX* created = SSL_CTX_new(TLS_client_method());
        if (!created) return created;
        SSL_CTX_set_default_verify_paths(created);
        SSL_CTX_clear_mode(created, SSL_MODE_AUTO_RETRY);   // or a read could last for as long as the server likes
        return created;
    }();
    return shared;
}

}   // namespace

class WebSocket::Worker {
public:
    explicit Worker(Options options) : options(std::move(options)) {}

    void Run() {
        if (lws_context* created = CreateContext()) {
            Share(created);
            Connect();
            while (!HasEnded() && lws_service(created, 0) >= 0) {
            }
            Share(nullptr);
            std::lock_guard lock(libraryMutex);
            lws_context_destroy(created);
        }
        Fail("cannot set up TLS");
        isFinished = true;
    }

    // With `mutex` held.
    void Wake() {
        if (context) lws_cancel_service(context);
    }

    // Those of destroyed sockets. Never destroyed, since a thread can be stuck in a name lookup when the program exits.
    static inline std::vector<std::unique_ptr<Worker>>& closing = *new std::vector<std::unique_ptr<Worker>>;
    static void JoinFinished() {
        std::erase_if(closing, [](const auto& worker) { return worker->isFinished.load(); });
    }

    std::mutex mutex;   // for these and `context`
    std::deque<std::string> outgoing, incoming;
    size_t incomingBytes = 0;
    std::optional<std::string> failure;
    bool isClosing = false;

private:
    lws_context* CreateContext() {
        static const lws_protocols protocols[] = {{"text", OnEvent}, {}};
        lws_context_creation_info info{};
        info.port = CONTEXT_PORT_NO_LISTEN;
        info.protocols = protocols;
        info.user = this;
        info.uid = info.gid = -1;
        info.fd_limit_per_thread = maxFileDescriptors;
        info.pt_serv_buf_size = readBufferSize;
        info.http_proxy_address = "";   // or it would send even loopback traffic to $http_proxy
        info.provided_client_ssl_ctx = TlsContext();
        std::lock_guard lock(libraryMutex);
        lws_set_log_level(0, nullptr);
        // Only the first context sets TLS up. Doing it again would fail other connections that are just being made.
        static bool isSetUp = false;
        info.options = LWS_SERVER_OPTION_EXPLICIT_VHOSTS | (isSetUp ? 0 : LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT);
        lws_context* created = lws_create_context(&info);
        if (!created) return nullptr;
        isSetUp = true;
        info.options = LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT;   // here it only allows TLS
        vhost = lws_create_vhost(created, &info);
        return created;
    }

    void Share(lws_context* current) {
        std::lock_guard lock(mutex);
        context = current;
    }

    void Connect() {
        pings.secs_since_valid_ping = static_cast<uint16_t>(options.silenceTimeout / 2);
        pings.secs_since_valid_hangup = static_cast<uint16_t>(options.silenceTimeout);
        lws_client_connect_info info{};
        info.context = context;
        info.vhost = vhost;
        info.address = info.host = options.host.c_str();
        info.port = options.port;
        info.path = "/";
        info.alpn = "http/1.1";
        info.retry_and_idle_policy = &pings;
        info.ssl_connection = LCCSCF_USE_SSL | LCCSCF_HTTP_NO_FOLLOW_REDIRECT;   // the key is checked only later
        if (options.acceptKey)
            info.ssl_connection |= LCCSCF_ALLOW_INSECURE | LCCSCF_ALLOW_SELFSIGNED | LCCSCF_ALLOW_EXPIRED |
                                   LCCSCF_SKIP_SERVER_CERT_HOSTNAME_CHECK;
        if (!lws_client_connect_via_info(&info)) Fail("cannot connect to " + options.host);
    }

    bool HasEnded() {
        std::lock_guard lock(mutex);
        return failure || (isClosing && !socket);
    }

    // Keeps the first reason. Returns what makes the library close the connection.
    int Fail(const std::string& reason) {
        std::lock_guard lock(mutex);
        if (!failure) failure = reason;
        return -1;
    }

    static int OnEvent(lws* socket, lws_callback_reasons reason, void*, void* data, size_t size) {
        auto& self = *static_cast<Worker*>(lws_context_user(lws_get_context(socket)));
        const auto* bytes = static_cast<const char*>(data);
        switch (reason) {
            case LWS_CALLBACK_CLIENT_ESTABLISHED: return self.OnConnected(socket);
            case LWS_CALLBACK_CLIENT_RECEIVE: return self.OnData({bytes, size});
            case LWS_CALLBACK_CLIENT_WRITEABLE: return self.OnWritable();
            case LWS_CALLBACK_EVENT_WAIT_CANCELLED:
                if (self.socket) lws_callback_on_writable(self.socket);
                return 0;
            case LWS_CALLBACK_CLIENT_CONNECTION_ERROR:
                self.Fail("cannot connect to " + self.options.host + (bytes ? std::string(": ") + bytes : ""));
                return 0;
            case LWS_CALLBACK_CLIENT_CLOSED:
                self.socket = nullptr;
                self.Fail("the connection has ended");
                return 0;
            default: return 0;
        }
    }

    int OnConnected(lws* connected) {
        if (options.acceptKey) {
            // The library's result type ends in a buffer that may be extended.
            struct {
                lws_tls_cert_info_results result;
                char more[2048];
            } key{};
            const bool hasKey = lws_tls_peer_cert_info(connected, LWS_TLS_CERT_INFO_OPAQUE_PUBLIC_KEY, &key.result,
                                                       sizeof key.more) == 0;
            if (!hasKey || !options.acceptKey({key.result.ns.name, static_cast<size_t>(key.result.ns.len)}))
                return Fail("the server's fingerprint is not the expected one");
        }
        socket = connected;
        lws_callback_on_writable(socket);
        return 0;
    }

    int OnData(std::string_view data) {
        if (!socket) return -1;
        lws_validity_confirmed(socket);
        partial += data;
        std::unique_lock lock(mutex);
        if (partial.size() > options.maxMessageSize || incomingBytes > maxWaitingBytes) {
            lock.unlock();
            return Fail("the server sends too much");
        }
        if (lws_is_final_fragment(socket)) {
            incomingBytes += partial.size();
            incoming.push_back(std::exchange(partial, {}));
        }
        return 0;
    }

    int OnWritable() {
        std::unique_lock lock(mutex);
        if (!socket) return -1;
        if (outgoing.empty()) {
            if (!isClosing) return 0;
            // Waits for the server's answer, so that the last messages aren't lost in a reset.
            lws_close_reason(socket, LWS_CLOSE_STATUS_NORMAL, nullptr, 0);
            return -1;
        }
        std::string frame = std::string(LWS_PRE, '\0') + outgoing.front();
        outgoing.pop_front();
        lock.unlock();
        if (lws_write(socket, reinterpret_cast<unsigned char*>(&frame[LWS_PRE]), frame.size() - LWS_PRE,
                      LWS_WRITE_TEXT) < 0)
            return -1;
        lws_callback_on_writable(socket);
        return 0;
    }

    const Options options;
    lws_context* context = nullptr;
    lws_vhost* vhost = nullptr;   // the context's only one
    lws* socket = nullptr;        // while it is connected and verified
    lws_retry_bo_t pings{};
    std::string partial;
    std::atomic<bool> isFinished = false;
    std::jthread thread{[this] { Run(); }};
};

WebSocket::WebSocket(Options options) : worker(std::make_unique<Worker>(std::move(options))) {}

WebSocket::~WebSocket() {
    {
        std::lock_guard lock(worker->mutex);
        worker->isClosing = true;
        worker->Wake();
    }
    Worker::closing.push_back(std::move(worker));
    Worker::JoinFinished();
}

void WebSocket::Send(std::string message) {
    std::lock_guard lock(worker->mutex);
    worker->outgoing.push_back(std::move(message));
    worker->Wake();
}

std::optional<std::string> WebSocket::Receive() {
    std::lock_guard lock(worker->mutex);
    if (worker->incoming.empty()) return {};
    std::string message = std::move(worker->incoming.front());
    worker->incoming.pop_front();
    worker->incomingBytes -= message.size();
    return message;
}

std::optional<std::string> WebSocket::Failure() const {
    std::lock_guard lock(worker->mutex);
    return worker->incoming.empty() ? worker->failure : std::nullopt;
}

void WebSocket::FinishClosing() {
    const auto deadline = std::chrono::steady_clock::now() + closingTimeout;
    while (!Worker::closing.empty() && std::chrono::steady_clock::now() < deadline) {
        std::this_thread::sleep_for(1ms);
        Worker::JoinFinished();
    }
}

}   // namespace engine
