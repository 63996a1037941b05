#include "backend/embedded_service.h"

#include "backend/schema.h"
#include "platform/base/clock.h"

namespace backend {

namespace {

Database& Prepared(Database& database, const Published& published) {
    Migrate(database);
    Publish(database, published);
    return database;
}

}   // namespace

class EmbeddedService::Client : public Link {
public:
    void Send(std::string_view message, Cause) override { pipe->outgoing.emplace_back(message); }
    void Disconnect(const char* reason) override { pipe->failure = reason; }
    void Resume() override {}

    const std::shared_ptr<Pipe> pipe = std::make_shared<Pipe>();
    std::shared_ptr<Session> session;
};

EmbeddedService::EmbeddedService(std::unique_ptr<Database> opened, const Published& published,
                                 Service::Settings settings)
    : database(std::move(opened)), service(*this, Prepared(*database, published), std::move(settings)) {}

EmbeddedService::~EmbeddedService() {
    Update(0);
    for (const auto& client : clients) client->Disconnect("the service has stopped");
}

std::shared_ptr<EmbeddedService::Pipe> EmbeddedService::Connect(const std::string& address) {
    auto client = std::make_unique<Client>();
    std::shared_ptr<Pipe> pipe = client->pipe;
    client->session = service.Open(*client, address);
    if (client->session) clients.push_back(std::move(client));
    else pipe->failure = "too many connections";
    return pipe;
}

void EmbeddedService::Update(double seconds) {
    now += seconds;
    ReceiveWaiting();
    service.Tick();
    do RunJobs();
    while (ReceiveWaiting());
}

// Each client's next call waits while one is among the jobs. Returns whether there was anything.
bool EmbeddedService::ReceiveWaiting() {
    bool hasReceived = false;
    for (std::unique_ptr<Client>& client : clients) {
        Pipe& pipe = *client->pipe;
        for (; !pipe.incoming.empty() && !client->session->IsBusy(); pipe.incoming.pop_front()) {
            service.Receive(*client->session, pipe.incoming.front());
            hasReceived = true;
        }
        if (!pipe.incoming.empty() || (!pipe.isClosed && !pipe.failure)) continue;
        service.Close(*client->session);
        client.reset();
    }
    std::erase(clients, nullptr);
    return hasReceived;
}

int64_t EmbeddedService::UtcTime() const { return engine::Clock::UtcSeconds(); }

void EmbeddedService::RunOnWorker(Worker, const std::string&, Work work, Done done) {
    jobs.emplace_back(std::move(work), std::move(done));
}

void EmbeddedService::RunJobs() {
    for (; !jobs.empty(); jobs.pop_front()) {
        const auto& [work, done] = jobs.front();
        done(Try(work, *database));
    }
}

}   // namespace backend
