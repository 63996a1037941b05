#include "game/services/online/online_service.h"

#include "game/services/online/embedded_endpoint.h"

namespace {

std::shared_ptr<Endpoint> replacement;

}   // namespace

Connection& OnlineService::Main() {
    std::unique_ptr<Connection>& main = Instance().main;
    if (!main) {
        main = std::make_unique<Connection>(Connection::Options{});
        main->Open();
    }
    return *main;
}

std::shared_ptr<Endpoint> OnlineService::GetEndpoint() {
    if (replacement) return replacement;
    std::shared_ptr<Endpoint>& chosen = Instance().chosen;
    if (!chosen) chosen = std::make_shared<EmbeddedEndpoint>();
    return chosen;
}

void OnlineService::SetEndpoint(std::shared_ptr<Endpoint> endpoint) { replacement = std::move(endpoint); }

// In this order, so that the embedded service never answers in the frame of the call.
void OnlineService::Update() {
    Connection::UpdateAll();
    GetEndpoint()->Update();
}

COMPONENT(OnlineService)
