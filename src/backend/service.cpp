#include "backend/service.h"

#include "backend/calls.h"
#include "backend/player_data.h"

namespace backend {

namespace {

constexpr double cleanUpInterval = 600;   // s
constexpr const char* tooManySignIns = "too many players are signing in";

bool HasAccess(const Caller& caller, Access access) {
    switch (access) {
        case Access::Anyone: return true;
        case Access::Greeted: return caller.hasSaidHello;
        case Access::Pilot: return !caller.pilot.empty();
        case Access::Player: return !caller.account.empty();
        case Access::PlayerAndPilot: return !caller.account.empty() && !caller.pilot.empty();
    }
    return false;
}

std::string ResultMessage(int64_t id, const Json& result) {
    return R"({"id":)" + std::to_string(id) + R"(,"result":)" + result.Write() + "}";
}

void SendError(Session& session, std::optional<int64_t> id, const Refusal& refusal) {
    if (!id) return;
    Json message;
    message.Set("id", *id);
    message.Set("error", static_cast<int>(refusal.code));
    message.Set("message", refusal.what());
    session.SendText(message.Write());
}

// The caller learns why it was refused, but nothing about a failure of ours.
void SendFailure(Host& host, Session& session, std::optional<int64_t> id, const CallDefinition& call,
                 const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const Refusal& refusal) {
        if (const std::string option = refusal.option; !option.empty())
            host.ReportFailure(refusal.what() + ("; to let more players in, raise " + option), option);
        SendError(session, id, refusal);
    } catch (const std::exception& error) {
        host.ReportFailure(std::string(call.name) + " failed: " + error.what());
        SendError(session, id, {ErrorCode::ServiceFailure, "the service has failed"});
    }
}

}   // namespace

Service::Service(Host& host, Database& database, Settings settings)
    : chat(host, shared),
      rooms(host, settings.limits),
      host(host),
      shared(settings.limits),
      identity(database.Run("SELECT identity FROM service").at(0).Text(0)),
      roomsAddress(std::move(settings.roomsAddress)),
      startTime(host.UtcTime()) {}

protocol::ServiceInfo Service::Info() const {
    return {.identity = identity, .time = host.UtcTime(), .roomsAddress = roomsAddress, .startTime = startTime};
}

std::shared_ptr<Session> Service::Open(Link& link, const std::string& address) {
    int& connections = addresses[address].connections;
    if (connections - shared.limits.refusedConnections >= shared.limits.connections) return nullptr;
    ++connections;
    auto session = std::make_shared<Session>();
    session->link = &link;
    session->caller.address = address;
    session->caller.exceedsLimit = connections > shared.limits.connections;
    session->openedAt = Now();
    newcomers.push_back(session);
    return session;
}

void Service::Close(Session& session) {
    session.link = nullptr;
    chat.OnClosed(session);
    rooms.Leave(session);
    // A call that arrived whole still runs, such as a backup just before the game quits.
    if (session.isBusy) session.closesWhenIdle = true;
    else Forget(session);
}

void Service::Forget(Session& session) {
    const auto address = addresses.find(session.caller.address);
    if (--address->second.connections == 0) addresses.erase(address);
}

size_t Service::MaxMessageSize(const Session& session) {
    // A call that is still running may be the login.
    const bool mayBeLoggedIn = !session.caller.account.empty() || session.isBusy;
    return mayBeLoggedIn ? protocol::maxBulkMessageSize : protocol::maxMessageSize;
}

