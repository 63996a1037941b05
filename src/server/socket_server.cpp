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
constexpr size_t sentAtOnce = 16 << 10;     // bytes
constexpr size_t shortOutput = 2 << 10;     // bytes
constexpr size_t maxBehind = 64 << 10;      // bytes; a client that lacks more isn't heard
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
        if (cause == Cause::Client) server.shares.ChargeAnswer(address, message.size());
        Write(Opcode::Text, message);
    }

    void Disconnect(const char* reason) override {
        if (std::exchange(isEnding, true)) return;
        engine::LogDebug(std::string("disconnecting a client: ") + reason);
        UpdateWatch();
        server.CountKept(*this, 0);
        server.ended.push_back(this);
    }

    void Resume() override { UpdateWatch(); }

    // After its address had no share left.
    void ResumeInput() {
        inputWaits = false;
        // A flood of TLS hellos doesn't wait for its turn, and then costs no handshake.
        if (!isOpen && HasHungUp(descriptor)) Disconnect("the client has left");
        else if (IsHeard()) TakeTurn();
        else UpdateWatch();
    }
    void ResumeOutput() {
        outputWaits = false;
        SendKept();
    }

    // What has already arrived can still be read.
    void EndInput() const { shutdown(descriptor, SHUT_RD); }
    // While the server stops, a client may go on writing. A closed socket would answer with a reset, which loses what is
    // still on its way.
    void EndIfDone() {
        if (isClosing && keptBytes == 0 && (!server.finishUntil || tls.HasDelivered())) Disconnect("all is sent");
    }

    void Check(double now) {
        if (isEnding) return;
        if (behindSince && now - *behindSince > server.limits.unsentTimeout) return Disconnect("not reading");
        if (!IsHeard()) {
            lastHeard = now;
            if (messageStart) messageStart = now;
        }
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
        SendKept();
        if (!IsHeard()) return;
        if (server.shares.HasLeft(address)) return TakeTurn();
        inputWaits = true;
        server.readers.push_back(this);
        UpdateWatch();
    }

    bool IsHeard() const {
        return !isEnding && !isClosing && !inputWaits && keptBytes <= maxBehind && !receiver->IsBusy();
    }

    void SendKept() {
        if (isEnding) return;
        while (!outputWaits && tls.KeptBytes() > 0) {
            if (!server.shares.MaySend(address)) {
                outputWaits = true;
                // A duel's message needn't wait for the saves and leaderboards that others at its address load.
                const bool isShort = tls.KeptBytes() <= shortOutput;
                server.writers.insert(isShort ? server.writers.begin() : server.writers.end(), this);
                break;
            }
            const size_t sent = tls.Send(sentAtOnce);
            server.shares.ChargeSent(address, sent);
            if (sent < sentAtOnce) break;
        }
        CountKept();
        EndIfDone();
    }

    // Handles what has arrived, but takes in one TLS record at most, so that others needn't wait long.
    void TakeTurn() {
        double start = MonotonicSeconds();
        const TlsConnection::Input input = hasFrames ? TlsConnection::Input::Data : tls.Read(received);
        SendKept();   // TLS has answers of its own
        if (input == TlsConnection::Input::End) OnEndOfInput();
        else if (input == TlsConnection::Input::Data) isOpen ? HandleFrames(start) : HandleRequest();
        server.shares.ChargeTime(address, start);
        UpdateWatch();
    }

    void OnEndOfInput() {
        if (server.finishUntil) isClosing = true;   // it was Finish, and the client still waits for its answers
        else Disconnect("the client has left");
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
        Write(*answer);
    }

    void HandleFrames(double& start) {
        size_t handled = 0;
        std::optional<FrameHeader> header;
        while ((header = NextFrame(handled)) && IsHeard() && server.shares.HasLeft(address)) {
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
                return SendKept();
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
        Write(WriteFrame(opcode, payload));
    }

    void Write(std::string_view bytes) {
        if (tls.Write(bytes)) SendKept();
        else Disconnect("cannot write");
    }

    void CountKept() {
        const size_t bytes = tls.KeptBytes();
        if (bytes == 0) behindSince.reset();
        else if (!behindSince) behindSince = MonotonicSeconds();
        server.CountKept(*this, bytes);
        UpdateWatch();
    }

    void UpdateWatch() {
        // Frames that were left come next as soon as the client has taken what it was sent.
        watch.WaitFor(IsHeard(), !isEnding && !outputWaits && (keptBytes > 0 || (IsHeard() && hasFrames)));
    }

    SocketServer& server;
    const int descriptor;
    TlsConnection tls;
    EventLoop::Watch watch;
    bool isOpen = false;        // the handshakes are done
    bool inputWaits = false;    // until a tick that finds a share of its address left
    bool outputWaits = false;   // the same
    bool isClosing = false;     // ends when the client has got everything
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
        Resume(readers, &Shares::HasLeft, &Socket::ResumeInput);
        Resume(writers, &Shares::MaySend, &Socket::ResumeOutput);
        CheckSome();
        if (finishUntil) std::ranges::for_each(sockets, &Socket::EndIfDone);
        RemoveEnded();
        if (finishUntil && (sockets.empty() || MonotonicSeconds() > *finishUntil)) {
            DisconnectAll();   // or the passwords that wait would still be hashed
            this->loop.Stop();
        }
    });
}

SocketServer::~SocketServer() { DisconnectAll(); }

void SocketServer::Finish() {
    finishUntil = MonotonicSeconds() + (finishUntil ? 0 : finishTime);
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

// Whoever has to wait again joins the list anew.
void SocketServer::Resume(Waiting& waiting, bool (Shares::*hasShare)(const std::string&), void (Socket::*goOn)()) {
    auto next = waiting.begin();
    for (size_t count = waiting.size(); count > 0; --count) {
        Socket& socket = **next;
        if ((shares.*hasShare)(socket.address)) {
            next = waiting.erase(next);
            (socket.*goOn)();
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
        std::erase(readers, &socket);
        std::erase(writers, &socket);
        socket.receiver.reset();
        sockets.erase(socket.position);
    }
}

void SocketServer::DisconnectAll() {
    for (Socket& socket : sockets) socket.Disconnect("the server has stopped");
    RemoveEnded();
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
