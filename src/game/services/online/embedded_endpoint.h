#pragma once

#include "game/services/online/endpoint.h"

namespace backend {
class EmbeddedService;
}

// The service inside the game, on a SQLite file in the data folder. It starts with the first connection.
class EmbeddedEndpoint : public Endpoint {
public:
    EmbeddedEndpoint();
    ~EmbeddedEndpoint() override;

    std::unique_ptr<Transport> Connect(const std::string& address, bool isDuel) override;
    std::string VerifiedName() const override { return "local"; }
    bool IsEmbedded() const override { return true; }
    bool NeedsNetwork() const override { return false; }
    void Update() override;

private:
    std::unique_ptr<backend::EmbeddedService> service;
};

// `address` stands for the client's IP address.
std::unique_ptr<Transport> ConnectEmbedded(backend::EmbeddedService& service, const std::string& address);
