#include "backend/chat.h"

#include <algorithm>

#include "backend/service.h"

namespace backend {

namespace {

constexpr double pollInterval = 0.1, pollIntervalAfterFailure = 1;   // s
// Serving 10,000 listeners at once would stall the duels, and fill the server's line. With more players, that is a
// faster one: 13 to 52 Mbit/s are assumed.
constexpr int batchesPerTick = 100;
constexpr size_t bytesPerListener = 40, minBytesPerTick = 16 << 10, maxBytesPerTick = 64 << 10;
constexpr int64_t usualTextSize = 400;   // bytes; a longer one counts as several, as it also costs other servers more
constexpr int64_t historyLength = 20, maxBatchLength = 30, keptMessages = 1000;

size_t ChannelIndex(std::string_view name) {
    const auto* found = std::ranges::find(protocol::chatChannels, name);
    Require(found != std::end(protocol::chatChannels), "unknown channel");
    return static_cast<size_t>(found - protocol::chatChannels);
}

}   // namespace

Chat::Chat(Host& host, SharedState& shared) : host(host), shared(shared) {
    for (const char* name : protocol::chatChannels) channels.emplace_back().name = name;
}

Chat::Channel& Chat::Find(const std::string& name) { return channels[ChannelIndex(name)]; }

void Chat::Subscribe(Session& session, const std::string& name) {
    Channel& channel = Find(name);
    channel.Remove(session);
    const auto listener = channel.listeners.insert(channel.listeners.end(), {&session});
    channel.listenerOf[&session] = listener;
    // The history goes out at once, even before the response, while the call's address is charged for the time. In the
    // queue, an address that subscribes again and again would hold up everybody's messages.
    if (channel.isCurrent) channel.SendBatch(*listener);
}

void Chat::Unsubscribe(Session& session, const std::string& name) { Find(name).Remove(session); }

void Chat::OnClosed(Session& session) {
    for (Channel& channel : channels) channel.Remove(session);
}

void Chat::Channel::Remove(Session& session) {
    if (auto entry = listenerOf.extract(&session)) listeners.erase(entry.mapped());
}

void Chat::Tick() {
    for (size_t index = 0; Channel & channel : channels) {
        shared.chatListeners[index++] = std::ssize(channel.listeners);
        if (channel.listeners.empty()) {
            channel.isCurrent = false;
            continue;
        }
        if (!channel.isPolling && host.Now() >= channel.nextPoll) Poll(channel);
        if (channel.isCurrent) Deliver(channel);
    }
}

void Chat::Poll(Channel& channel) {
    channel.isPolling = true;
    channel.nextPoll = host.Now() + pollInterval;
    auto rows = std::make_shared<std::vector<Row>>();
    auto read = [rows, name = channel.name, after = channel.LastNumber()](Database& database) {
        *rows = database.Run(
            "SELECT number, sender, name, avatar, body FROM chat WHERE channel = $1 AND number > $2 ORDER BY number",
            {name, after});
    };
    host.RunOnWorker(
        Host::Worker::Database, channel.name, read, [this, rows, &channel](const std::exception_ptr& failure) {
            channel.isPolling = false;
            if (failure) {
                channel.nextPoll = host.Now() + pollIntervalAfterFailure;
                return host.ReportFailure("cannot read the chat: " + Describe(failure));
            }
            channel.isCurrent = true;
            if (!rows->empty()) channel.batches.clear();
            for (const Row& row : *rows) {
                if (row.Int(0) != channel.LastNumber() + 1) channel.messages.clear();
                channel.messages.push_back({row.Int(0), row.Text(1), row.Text(2), row.Text(3), row.Text(4)});
                if (std::ssize(channel.messages) > keptMessages) channel.messages.pop_front();
            }
        });
}

// A listener who has caught up moves to the back, so when the first one lacks nothing, nobody does.
void Chat::Deliver(Channel& channel) {
    const int64_t last = channel.LastNumber();
    std::list<Listener>& listeners = channel.listeners;
    const size_t bytesPerTick = std::clamp(listeners.size() * bytesPerListener, minBytesPerTick, maxBytesPerTick);
    size_t bytes = 0;
    for (int sent = 0; sent < batchesPerTick && bytes < bytesPerTick && listeners.front().lastNumber != last; ++sent) {
        bytes += channel.SendBatch(listeners.front());
        if (listeners.front().lastNumber == last) listeners.splice(listeners.end(), listeners, listeners.begin());
    }
}

size_t Chat::Channel::SendBatch(Listener& listener) {
    const int64_t last = LastNumber(), beforeFirst = last - std::ssize(messages);
    const int64_t after = std::max(listener.lastNumber.value_or(last - historyLength), beforeFirst);
    const int64_t count = std::min(last - after, maxBatchLength);
    // The history was asked for.
    const Link::Cause cause = listener.lastNumber ? Link::Cause::Other : Link::Cause::Client;
    listener.lastNumber = after + count;
    if (count == 0) return 0;
    std::string& batch = batches[after];
    if (batch.empty()) {
        const auto first = messages.begin() + (after - beforeFirst);
        batch = Session::Serialize<protocol::ChatBatch>({name, {first, first + count}});
    }
    listener.session->SendText(batch, cause);
    return batch.size();
}

protocol::Empty Subscribe(Service& service, Session& session, const protocol::Subscribe& call) {
    service.chat.Subscribe(session, call.channel);
    return {};
}

protocol::Empty Unsubscribe(Service& service, Session& session, const protocol::Unsubscribe& call) {
    service.chat.Unsubscribe(session, call.channel);
    return {};
}

protocol::Empty SetOnlineStatus(Service&, Session& session, const protocol::SetOnlineStatus& call) {
    session.caller.onlineStatus = call.status;
    return {};
}

protocol::Empty SendChat(Request& request, const protocol::SendChat& call) {
    const size_t index = ChannelIndex(call.channel);
    const std::string_view channel = protocol::chatChannels[index];
    Require(!call.text.empty(), "the text is empty");
    Require(call.text.size() <= protocol::maxChatText, "the text is too long", ErrorCode::TooLarge);
    // In JSON they take six bytes each.
    Require(std::ranges::none_of(call.text, [](unsigned char character) { return character < ' '; }),
            "the text has control characters");
    request.LimitAccount(request.shared.chatTexts, "too many chat messages");
    SharedState& shared = request.shared;
    const int64_t size = std::max(std::ssize(Json(call.text).Write()), usualTextSize);
    Require(
        shared.chatTextsByAddress.Take(request.caller.address, request.now, static_cast<double>(size) / usualTextSize),
        "too many chat messages from this address", ErrorCode::TooOften);
    // One text is always possible, however many listen.
    const auto most = static_cast<int64_t>(shared.limits.chatBytesByAddress.burst);
    request.LimitBytes(shared.chatBytesByAddress, std::min(size * shared.chatListeners[index], most));
    Database& database = request.database;
    request.Write([&] {
        // The channel's row stays locked until the commit, so messages become visible in the order of their numbers.
        // With a sequence, a reader could see 8 before 7 and never ask for 7.
        const int64_t number = database
                                   .Run(R"(INSERT INTO channels VALUES ($1, 1) ON CONFLICT (name)
                                               DO UPDATE SET last_number = channels.last_number + 1 RETURNING last_number)",
                                        {channel})[0]
                                   .Int(0);
        database.Run("INSERT INTO chat SELECT $1, $2, id, name, avatar, $3 FROM accounts WHERE id = $4",
                     {channel, number, call.text, request.caller.account});
        database.Run("DELETE FROM chat WHERE channel = $1 AND number <= $2", {channel, number - keptMessages});
    });
    return {};
}

}   // namespace backend