// What our own game would never send costs the connection. Other faults get an error response.
void Service::Receive(Session& session, std::string_view text) {
    if (!session.IsConnected()) return;
    const Limits& limits = shared.limits;
    if (text.size() > MaxMessageSize(session)) return session.Disconnect("message too large");

    Json message;
    try {
        message = Json::ParseUntrusted(text, limits.jsonValues);
    } catch (const engine::DataError&) {
        return session.Disconnect("malformed message");
    }
    const Json* idValue = message.Find("id");
    if (message["call"].AsString().empty() || (idValue && idValue->GetType() != Json::Type::Int))
        return session.Disconnect("malformed message");
    const CallDefinition& call = FindCall(message["call"].AsString());
    if (text.size() > call.maxSize) return session.Disconnect("message too large");

    // A bulk message costs by its size, so that refused ones can't keep the parser busy.
    const double now = Now(), cost = call.cost + static_cast<double>(text.size() / limits.bytesPerCost);
    if (!session.calls.Take(limits.calls, now, cost)) return session.Disconnect("too many calls");

    const CallId id = idValue ? CallId(idValue->AsInt()) : std::nullopt;
    if (text.size() > protocol::maxMessageSize && !session.bulkMessages.Take(limits.bulkMessages, now))
        return SendError(session, id, {ErrorCode::TooOften, "too many large messages"});
    Run(session, id, call, std::move(message));
}

void Service::Run(Session& session, CallId id, const CallDefinition& call, Json message) {
    if (!HasAccess(session.caller, call.access))
        return SendError(session, id, {ErrorCode::NotAllowed, "this call needs a hello, a login or a pilot first"});
    if (call.runOnWorker) return RunOnWorker(session, id, call, std::move(message));
    try {
        const Json result = call.runDirectly(*this, session, message);
        if (id) session.SendText(ResultMessage(*id, result));
    } catch (const std::exception&) {
        SendFailure(host, session, id, call, std::current_exception());
    }
}

void Service::RunOnWorker(Session& session, CallId id, const CallDefinition& call, Json message) {
    int& signIns = addresses[session.caller.address].signIns;
    if (call.hashesPassword && signIns >= shared.limits.signInsAtOnce)
        return SendError(session, id, {ErrorCode::TooOften, tooManySignIns});
    struct Job {
        Json message;
        Caller caller;
        std::string response;
    };
    auto job = std::make_shared<Job>(Job{std::move(message), session.caller});
    auto work = [this, job, id, &call, session = session.shared_from_this(), now = Now(),
                 time = host.UtcTime()](Database& database) {
        // After a rush, the next tries would have to wait for those that were given up.
        Require(!call.hashesPassword || (session->IsConnected() && host.Now() < now + protocol::responseTimeout),
                tooManySignIns, ErrorCode::TooOften);
        Request request{database, shared, job->caller, now, time};
        const Json result = call.runOnWorker(request, job->message);
        if (id) job->response = ResultMessage(*id, result);
        Require(job->response.size() <= protocol::maxResponseSize, "the result is too large", ErrorCode::TooLarge);
    };
    auto done = [this, job, id, &call, session = session.shared_from_this()](const std::exception_ptr& failure) {
        addresses[session->caller.address].signIns -= call.hashesPassword;
        session->isBusy = false;
        session->caller = std::move(job->caller);
        if (failure) SendFailure(host, *session, id, call, failure);
        else if (id) session->SendText(job->response);
        if (session->closesWhenIdle) Forget(*session);
        else if (Link* link = session->link) link->Resume();
    };
    signIns += call.hashesPassword;
    session.isBusy = true;
    host.RunOnWorker(call.hashesPassword ? Host::Worker::Passwords : Host::Worker::Database, session.caller.address,
                     work, done);
}

void Service::Tick() {
    chat.Tick();
    rooms.Tick();
    DisconnectIdlers();
    if (Now() >= nextCleanUp) CleanUp();
}

void Service::DisconnectIdlers() {
    for (; !newcomers.empty(); newcomers.pop_front()) {
        const std::shared_ptr<Session> session = newcomers.front().lock();
        if (!session || !session->caller.account.empty()) continue;
        if (Now() < session->openedAt + shared.limits.loginTimeout) return;
        session->Disconnect("no login");
    }
}

void Service::CleanUp() {
    nextCleanUp = Now() + cleanUpInterval;
    host.RunOnWorker(
        Host::Worker::Database, "clean-up",
        [this, time = host.UtcTime()](Database& database) {
            DeleteOldEvents(database, time, shared.limits.allEventsSize);
        },
        [this](const std::exception_ptr& failure) {
            if (failure) host.ReportFailure("cannot delete old events: " + Describe(failure));
        });
}

}   // namespace backend
