#pragma once

#include <gtest/gtest.h>

#include "backend/embedded_service.h"
#include "backend/secrets.h"
#include "harness/fresh_profile.h"
#include "harness/raw_socket.h"
#include "harness/test_database.h"
#include "harness/test_service.h"

using protocol::ErrorCode;

// The service without a game, on a database of its own.
class ServiceFixture : public testing::Test {
protected:
    // Speaks the protocol directly, so it can break the rules that Connection keeps.
    class Client {
    public:
        Client(backend::EmbeddedService& service, const std::string& address)
            : service(&service), pipe(service.Connect(address)) {}

        // Returns the response, or null if there was none. Events go to `events`.
        Json SendText(std::string text);
        template <class Request>
        ErrorCode ErrorOf(const Request& request) {
            return CodeOf(SendText(CallText(request)));
        }
        // Fails the test on an error.
        template <class Request>
        typename Request::Result Call(const Request& request) {
            const Json response = SendText(CallText(request));
            typename Request::Result result{};
            EXPECT_EQ(CodeOf(response), ErrorCode::None) << Request::call << ": " << response.Write();
            protocol::Read(response["result"], result);
            return result;
        }
        Json Collect();
        // ErrorCode::Offline stands for no response.
        static ErrorCode CodeOf(const Json& response);

        backend::EmbeddedService* service;
        std::shared_ptr<backend::EmbeddedService::Pipe> pipe;
        std::vector<Json> events;
        std::string id;   // of its account
    };

    explicit ServiceFixture(DatabaseKind kind = DatabaseKind::SQLite) : kind(kind) { Restart(); }
    // On an empty database.
    void Restart(const backend::Limits& limits = {});
    void Publish(std::string_view changes) { backend::Publish(service->GetDatabase(), TestPublication(changes)); }
    void Wait(double seconds) { service->Update(seconds); }

    // By default each has its own address.
    Client Stranger(const std::string& address = {});
    Client Greeted(const std::string& address = {});
    Client Player(const std::string& address = {});
    Client PlayerWithPilot(const std::string& name);
    static protocol::PilotSignIn NewPilot(const std::string& name,
                                          const std::string& password = TestService::password) {
        return {name, password, true, protocol::AvatarName(3)};
    }

    FreshProfile profile;   // for its clock
    std::unique_ptr<backend::EmbeddedService> service;

private:
    const DatabaseKind kind;
    int addressCount = 0;
};

// For suites that run ON_EACH_DATABASE.
class DatabaseFixture : public ServiceFixture, public testing::WithParamInterface<DatabaseKind> {
protected:
    DatabaseFixture() : ServiceFixture(GetParam()) {}
};
