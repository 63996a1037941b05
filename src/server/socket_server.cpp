#include "server/socket_server.h"

#include <poll.h>
#include <sys/resource.h>
#include <sys/socket.h>

#include <algorithm>
#include <utility>

#include "platform/base/log.h"
#include "server/web_socket_frames.h"

namespace server {

namespace {

constexpr int tickInterval = 10;            // ms
constexpr size_t ticksPerRound = 50;        // in which every socket is checked once; all at once would stall the duels
constexpr int acceptRetryInterval = 1000;   // ms, after running out of descriptors
constexpr int acceptsAtOnce = 64;
constexpr double handshakeTimeout = 20;      // s
constexpr size_t maxRequestSize = 8 << 10;   // bytes, of the HTTP request
constexpr double finishTime = 10;            // s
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

class SocketServer::Socket : public backend::Link {
public:
    Socket(SocketServer& server, const Listener::Accepted& accepted)
        : address(accepted.address),
          server(server),
          descriptor(accepted.descriptor),
          tls(server.tls, descriptor),
          watch(server.loop, descriptor, [this] { OnReady(); }) {}

    void Start(std::unique_ptr<Receiver> created) {
        receiver = std::move(created);
        if (receiver) UpdateWatch();
        else Disconnect("too many connections");
    }

    void Send(std::string_view message, Cause cause) override {
        if (cause == Cause::Client) server.shares.ChargeOutput(address, message.size());
        Write(Opcode::Text, message);
    }

    void Disconnect(const char* reason) override {
        if (std::exchange(isEnding, true)) return;
        engine::LogDebug(std::string("disconnecting a client: ") + reason);
        UpdateWatch();
        server.CountKept(*this, 0);
        server.ended.push_back(this);
    }

    void Resume() override {
        StartTimeouts();
        GoOn();
    }

    // After its address had no share left.
    void EndWait() {
        isWaiting = false;
        StartTimeouts();
        // A flood of TLS hellos doesn't wait for its turn, and then costs no handshake.
        if (!isOpen && HasHungUp(descriptor)) Disconnect("the client has left");
        else TakeTurn();
    }

    // What has already arrived can still be read.
    void EndInput() const { shutdown(descriptor, SHUT_RD); }

    void Check(double now) {
        if (isEnding) return;
        if (behindSince && now - *behindSince > server.limits.unsentTimeout) return Disconnect("not reading");
        if (isWaiting || receiver->IsBusy()) return;
        const double silence = now - lastHeard, timeout = isOpen ? receiver->SilenceTimeout() : handshakeTimeout;
        if (silence > timeout) return Disconnect(isOpen ? "no answer to pings" : "no handshake");
        if (messageStart && now - *messageStart > server.limits.messageTimeout) return Disconnect("unfinished message");
        if (isOpen && silence > timeout / 2 && !std::exchange(isPinged, true)) Write(Opcode::Ping, "");
    }

    const std::string address;
    std::unique_ptr<Receiver> receiver;
    std::list<Socket>::iterator position;
    size_t keptBytes = 0;   // sent, but not yet taken by the system

private:
    void OnReady() {
        if (isEnding) return;   // another event of the same turn has ended it
        if (!tls.SendKept()) return Disconnect("cannot write");
        CountKept();
        if (isClosing && keptBytes == 0) return Disconnect("the client has left");
        if (isClosing || isWaiting || receiver->IsBusy()) return;
        if (server.shares.HasLeft(address)) TakeTurn();
        else Wait();
    }

    // Anew, since the client couldn't be heard for a while.
    void StartTimeouts() {
        lastHeard = MonotonicSeconds();
        if (messageStart) messageStart = lastHeard;
    }

    void Wait() {
        isWaiting = true;
        server.waiting.push_back(this);
        UpdateWatch();
    }

