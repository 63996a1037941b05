/*
 * Runs the backend inside the test process and puts a network that the test controls between it
 * and its clients. An endpoint creates transports, and each transport looks at its shared
 * `Network` whenever it sends or receives, then passes, holds, refuses or drops messages. A
 * changed network therefore takes effect at the next such call. Endpoints and transports refer to
 * the `TestService`, which has to outlive them, and to its embedded service, whose clock times the
 * silence.
 */
#include "harness/test_service.h"

#include <gtest/gtest.h>

#include "backend/embedded_service.h"
#include "game/services/online/embedded_endpoint.h"
#include "platform/io/files.h"
#include "platform/io/resources.h"

namespace {

constexpr double silenceTimeout = 10;   // s
// 3600 frames are a minute at 60 frames per second.
constexpr int maxFramesPerCall = 60 * 60;

}   // namespace

backend::Published TestPublication(std::string_view changes) {
    Json document = Json::Load(FindResource("Service/published.json"));
    // FreshProfile::noon is on the tenth day of this season.
    document.Set("season", Json::Parse(R"({"number": 1, "firstDay": "2023-11-06", "days": 28})"));
    const Json changed = Json::Parse(changes);
    // The changes come last, so they can replace even the season set above. A value is replaced
    // whole: a `season` with only `days` would lose its number and first day.
    for (size_t index = 0; index < changed.Size(); ++index) document.Set(changed.Key(index), changed[index]);
    return backend::Published::Read(document, "published.json");
}

backend::Limits WithCheapPasswords(backend::Limits limits) {
    limits.passwordMemory = 8 << 10;   // the least that Argon2id allows
    limits.passwordPasses = 1;
    return limits;
}

// A transport to the embedded service, through a network that the test controls.
class TestTransport : public Transport {
public:
    // The game's endpoint shares the service's own `Network` object while each device has another,
    // so comparing the pointers tells whose transport this is. It has to read the member, as the
    // parameter has been moved from. Connecting succeeds even when offline; the first Send or
    // Receive then drops `inner`.
    TestTransport(TestService& service, std::shared_ptr<Network> network, const std::string& address)
        : service(service),
          network(std::move(network)),
          isGame(this->network == service.network),
          inner(ConnectEmbedded(service.Embedded(), address)) {}

    // In silence, the service doesn't notice.
    ~TestTransport() override {
        // Destroying `inner` here would close the connection at once. Instead the service keeps it
        // until the silence has lasted 10 s: silent since 5, it is closed at 15. If nothing was
        // sent or received since the silence began, `silentSince` is empty and the time counts
        // from now.
        if (inner && *network == Network::Silent)
            service.abandoned.emplace_back(silentSince.value_or(Now()) + silenceTimeout, std::move(inner));
    }

    void Send(std::string message) override {
        // Everything goes through the queue, so that messages held up in a silence are sent in
        // their order once it ends.
        unsent.push_back(std::move(message));
        FollowNetwork();
    }
    std::optional<std::string> Receive() override {
        FollowNetwork();
        if (!inner || silentSince) return {};
        if (auto message = inner->Receive()) return Forge(std::move(*message));
        // Refusals wait while the newest was made in this frame, so a call can't be refused in the
        // frame that sent it. Messages from the service come first.
        return refusedInFrame == Time::FrameCount() ? std::nullopt : TakeFirst(refusals);
    }
    // Tells what the last Send or Receive found, as it doesn't follow the network itself. During a
    // silence there is no failure until the timeout drops `inner`.
    std::optional<std::string> Failure() const override {
        if (!inner) return "no network";
        return silentSince ? std::nullopt : inner->Failure();
    }

private:
    double Now() const { return service.Embedded().Now(); }

    void FollowNetwork() {
        if (*network != Network::Silent) silentSince.reset();
        else if (!silentSince) silentSince = Now();
        // Dropping `inner` is final. When the network returns, this transport still fails, and the
        // client needs a new one.
        if (*network == Network::Offline || (silentSince && Now() >= *silentSince + silenceTimeout)) inner.reset();
        if (!inner || silentSince) return;
        while (auto message = TakeFirst(unsent)) {
            if (*network == Network::Online || !Refuse(Json::Parse(*message))) inner->Send(std::move(*message));
        }
    }

    std::string Forge(std::string text) {
        // `forge` belongs to the whole service, but the messages of other devices pass unchanged.
        if (!service.forge || !isGame) return text;
        Json message = Json::Parse(text);
        service.forge(message);
        return message.Write();
    }

    bool Refuse(const Json& message) {
        const bool isHello = message["call"].AsString() == protocol::Hello::call;
        // Runs for Failing and Outdated only. Outdated refuses hello and lets the rest through;
        // Failing does the reverse. Returning false means that the caller sends the message on.
        if (isHello != (*network == Network::Outdated)) return false;
        // Without an id there is no call to answer, so the message is just swallowed.
        if (!message.Has("id")) return true;
        Json response;
        response.Set("id", message["id"]);
        response.Set("error", static_cast<int>(isHello ? protocol::ErrorCode::WrongVersion
                                                       : protocol::ErrorCode::ServiceFailure));
        response.Set("message", isHello ? "the game is too old" : "the service has failed");
        refusals.push_back(response.Write());
        refusedInFrame = Time::FrameCount();
        return true;
    }

