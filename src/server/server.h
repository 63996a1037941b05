#pragma once

#include "backend/service.h"
#include "server/socket_server.h"
#include "server/workers.h"

namespace server {

// The online service on sockets and worker threads.
class Server : private backend::Host {
public:
    // Hashing passwords takes this many of the workers.
    static constexpr size_t passwordWorkers = 2;

    // There is one worker for each database connection. The database must be migrated and have a publication.
    Server(Listener& listener, const Certificate& certificate,
           std::vector<std::unique_ptr<backend::Database>> databases, const backend::Service::Settings& settings);

    // Until SIGTERM, SIGINT or SIGHUP. Calls that have arrived by then still run, for some seconds at most.
    void Run();

private:
    double Now() const override { return MonotonicSeconds(); }
    int64_t UtcTime() const override;
    void RunOnWorker(Worker worker, const std::string& client, Work work, Done done) override {
        workers.Run(worker, client, std::move(work), std::move(done));
    }

    EventLoop loop;
    Shares shares;
    backend::Service service;
    Workers workers;
    SocketServer sockets;
};

}   // namespace server
