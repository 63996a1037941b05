#include "game/services/online/connection.h"

#include "backend/secrets.h"
#include "game/core/app_settings.h"
#include "game/services/online/online_service.h"
#include "platform/base/random.h"
#include "platform/io/files.h"
#include "platform/os/device.h"

using protocol::ErrorCode;

namespace {

constexpr double firstRetry = 1, longestRetry = 30;   // s
constexpr double stableTime = 10;                     // s; after lasting this long, a connection's back-off starts anew
constexpr size_t maxResponseValues = 10'000;
constexpr int messagesPerFrame = 100;   // or a server that never stops sending would freeze the game

std::vector<Connection*> connections;
std::string loggedFailure;   // until any connection succeeds, since a line that is down is dialled many times

// Unlike the device id, it is never shown or backed up. Only the user can read the file.
std::string DeviceSecret() {
    if (AppSettings::Instance().isRandomId) return AppSettings::Instance().testDevice;
    static std::string secret, folder;
    if (folder == DataFolder()) return secret;
    folder = DataFolder();
    const std::string file = folder + "/device_secret";
    secret = ReadFile(file).value_or("");
    if (backend::IsSecret(secret)) return secret;
    secret = backend::NewSecret();
    if (IsFileMissing(file) || QuarantineFile(file)) WriteFile(file, secret);
    return secret;
}

// Between half and all of the delay, so that the players of a restarted server don't all return at once.
double RetryDelay(int failedAttempts) {
    static Random jitter = Random::FromEntropy();
    return std::min(firstRetry * std::exp2(failedAttempts), longestRetry) * jitter.Float(0.5f, 1);
}

bool HasZeroByte(const Json& value) {
    return value.AsString().find('\0') != std::string::npos || std::ranges::any_of(value.Items(), HasZeroByte);
}

// One short line, or a server's text could pose as the game's own in the terminal.
std::string ForLog(const std::string& text) {
    constexpr size_t maxLength = 200;
    std::string line = text.substr(0, maxLength);
    std::ranges::replace_if(
        line, [](char letter) { return letter < ' ' || letter > '~'; }, '?');
    return line;
}

bool IsLogin(std::string_view call) {
    return call == protocol::DeviceLogin::call || call == protocol::PilotLogin::call;
}

}   // namespace

Connection::Connection(Options options) : options(std::move(options)) { connections.push_back(this); }

Connection::~Connection() { std::erase(connections, this); }

void Connection::Open() {
    if (state == State::Connecting || state == State::Connected) return;
    OnlineService::Instance();   // it calls UpdateAll
    state = State::Connecting;
    Dial();
}

void Connection::Close() {
    Drop("the connection was closed");
    state = State::Closed;
}

int64_t Connection::UtcTime() const { return info.time == 0 ? 0 : info.time + static_cast<int64_t>(now - helloTime); }

PendingCall<protocol::Login> Connection::LogInDevice(bool create, Callback<protocol::Login> done) {
    return Call(protocol::DeviceLogin{DeviceKey(), create}, std::move(done));
}

PendingCall<protocol::Empty> Connection::LinkDevice(Callback<protocol::Empty> done) {
    return Call(protocol::LinkDevice{DeviceKey()}, std::move(done));
}

std::shared_ptr<Endpoint> Connection::GetEndpoint() const {
    return options.endpoint ? options.endpoint : OnlineService::GetEndpoint();
}

std::string Connection::DeviceKey() const {
    const std::string secret = options.deviceSecret.empty() ? DeviceSecret() : options.deviceSecret;
    return backend::DeviceKey(secret, GetEndpoint()->VerifiedName());
}

std::optional<protocol::Error> Connection::MalformedIf(const std::optional<std::string>& readError) {
    if (!readError) return {};
    return protocol::Error{ErrorCode::ServiceFailure, "malformed response: " + ForLog(*readError)};
}

void Connection::Send(const char* name, Json message, size_t maxSize, Finish finish) {
    auto fail = [&](ErrorCode code, const char* why) {
        if (finish) failedCalls.push_back({Time::FrameCount(), {code, why}, std::move(finish)});
    };
    if (!transport) return fail(ErrorCode::Offline, "not connected");

    message.Set("call", name);
    if (finish) message.Set("id", nextId);
    std::string text = message.Write();
    // The service would end the connection for either.
    if (text.size() > maxSize) return fail(ErrorCode::TooLarge, "the message is too large");
    if (HasZeroByte(message)) return fail(ErrorCode::BadRequest, "the message has a zero byte");

    if (openCalls.empty()) waitingSince = now;
    if (finish)
        openCalls.insert(isHandshaking ? openCalls.begin() : openCalls.end(),
                         {nextId++, name, isHandshaking, std::move(finish)});
    if (IsConnected() || isHandshaking) transport->Send(std::move(text));
    else heldMessages.push_back(std::move(text));
}

