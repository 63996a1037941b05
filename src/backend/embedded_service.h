#pragma once

#include "backend/service.h"

namespace backend {

// The service inside another program, without sockets or threads. It does all its work in Update.
class EmbeddedService : private Host {
public:
    // One connection. The client writes `incoming` and `isClosed`, and takes from `outgoing`.
    struct Pipe {
        std::deque<std::string> incoming, outgoing;
        bool isClosed = false;
        std::optional<std::string> failure;   // why the service has disconnected
    };

    // Migrates the database and publishes. Throws DatabaseError.
    EmbeddedService(std::unique_ptr<Database> database, const Published& published, Service::Settings settings = {});
    // Runs the calls that are still waiting.
    ~EmbeddedService() override;

    std::shared_ptr<Pipe> Connect(const std::string& address);
    void Update(double seconds);

    Database& GetDatabase() { return *database; }
    double Now() const override { return now; }

private:
    class Client;

    int64_t UtcTime() const override;
    void RunOnWorker(Worker worker, const std::string& client, Work work, Done done) override;
    bool ReceiveWaiting();
    void RunJobs();

    std::unique_ptr<Database> database;
    double now = 0;
    std::deque<std::pair<Work, Done>> jobs;
    Service service;
    std::vector<std::unique_ptr<Client>> clients;
};

}   // namespace backend
