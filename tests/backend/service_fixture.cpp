#include "backend/service_fixture.h"

Json ServiceFixture::Client::SendText(std::string text) {
    pipe->incoming.push_back(std::move(text));
    service->Update(0);
    return Collect();
}

Json ServiceFixture::Client::Collect() {
    Json response;
    for (const std::string& text : std::exchange(pipe->outgoing, {})) {
        Json message = Json::Parse(text);
        if (message.Has("event")) events.push_back(std::move(message));
        else response = std::move(message);
    }
    return response;
}

ErrorCode ServiceFixture::Client::CodeOf(const Json& response) {
    if (response.IsNull()) return ErrorCode::Offline;
    EXPECT_EQ(response.Has("error"), !response["message"].AsString().empty()) << "every error has a message";
    return static_cast<ErrorCode>(response["error"].AsInt());
}

void ServiceFixture::Restart(const backend::Limits& limits) {
    service.reset();
    service = std::make_unique<backend::EmbeddedService>(OpenTestDatabase(kind), TestPublication(),
                                                         backend::Service::Settings{WithCheapPasswords(limits)});
}

ServiceFixture::Client ServiceFixture::Stranger(const std::string& address) {
    return {*service, address.empty() ? std::to_string(++addressCount) : address};
}

ServiceFixture::Client ServiceFixture::Greeted(const std::string& address) {
    Client client = Stranger(address);
    client.Call(protocol::Hello{protocol::version, "vn"});
    return client;
}

ServiceFixture::Client ServiceFixture::Player(const std::string& address) {
    Client client = Greeted(address);
    client.id = client.Call(protocol::DeviceLogin{backend::NewSecret(), true}).profile.id;
    return client;
}

ServiceFixture::Client ServiceFixture::PlayerWithPilot(const std::string& name) {
    Client client = Player();
    client.Call(NewPilot(name));
    client.Call(protocol::LinkPilot{});
    return client;
}
