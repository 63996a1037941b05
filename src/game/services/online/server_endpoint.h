#pragma once

#include "backend/server_address.h"
#include "game/services/online/endpoint.h"

// A server, as ./serve runs it.
class ServerEndpoint : public Endpoint {
public:
    // An invalid address is a server that can't be reached.
    explicit ServerEndpoint(const std::string& address);
    // Waits briefly for the last messages of closed connections, such as a backup while quitting.
    ~ServerEndpoint() override;

    std::unique_ptr<Transport> Connect(const std::string& address, bool isDuel) override;
    std::string VerifiedName() const override { return server ? server->VerifiedName() : ""; }
    bool IsEmbedded() const override { return false; }
    bool NeedsNetwork() const override { return !server || !server->IsLoopback(); }

private:
    const std::optional<backend::ServerAddress> server;
};
