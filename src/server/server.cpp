#include "server/server.h"

#include <csignal>
#include <ctime>

namespace server {

namespace {

constexpr int tickInterval = 10;   // ms

// As nohup does with SIGHUP, so that the server outlives its terminal.
bool IsIgnored(int signal) {
    struct sigaction current {};
    sigaction(signal, nullptr, &current);
    return current.sa_handler == SIG_IGN;
}

class SessionReceiver : public Receiver {
public:
    SessionReceiver(backend::Service& service, std::shared_ptr<backend::Session> session)
        : service(service), session(std::move(session)) {}
    ~SessionReceiver() override { service.Close(*session); }

    void OnMessage(std::string_view message) override { service.Receive(*session, message); }
    size_t MaxMessageSize() const override { return backend::Service::MaxMessageSize(*session); }
    double SilenceTimeout() const override {
        return session->caller.isDuel ? service.GetLimits().silenceInDuel : service.GetLimits().silence;
    }

private:
    backend::Service& service;
    const std::shared_ptr<backend::Session> session;
};

}   // namespace

Server::Server(Listener& listener, const Certificate& certificate,
               std::vector<std::unique_ptr<backend::Database>> databases, const backend::Service::Settings& settings)
    : service(*this, *databases.at(0), settings),
      workers(loop, std::move(databases), passwordWorkers),
      sockets(loop, listener, certificate, settings.limits, [this](backend::Link& link, const std::string& address) {
          std::shared_ptr<backend::Session> session = service.Open(link, address);
          return session ? std::make_unique<SessionReceiver>(service, session) : nullptr;
      }) {
    std::signal(SIGPIPE, SIG_IGN);
    loop.Every(tickInterval, [this] { service.Tick(); });
    for (int signal : {SIGTERM, SIGINT, SIGHUP}) {
        if (!IsIgnored(signal)) loop.OnSignal(signal, [this] { loop.Stop(); });
    }
}

void Server::Run() {
    loop.Run();
    workers.Finish();
}

int64_t Server::UtcTime() const { return std::time(nullptr); }

}   // namespace server
