#include "server/server.h"

#include <csignal>
#include <ctime>

namespace server {

namespace {

constexpr int tickInterval = 10;                        // ms
constexpr int certificateInterval = 24 * 3600 * 1000;   // ms

class SessionReceiver : public Receiver {
public:
    SessionReceiver(backend::Service& service, std::shared_ptr<backend::Session> session)
        : service(service), session(std::move(session)) {}
    ~SessionReceiver() override { service.Close(*session); }

    void OnMessage(std::string_view message) override { service.Receive(*session, message); }
    bool IsBusy() const override { return session->IsBusy(); }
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
    : shares(settings.limits),
      service(*this, *databases.at(0), settings),
      workers(loop, shares, std::move(databases), passwordWorkers),
      sockets(loop, shares, listener, certificate, settings.limits,
              [this](backend::Link& link, const std::string& address) {
                  std::shared_ptr<backend::Session> session = service.Open(link, address);
                  return session ? std::make_unique<SessionReceiver>(service, session) : nullptr;
              }) {
    std::signal(SIGPIPE, SIG_IGN);
    loop.Every(tickInterval, [this] { service.Tick(); });
    loop.Every(certificateInterval, [certificate] { certificate.WarnOfExpiry(); });
    loop.OnSignals({SIGTERM, SIGINT, SIGHUP}, [this] { sockets.Finish(); });
}

void Server::Run() {
    loop.Run();
    workers.Finish();
}

int64_t Server::UtcTime() const { return std::time(nullptr); }

}   // namespace server
