#pragma once

#include "backend/limits.h"
#include "game/services/online/connection.h"

namespace backend {
class Database;
class EmbeddedService;
struct Published;
}   // namespace backend

// The shipped published.json with a season that fits the tests' clock, and with the top-level keys of `changes` replaced.
backend::Published TestPublication(std::string_view changes = "{}");
backend::Limits WithCheapPasswords(backend::Limits limits);

enum class Network {
    Online,
    Offline,    // connections break at once, and new ones fail
    Failing,    // every call but hello gets ErrorCode::ServiceFailure
    Outdated,   // hello gets ErrorCode::WrongVersion
    Silent,     // messages are held up in both directions; after 10 s both ends give up
};

// Another device on a TestService, with its own secret, IP address and network.
class TestDevice {
public:
    TestDevice(std::shared_ptr<Endpoint> endpoint, std::shared_ptr<Network> network, const std::string& secret);

    void SetNetwork(Network condition) { *network = condition; }
    // For a further connection of this device.
    Connection::Options Options(bool isDuel) const { return {isDuel, endpoint, secret}; }

    // Runs frames until the response is there.
    template <class Request>
    Response<typename Request::Result> Call(const Request& request) {
        return Await(connection.Call(request));
    }
    template <class Result>
    static Response<Result> Await(const PendingCall<Result>& call) {
        RunWhile([&] { return call.IsRunning(); });
        return *call.operator->();
    }
    const std::string& AccountId() const { return connection.AccountId(); }

private:
    static void RunWhile(const std::function<bool()>& condition);

    std::shared_ptr<Endpoint> endpoint;
    std::shared_ptr<Network> network;
    std::string secret;

public:
    Connection connection;   // open
};

// The online service of a World: embedded, on an empty database, with the shipped published.json. Its UTC time is
// Clock's, so Clock::Advance ends a season; rate limits and timeouts follow the frames. To keep it for several Worlds,
// create one and pass it in WorldSetup::service.
//
//     World world;
//     auto rival = world.Service().NewPlayer();
//     rival->Call(protocol::SetStatistic{.name = "Default", .value = 12});
//     world.Service().SetNetwork(Network::Silent);
class TestService {
public:
    explicit TestService(const backend::Limits& limits = {});
    ~TestService();

    // The network of the game's own connections.
    void SetNetwork(Network condition) { *network = condition; }
    // Makes OnlineService::IsLocal false, as if the game had joined a server.
    void PoseAsServer() { isServer = true; }

    // What the game's transports verify.
    std::string verifiedName = "test";
    // Changes a message on its way to the game, as a hostile server can.
    std::function<void(Json& message)> forge;
    // Claims to be the service with that identity, and to have logged the game in to that account.
    void PoseAs(const std::string& identity, const std::string& account);

    // The same secret makes the same device. By default it is a new one.
    std::unique_ptr<TestDevice> NewDevice(const std::string& secret = {}, const std::string& address = {});
    // A new device that is logged in; with a name, its account has a pilot whose password is `password`.
    std::unique_ptr<TestDevice> NewPlayer(const std::string& pilotName = {});
    static constexpr const char* password = "correct horse";

    // Breaks all connections and ends all duels. What is stored survives.
    void Restart();
    // Publishes TestPublication(changes).
    void Publish(std::string_view changes);
    backend::Database& GetDatabase();
    backend::EmbeddedService& Embedded();

    // For World.
    std::shared_ptr<Endpoint> GameEndpoint();

private:
    friend class TestEndpoint;
    friend class TestTransport;

    void Start(const std::string& database);

    backend::Limits limits;
    std::unique_ptr<backend::EmbeddedService> embedded;                     // created on first use
    std::vector<std::pair<double, std::unique_ptr<Transport>>> abandoned;   // in silence; with the time to close them
    std::shared_ptr<Network> network = std::make_shared<Network>(Network::Online);
    bool isServer = false;
    int deviceCount = 0;
};
