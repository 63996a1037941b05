#include "game/services/online/online_service.h"

#include <chrono>
#include <thread>

#include "game/services/online/embedded_endpoint.h"
#include "game/services/online/server_endpoint.h"
#include "platform/io/preferences.h"

namespace {

using namespace std::chrono_literals;

constexpr const char* serverKey = "server";
constexpr auto lastAnswersTimeout = 1s;

std::shared_ptr<Endpoint> replacement;

std::shared_ptr<Endpoint> ChosenEndpoint() {
    const std::string stored = Preferences::Get(serverKey, "");
    if (stored.empty()) return std::make_shared<EmbeddedEndpoint>();
    return std::make_shared<ServerEndpoint>(stored);
}

}   // namespace

Connection& OnlineService::Main() {
    std::unique_ptr<Connection>& main = Instance().main;
    if (!main) {
        main = std::make_unique<Connection>(Connection::Options{});
        main->Open();
    }
    return *main;
}

void OnlineService::ChooseServer(const std::optional<backend::ServerAddress>& server) {
    if (server) Preferences::Set(serverKey, server->Text());
    else Preferences::Delete(serverKey);
    Preferences::Save();
}

std::shared_ptr<Endpoint> OnlineService::GetEndpoint() {
    if (replacement) return replacement;
    std::shared_ptr<Endpoint>& chosen = Instance().chosen;
    if (!chosen) chosen = ChosenEndpoint();
    return chosen;
}

void OnlineService::SetEndpoint(std::shared_ptr<Endpoint> endpoint) { replacement = std::move(endpoint); }

// In this order, so that the embedded service never answers in the frame of the call.
void OnlineService::Update() {
    Connection::UpdateAll();
    GetEndpoint()->Update();
}

void OnlineService::AfterQuit() {
    const auto deadline = std::chrono::steady_clock::now() + lastAnswersTimeout;
    while (main && main->IsConnected() && main->HasOpenCalls() && std::chrono::steady_clock::now() < deadline) {
        Update();
        std::this_thread::sleep_for(std::chrono::duration<float>(Time::frame));
    }
}

COMPONENT(OnlineService)