    // Handles what has arrived, but takes in one TLS record at most, so that others needn't wait long.
    void TakeTurn() {
        double start = MonotonicSeconds();
        const TlsConnection::Input input = hasFrames ? TlsConnection::Input::Data : tls.Read(received);
        if (input == TlsConnection::Input::End) Disconnect("the client has left");
        else if (input == TlsConnection::Input::Data) isOpen ? HandleFrames(start) : HandleRequest();
        server.shares.ChargeTime(address, start);
        GoOn();
    }

    // Frames that were left come next as soon as the socket is writable, which is at once unless the client reads slowly.
    void GoOn() {
        if (hasFrames && keptBytes > 0 && !isEnding && !isClosing && !receiver->IsBusy()) Wait();
        else UpdateWatch();
    }

    // HTTP. No client sends frames before the answer.
    void HandleRequest() {
        if (!received.ends_with("\r\n\r\n")) {
            if (received.size() > maxRequestSize) Disconnect("the request is too large");
            return;
        }
        const std::optional<std::string> answer = AcceptWebSocket(std::exchange(received, {}));
        if (!answer) return Disconnect("not a WebSocket client");
        isOpen = true;
        lastHeard = MonotonicSeconds();
        if (!tls.Write(*answer)) Disconnect("cannot write");
    }

    void HandleFrames(double& start) {
        size_t handled = 0;
        std::optional<FrameHeader> header;
        while ((header = NextFrame(handled)) && !receiver->IsBusy() && server.shares.HasLeft(address)) {
            HandleFrame(*header, Unmask(&received[handled], *header));
            handled += header->size + header->payloadSize;
            server.shares.ChargeTime(address, start);
        }
        hasFrames = header.has_value();
        received.erase(0, handled);
        if (received.empty()) received.shrink_to_fit();
        if (received.empty() && !isFragmented) messageStart.reset();
        else if (!messageStart) messageStart = start;
    }

    // Null if it isn't complete.
    std::optional<FrameHeader> NextFrame(size_t offset) {
        if (isEnding || isClosing) return {};
        const std::string_view rest = std::string_view(received).substr(offset);
        try {
            const std::optional<FrameHeader> header = FrameHeader::Read(rest);
            const size_t maxSize = receiver->MaxMessageSize();
            if (header && (header->payloadSize > maxSize || header->payloadSize + message.size() > maxSize))
                Disconnect("message too large");
            else if (header && header->size + header->payloadSize <= rest.size()) return header;
        } catch (const std::invalid_argument& error) {
            Disconnect(error.what());
        }
        return {};
    }

    void HandleFrame(const FrameHeader& header, std::string_view payload) {
        lastHeard = MonotonicSeconds();
        isPinged = false;
        switch (header.opcode) {
            case Opcode::Ping: return Write(Opcode::Pong, payload);
            case Opcode::Pong: return;
            case Opcode::Close:
                Write(Opcode::Close, payload);
                isClosing = true;
                if (keptBytes == 0) Disconnect("the client has left");
                return;
            case Opcode::Binary: return Disconnect("binary message");
            case Opcode::Text:
            case Opcode::Continuation: break;
        }
        if (isFragmented != (header.opcode == Opcode::Continuation)) return Disconnect("malformed frame");
        isFragmented = !header.isFinal;
        if (isFragmented) {
            message += payload;
            return;
        }
        messageStart.reset();
        if (message.empty()) receiver->OnMessage(payload);
        else receiver->OnMessage(std::exchange(message, {}).append(payload));
    }

    void Write(Opcode opcode, std::string_view payload) {
        if (isEnding || isClosing) return;
        if (keptBytes > server.limits.unsentBytes) return Disconnect("not reading");
        if (!tls.Write(WriteFrame(opcode, payload))) return Disconnect("cannot write");
        CountKept();
    }

    void CountKept() {
        const size_t bytes = tls.KeptBytes();
        if (bytes == keptBytes) return;
        if (bytes == 0) behindSince.reset();
        else if (!behindSince) behindSince = MonotonicSeconds();
        server.CountKept(*this, bytes);
        UpdateWatch();
    }

    void UpdateWatch() {
        const bool takesInput = !isEnding && !isClosing && !isWaiting && !receiver->IsBusy();
        watch.WaitFor(takesInput, !isEnding && (keptBytes > 0 || (takesInput && hasFrames)));
    }