void Connection::Dial() {
    transport = GetEndpoint()->Connect(address, options.isDuel);
    waitingSince = now;
    isHandshaking = true;
    Call(protocol::Hello{protocol::version, DeviceRegion(), options.isDuel},
         [this](const auto& response) { OnHello(response); });
    isHandshaking = false;
}

void Connection::OnHello(const Response<protocol::ServiceInfo>& response) {
    if (response.error) return Break(response.error->message);
    if (response.result.identity.size() > protocol::maxIdSize) return Break("malformed identity");
    if (options.isDuel && address.empty() && !response.result.roomsAddress.empty()) {
        address = response.result.roomsAddress;
        return Dial();
    }
    info = response.result;
    helloTime = now;
    if (accountId.empty() && !options.isDuel) return OnReady();

    isHandshaking = true;
    LogInDevice(false, [this](const Response<protocol::Login>& login) {
        if (!login.error) return OnReady();
        if (login.error->code != ErrorCode::AccountNotFound || options.isDuel) return Break(login.error->message);
        accountId.clear();   // the service has lost it; the game must log in anew
        OnReady();
    });
    isHandshaking = false;
}

void Connection::OnReady() {
    state = State::Connected;
    loggedFailure.clear();
    for (std::string& text : std::exchange(heldMessages, {})) transport->Send(std::move(text));
    Announce();
}

void Connection::UpdateAll() {
    // Callbacks may create and destroy connections.
    for (Connection* connection : std::vector(connections)) {
        if (std::ranges::count(connections, connection)) connection->Update();
    }
}

void Connection::Update() {
    const std::weak_ptr<bool> self = alive;
    now += Time::frame;

    while (!failedCalls.empty() && failedCalls.front().frame != Time::FrameCount()) {
        FailedCall call = std::move(failedCalls.front());
        failedCalls.pop_front();
        call.finish({std::move(call.error)});
        if (self.expired()) return;
    }
    for (int count = 0; count < messagesPerFrame; ++count) {
        const std::optional<std::string> text = transport ? transport->Receive() : std::nullopt;
        if (!text) break;
        Dispatch(*text);
        if (self.expired()) return;
    }

    if (IsConnected() && now - helloTime > stableTime) failedAttempts = 0;
    if (state == State::Offline && now >= retryTime) Open();
    else if (auto failure = transport ? transport->Failure() : std::nullopt) Break(*failure);
    else if (!openCalls.empty() && now - waitingSince > protocol::responseTimeout) Break("the service doesn't answer");
}

void Connection::Dispatch(const std::string& text) {
    Json message;
    try {
        message = Json::ParseUntrusted(text, maxResponseValues);
    } catch (const DataError&) {
        return Break("malformed message");
    }
    if (const Json* event = message.Find("event")) {
        auto found = eventHandlers.find(event->AsString());
        if (found == eventHandlers.end() || !IsConnected()) return;
        return std::function(found->second)(message);   // a copy, since it may replace itself
    }

    const std::string& loginAccount = message["result"]["profile"]["id"].AsString();
    // Answers come in order. A server that left one out could keep the player waiting with those to other calls.
    if (openCalls.empty() || message["id"].AsInt() != openCalls.front().id ||
        message.Has("result") == message.Has("error") || loginAccount.size() > protocol::maxIdSize)
        return Break("malformed response");
    const OpenCall call = std::move(openCalls.front());
    openCalls.pop_front();
    waitingSince = now;

    const Json* code = message.Find("error");
    if (IsLogin(call.name) || (code && std::string_view(call.name) == protocol::Hello::call))
        refusal = code ? static_cast<ErrorCode>(code->AsInt()) : ErrorCode::None;
    if (code) {
        const std::string why = ForLog(message["message"].AsString());
        return call.finish(
            {protocol::Error{static_cast<ErrorCode>(code->AsInt()), why.empty() ? "unknown error" : why}});
    }
    if (IsLogin(call.name)) accountId = loginAccount;
    call.finish({std::nullopt, message["result"]});
}

void Connection::Break(const std::string& reason) {
    if (std::exchange(loggedFailure, reason) != reason) Log("online service: " + reason);
    lastFailure = reason;
    if (state == State::Connecting) address.clear();   // duels may have moved
    Drop(reason);
    state = options.isDuel ? State::Closed : State::Offline;
    retryTime = now + RetryDelay(failedAttempts++);
    Announce();
}

void Connection::Drop(const std::string& reason) {
    transport.reset();
    heldMessages.clear();
    for (OpenCall& call : std::exchange(openCalls, {})) {
        if (!call.isHandshake)
            failedCalls.push_back({Time::FrameCount(), {ErrorCode::Offline, reason}, std::move(call.finish)});
    }
}

void Connection::Announce() {
    const std::weak_ptr<bool> self = alive;
    const State announced = state;
    for (const auto& handler : std::vector(stateHandlers)) {
        handler(announced);
        if (self.expired()) return;
    }
}
