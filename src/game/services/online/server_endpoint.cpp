#include "game/services/online/server_endpoint.h"

#include "backend/protocol.h"
#include "backend/secrets.h"
#include "platform/net/web_socket.h"

namespace {

class SocketTransport : public Transport {
public:
    explicit SocketTransport(WebSocket::Options options) : socket(std::move(options)) {}

    void Send(std::string message) override { socket.Send(std::move(message)); }
    std::optional<std::string> Receive() override { return socket.Receive(); }
    std::optional<std::string> Failure() const override { return socket.Failure(); }

private:
    WebSocket socket;
};

std::optional<backend::ServerAddress> TryParse(const std::string& address) {
    try {
        return backend::ServerAddress::Parse(address);
    } catch (const std::invalid_argument&) {
        return {};
    }
}

}   // namespace

ServerEndpoint::ServerEndpoint(const std::string& address) : server(TryParse(address)) {}

ServerEndpoint::~ServerEndpoint() { WebSocket::FinishClosing(); }

std::unique_ptr<Transport> ServerEndpoint::Connect(const std::string& address, bool isDuel) {
    const std::optional<backend::ServerAddress> target = address.empty() ? server : TryParse(address);
    if (!target) return std::make_unique<FailedTransport>("the server's address is invalid");
    const backend::Limits limits;
    WebSocket::Options options{.host = target->host,
                               .port = target->port,
                               .silenceTimeout = static_cast<int>(isDuel ? limits.silenceInDuel : limits.silence),
                               .maxMessageSize = protocol::maxResponseSize};
    if (!target->fingerprint.empty())
        options.acceptKey = [expected = target->fingerprint](std::string_view key) {
            return backend::Hash(key) == expected;
        };
    return std::make_unique<SocketTransport>(std::move(options));
}