    TestService& service;
    std::shared_ptr<Network> network;
    const bool isGame;
    std::unique_ptr<Transport> inner;
    std::deque<std::string> unsent, refusals;
    int64_t refusedInFrame = -1;
    std::optional<double> silentSince;
};

class TestEndpoint : public Endpoint {
public:
    TestEndpoint(TestService& service, std::shared_ptr<Network> network, std::string address)
        : service(service), network(std::move(network)), address(std::move(address)) {}

    // Ignores the address and the flag it is given: every connection leads to the embedded
    // service, from this endpoint's own address.
    std::unique_ptr<Transport> Connect(const std::string&, bool) override {
        return std::make_unique<TestTransport>(service, network, address);
    }
    std::string VerifiedName() const override { return service.verifiedName; }
    bool IsEmbedded() const override { return !service.isServer; }
    bool NeedsNetwork() const override { return service.isServer; }

    // Only the game's own endpoint is updated.
    void Update() override {
        if (!service.embedded) return;
        // Closes the abandoned connections that are due before the service advances, so that it
        // can notice them in this same step.
        std::erase_if(service.abandoned, [&](const auto& entry) { return entry.first <= service.embedded->Now(); });
        service.embedded->Update(Time::frame);
    }

private:
    TestService& service;
    std::shared_ptr<Network> network;
    std::string address;
};

// `connection` has to stay the last member: `Options` copies `endpoint` and `secret`, which must
// be initialized by then.
TestDevice::TestDevice(std::shared_ptr<Endpoint> endpoint, std::shared_ptr<Network> network, const std::string& secret)
    : endpoint(std::move(endpoint)), network(std::move(network)), secret(secret), connection(Options(false)) {
    connection.Open();
}

void TestDevice::RunWhile(const std::function<bool()>& condition) {
    // The condition is tested before each frame, so a call that is already answered costs none.
    // The limit turns a lost response into a failed test instead of a hang.
    for (int frame = 0; condition(); ++frame) {
        if (frame == maxFramesPerCall) throw std::runtime_error("a call was never answered");
        Scene::AdvanceFrame();
        Scene::EndFrame();
    }
}

TestService::TestService(const backend::Limits& limits) : limits(WithCheapPasswords(limits)) {}

TestService::~TestService() = default;

void TestService::Start(const std::string& database) {
    embedded = std::make_unique<backend::EmbeddedService>(OpenSqlite(database, backend::Durability::Relaxed),
                                                          TestPublication(), backend::Service::Settings{limits});
}

backend::EmbeddedService& TestService::Embedded() {
    if (!embedded) Start(":memory:");
    return *embedded;
}

void TestService::Restart() {
    const std::string folder = CreateTempFolder();
    // A database in memory ends with its service, so its content is copied to a file first. If
    // there is no service yet, GetDatabase starts one.
    GetDatabase().Run("VACUUM INTO $1", {folder + "/copy.sqlite"});
    embedded.reset();
    Start(folder + "/copy.sqlite");
    std::filesystem::remove_all(folder);   // the open file lasts as long as the service
}

void TestService::PoseAs(const std::string& identity, const std::string& account) {
    forge = [identity, account](Json& message) {
        // Edits `result` and `profile` apart from the message, then writes them back from the
        // inside out. Only keys that are there get replaced, so a message without a result keeps
        // its form.
        Json result = message["result"], profile = result["profile"];
        if (result.Has("identity")) result.Set("identity", identity);
        if (profile.Has("id")) profile.Set("id", account);
        if (result.Has("profile")) result.Set("profile", profile);
        if (message.Has("result")) message.Set("result", result);
    };
}

backend::Database& TestService::GetDatabase() { return Embedded().GetDatabase(); }

void TestService::Publish(std::string_view changes) { backend::Publish(GetDatabase(), TestPublication(changes)); }

std::shared_ptr<Endpoint> TestService::GameEndpoint() { return std::make_shared<TestEndpoint>(*this, network, "game"); }

std::unique_ptr<TestDevice> TestService::NewDevice(const std::string& secret, const std::string& address) {
    // The name stands in for whichever of secret and address is missing. With only a secret given,
    // the same device thus appears at a new address, such as "device 3".
    const std::string name = "device " + std::to_string(++deviceCount);
    auto ownNetwork = std::make_shared<Network>(Network::Online);
    auto endpoint = std::make_shared<TestEndpoint>(*this, ownNetwork, address.empty() ? name : address);
    return std::make_unique<TestDevice>(endpoint, ownNetwork, secret.empty() ? name : secret);
}

std::unique_ptr<TestDevice> TestService::NewPlayer(const std::string& pilotName) {
    std::unique_ptr<TestDevice> device = NewDevice();
    EXPECT_FALSE(TestDevice::Await(device->connection.LogInDevice(true)).error);
    if (pilotName.empty()) return device;
    EXPECT_FALSE(device->Call(protocol::PilotSignIn{pilotName, password, true, protocol::AvatarName(1)}).error);
    EXPECT_FALSE(device->Call(protocol::LinkPilot{}).error);
    return device;
}
