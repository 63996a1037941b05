#include "game/services/online/embedded_endpoint.h"

#include <filesystem>

#include "backend/embedded_service.h"
#include "platform/io/files.h"
#include "platform/io/resources.h"

namespace {

using Pipe = backend::EmbeddedService::Pipe;

constexpr const char* publishedFile = "Service/published.json";

class PipeTransport : public Transport {
public:
    explicit PipeTransport(std::shared_ptr<Pipe> pipe) : pipe(std::move(pipe)) {}
    ~PipeTransport() override { pipe->isClosed = true; }

    void Send(std::string message) override { pipe->incoming.push_back(std::move(message)); }
    std::optional<std::string> Receive() override { return TakeFirst(pipe->outgoing); }
    std::optional<std::string> Failure() const override {
        return pipe->outgoing.empty() ? pipe->failure : std::nullopt;
    }

private:
    std::shared_ptr<Pipe> pipe;
};

std::unique_ptr<backend::EmbeddedService> StartService() {
    const auto published = backend::Published::Read(Json::Load(FindResource(publishedFile)), publishedFile);
    std::filesystem::create_directories(DataFolder());
    const std::string file = DataFolder() + "/service.sqlite";
    // Commits needn't wait for the disk, since the real save lies beside this file.
    auto start = [&] {
        return std::make_unique<backend::EmbeddedService>(OpenSqlite(file, backend::Durability::Relaxed), published);
    };
    try {
        return start();
    } catch (const backend::DamagedDatabase&) {
        if (!QuarantineFile(file)) throw;
        return start();
    }
}

}   // namespace

EmbeddedEndpoint::EmbeddedEndpoint() = default;
EmbeddedEndpoint::~EmbeddedEndpoint() = default;

std::unique_ptr<Transport> EmbeddedEndpoint::Connect(const std::string&, bool) {
    try {
        if (!service) service = StartService();
        return ConnectEmbedded(*service, "local");
    } catch (const std::runtime_error& error) {
        const std::string reason = std::string("cannot start the embedded service: ") + error.what();
        LogError(reason);
        return std::make_unique<FailedTransport>(reason);
    }
}

void EmbeddedEndpoint::Update() {
    if (service) service->Update(Time::frame);
}

std::unique_ptr<Transport> ConnectEmbedded(backend::EmbeddedService& service, const std::string& address) {
    return std::make_unique<PipeTransport>(service.Connect(address));
}
