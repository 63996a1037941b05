#pragma once

#include <deque>
#include <functional>

#include "backend/protocol.h"
#include "game/services/online/endpoint.h"

// The outcome of a call: an error, or else the result.
template <class Result>
struct Response {
    std::optional<protocol::Error> error;
    Result result{};
};

// A call in flight, which a coroutine can await:
//
//     auto call = connection.Call(protocol::BoardAround{.board = "Default", .count = 50});
//     co_await call;
//     if (!call->error) Show(call->result.entries);
template <class Result>
class PendingCall {
public:
    bool IsRunning() const { return !*response; }
    const Response<Result>* operator->() const { return &response->value(); }

private:
    friend class Connection;
    std::shared_ptr<std::optional<Response<Result>>> response = std::make_shared<std::optional<Response<Result>>>();
};

// A connection to the online service, embedded or remote. It says hello, keeps calls in order and answers each exactly
// once, always in a later frame. When it breaks, its open calls fail with ErrorCode::Offline and are never repeated; it
// then reconnects with exponential back-off and logs in again.
//
// Callbacks run during OnlineService's Update. They may make calls, and close or destroy the connection. One that uses
// a component must hold it by Ref.
class Connection {
public:
    template <class Result>
    using Callback = std::function<void(const Response<Result>&)>;

    enum class State {
        Closed,       // by Close, or broken and not reconnecting; calls fail
        Connecting,   // calls wait
        Connected,    // greeted, and logged in again if it was before
        Offline,      // waiting to reconnect; calls fail
    };

    struct Options {
        // A duel's connection goes to the service's address for duels and logs in by itself, with the device's
        // existing account. It doesn't reconnect until Open is called again.
        bool isDuel = false;
        // For other players in tests. By default, this device's.
        std::shared_ptr<Endpoint> endpoint;
        std::string deviceSecret;
    };

    // Starts closed.
    explicit Connection(Options options);
    // Drops the callbacks of open calls.
    ~Connection();
    Connection(const Connection&) = delete;

    // Does nothing while connecting or connected; while offline, tries again now.
    void Open();
    // Messages already sent still arrive. Open calls fail, and the state handlers are not called.
    void Close();

    State GetState() const { return state; }
    bool IsConnected() const { return state == State::Connected; }
    bool HasOpenCalls() const { return !openCalls.empty(); }
    // From the latest hello; empty before the first.
    const protocol::ServiceInfo& Info() const { return info; }
    // The service's clock, which the player can't set; 0 before the first hello.
    int64_t UtcTime() const;
    // From the latest login; empty before the first. It stays while offline, and can be another after a reconnect.
    const std::string& AccountId() const { return accountId; }
    // Why the service has refused the game or its login; None if it hasn't, or has changed its mind.
    protocol::ErrorCode Refusal() const { return refusal; }
    // Why the connection last broke, for logs.
    const std::string& LastFailure() const { return lastFailure; }

    template <class Request>
    PendingCall<typename Request::Result> Call(const Request& request, Callback<typename Request::Result> done = {}) {
        using Result = typename Request::Result;
        PendingCall<Result> call;
        auto finish = [response = call.response, done = std::move(done)](Response<engine::Json> raw) {
            Response<Result>& typed = response->emplace(std::move(raw.error));
            if (!typed.error) typed.error = MalformedIf(protocol::Read(raw.result, typed.result));
            if (done) done(typed);
        };
        Send(Request::call, engine::WriteRecord(request), protocol::maxSizeOf<Request>, std::move(finish));
        return call;
    }
    // A call without a response, which costs a server half as much. Its errors go unnoticed.
    template <class Request>
    void Post(const Request& request) {
        Send(Request::call, engine::WriteRecord(request), protocol::maxSizeOf<Request>, {});
    }

    // These two send a key made from the device's secret.
    PendingCall<protocol::Login> LogInDevice(bool create, Callback<protocol::Login> done = {});
    PendingCall<protocol::Empty> LinkDevice(Callback<protocol::Empty> done = {});

    // Sets the one handler of an event. Malformed events are dropped.
    template <class Event>
    void On(std::function<void(const Event&)> handler) {
        eventHandlers[Event::event] = [handler = std::move(handler)](const engine::Json& message) {
            if (Event event; !protocol::Read(message, event)) handler(event);
        };
    }
    // Adds a handler that hears Connected, and Offline or Closed when the connection breaks or an attempt fails.
    void OnStateChange(std::function<void(State)> handler) { stateHandlers.push_back(std::move(handler)); }

    // Advances every connection by one frame.
    static void UpdateAll();

private:
    using Finish = std::function<void(Response<engine::Json>)>;
    struct FailedCall {
        int64_t frame;   // it is answered after this one
        protocol::Error error;
        Finish finish;
    };
    struct OpenCall {
        int64_t id;
        const char* name;
        bool isHandshake;
        Finish finish;
    };

    static std::optional<protocol::Error> MalformedIf(const std::optional<std::string>& readError);
    void Send(const char* name, engine::Json message, size_t maxSize, Finish finish);
    void Dial();
    void OnHello(const Response<protocol::ServiceInfo>& response);
    void OnReady();
    void Update();
    void Dispatch(const std::string& text);
    void Break(const std::string& reason);
    void Drop(const std::string& reason);
    void Announce();
    std::shared_ptr<Endpoint> GetEndpoint() const;
    std::string DeviceKey() const;

    const Options options;
    State state = State::Closed;
    std::unique_ptr<Transport> transport;
    protocol::ServiceInfo info;
    std::string accountId, lastFailure;
    protocol::ErrorCode refusal = protocol::ErrorCode::None;

    int64_t nextId = 1;
    std::deque<OpenCall> openCalls;          // in the order of their answers
    std::vector<std::string> heldMessages;   // until the connection is ready
    std::deque<FailedCall> failedCalls;
    bool isHandshaking = false;   // its own calls pass the held messages
    std::string address;          // empty, until a duel's connection has been sent elsewhere

    double now = 0, helloTime = 0, waitingSince = 0, retryTime = 0;   // s, counted in frames
    int failedAttempts = 0;

    std::map<std::string, std::function<void(const engine::Json&)>, std::less<>> eventHandlers;
    std::vector<std::function<void(State)>> stateHandlers;
    std::shared_ptr<bool> alive = std::make_shared<bool>();   // watched across callbacks
};