    SocketServer& server;
    const int descriptor;
    TlsConnection tls;
    EventLoop::Watch watch;
    bool isOpen = false;      // the handshakes are done
    bool isWaiting = false;   // until a tick that finds a share of its address left
    bool isClosing = false;   // ends when the client has got everything
    bool isEnding = false;
    std::string received;     // frames, the last one incomplete
    bool hasFrames = false;   // `received` has complete ones
    std::string message;      // its fragments so far
    bool isFragmented = false;
    std::optional<double> messageStart;   // of an unfinished message
    std::optional<double> behindSince;    // while there are kept bytes
    double lastHeard = MonotonicSeconds();
    bool isPinged = false;   // since then
};

SocketServer::SocketServer(EventLoop& loop, Shares& shares, Listener& listener, const Certificate& certificate,
                           const backend::Limits& limits, OnAccept onAccept)
    : loop(loop),
      shares(shares),
      listener(listener),
      tls(TlsConnection::CreateContext(certificate)),
      limits(limits),
      onAccept(std::move(onAccept)),
      acceptor(loop, listener.Descriptor(), [this] { AcceptWaiting(); }) {
    RaiseDescriptorLimit();
    loop.Every(acceptRetryInterval, [this] { acceptor.WaitFor(!finishUntil); });
    loop.Every(tickInterval, [this] {
        ResumeWaiting();
        CheckSome();
        RemoveEnded();
        if (finishUntil && (sockets.empty() || MonotonicSeconds() > *finishUntil)) this->loop.Stop();
    });
}

SocketServer::~SocketServer() {
    for (Socket& socket : sockets) socket.Disconnect("the server has stopped");
    RemoveEnded();
}

void SocketServer::Finish() {
    if (finishUntil) return loop.Stop();
    finishUntil = MonotonicSeconds() + finishTime;
    acceptor.WaitFor(false);
    for (const Socket& socket : sockets) socket.EndInput();
}

void SocketServer::AcceptWaiting() {
    for (int count = 0; count < acceptsAtOnce; ++count) {
        double start = MonotonicSeconds();
        std::optional<Listener::Accepted> accepted;
        try {
            accepted = listener.Accept();
        } catch (const std::system_error& error) {
            outages.Report(error.what(), start);
            acceptor.WaitFor(false);
        }
        if (!accepted) return;
        Socket& socket = sockets.emplace_back(*this, *accepted);
        socket.position = std::prev(sockets.end());
        socket.Start(onAccept(socket, accepted->address));
        shares.ChargeTime(accepted->address, start);
    }
}

// Whoever has to wait again moves to the back.
void SocketServer::ResumeWaiting() {
    auto next = waiting.begin();
    for (size_t count = waiting.size(); count > 0; --count) {
        Socket& socket = **next;
        if (shares.HasLeft(socket.address)) {
            next = waiting.erase(next);
            socket.EndWait();
        } else {
            ++next;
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

// Ending one may end others.
void SocketServer::RemoveEnded() {
    while (!ended.empty()) {
        Socket& socket = *ended.back();
        ended.pop_back();
        std::erase(waiting, &socket);
        socket.receiver.reset();
        sockets.erase(socket.position);
    }
}

// All connections from one address have to keep up with what they are sent. The worst one pays.
void SocketServer::CountKept(Socket& socket, size_t bytes) {
    if (bytes == socket.keptBytes) return;
    size_t& ofAddress = keptBytes[socket.address];
    ofAddress += bytes - std::exchange(socket.keptBytes, bytes);
    if (ofAddress == 0) {
        keptBytes.erase(socket.address);
        return;
    }
    if (ofAddress <= limits.allUnsentBytes) return;
    Socket* worst = &socket;
    for (Socket& each : sockets) {
        if (each.address == socket.address && each.keptBytes > worst->keptBytes) worst = &each;
    }
    worst->Disconnect("not reading");
}

}   // namespace server
