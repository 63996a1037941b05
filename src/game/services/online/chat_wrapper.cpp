#include "game/services/online/chat_wrapper.h"

#include "game/core/app_settings.h"
#include "game/data/static.h"
#include "game/services/online/online_service.h"
#include "platform/base/utf8.h"
#include "platform/io/preferences.h"

namespace Plumwing::Chat {

namespace {

constexpr float sendLockTime = 5;         // s
constexpr float reconnectInterval = 10;   // s
constexpr size_t maxBatchSize = 30, maxMessages = 1000;
constexpr int connectedStatus = 7;

PlayerProfile OwnProfile() { return Context::CurrentUserPlayfabProfile().value_or(PlayerProfile()); }

std::optional<MessageChat> ReadMessage(const protocol::ChatMessage& received) {
    MessageChat message;
    if (received.sender.empty() || !protocol::ReadText(received.text, message)) return {};
    if (message.idPackage != AppSettings::Instance().identifier) return {};
    message.playerId = received.sender;
    message.username = received.name.empty() ? "Anonymous" : received.name;
    message.avatarUrl = received.avatar;
    message.size = -1;
    message.isMine = received.sender == OwnProfile().playerId;
    // On a server, other players would still read "Anonymous".
    if (message.isMine && received.name.empty() && OnlineService::IsLocal()) message.username = Static::GetNickName();
    message.isExpire = false;
    // Line breaks, or more than can be typed, would let one message fill the screen.
    size_t end = 0;
    for (int count = 0; count < maxMessageLength && end < message.msg.size(); ++count) DecodeUtf8(message.msg, end);
    message.msg.resize(end);
    std::ranges::replace_if(
        message.msg, [](unsigned char byte) { return byte < ' '; }, ' ');
    return message;
}

}   // namespace

void ChatWrapper::Connect(const std::string& appId, std::string channelName) {
    channel = std::move(channelName);
    LogDebug("Connecting... " + appId + "/" + channel);
    // A connection has one handler for each event.
    OnlineService::Main().On<protocol::ChatBatch>([](const protocol::ChatBatch& batch) {
        for (ChatWrapper* wrapper : Scene::FindAll<ChatWrapper>()) {
            if (wrapper->channel == batch.channel) wrapper->OnGetMessages(batch);
        }
    });
    StartCoroutine(StaySubscribed());
}

Coroutine ChatWrapper::StaySubscribed() {
    Connection& connection = OnlineService::Main();
    for (;;) {
        connection.Open();
        isSubscribing = true;
        auto subscription = connection.Call(protocol::Subscribe{channel});
        co_await subscription;
        isSubscribing = false;
        if (!subscription->error) {
            isSubscribed = true;
            connection.Post(protocol::SetOnlineStatus{connectedStatus});
            co_await Until{[&] { return !connection.IsConnected(); }};
            isSubscribed = false;
            continue;
        }
        // The connection may come back by itself before the next attempt is due.
        const double due = Time::RealNow() + reconnectInterval;
        const bool wasConnected = connection.IsConnected();
        co_await Until{[&] { return Time::RealNow() >= due || (!wasConnected && connection.IsConnected()); }};
    }
}

void ChatWrapper::OnDestroy() {
    if (!channel.empty() && OnlineService::HasInstance()) OnlineService::Main().Post(protocol::Unsubscribe{channel});
}

void ChatWrapper::SendInvite(const std::string& text, const std::string& room, GameMode mode) {
    Publish({.messageType = MessageType::Invite, .msg = text, .roomId = room, .gameMode = mode});
}

void ChatWrapper::SendInviteExpire(const std::string& room) {
    Publish({.messageType = MessageType::InviteExpire, .roomId = room});
}

void ChatWrapper::Publish(MessageChat message) {
    const PlayerProfile profile = OwnProfile();
    message.playerId = profile.playerId;
    message.username = profile.displayName;
    message.avatarUrl = profile.avatarUrl;
    message.idPackage = AppSettings::Instance().identifier;
    protocol::SendChat request{channel, WriteRecord(message).Write()};
    OnlineService::Main().Call(request, [self = Ref(this), message](const auto& response) {
        if (self && response.error && self->onSendFailed) self->onSendFailed(message);
    });
    lockedUntil = Time::RealNow() + sendLockTime;
}

void ChatWrapper::OnGetMessages(const protocol::ChatBatch& batch) {
    // A service that was restored from a backup counts on from there, and another one counts for itself.
    const std::string& identity = OnlineService::Main().Info().identity;
    const bool isRestored = !batch.messages.empty() && batch.messages.back().number < lastNumber;
    size_t dropped = 0;
    if (std::exchange(serviceIdentity, identity) != identity || isRestored) {
        dropped = MessageList.size();
        MessageList.clear();
        lastNumber = 0;
    }
    for (size_t index = 0; index < std::min(batch.messages.size(), maxBatchSize); ++index) {
        const protocol::ChatMessage& received = batch.messages[index];
        if (received.number <= lastNumber) continue;   // each subscription begins with the latest messages
        lastNumber = received.number;
        std::optional<MessageChat> message = ReadMessage(received);
        if (!message) continue;
        if (message->messageType != MessageType::InviteExpire) {
            MessageList.push_back(std::move(*message));
            continue;
        }
        for (MessageChat& listed : MessageList)
            listed.isExpire |= listed.roomId == message->roomId && listed.playerId == message->playerId;
    }
    if (MessageList.size() > maxMessages) {
        dropped = MessageList.size() - maxMessages;
        MessageList.erase(MessageList.begin(), MessageList.end() - maxMessages);
    }
    if (onMessages) onMessages(static_cast<int>(dropped));
}

COMPONENT(ChatWrapper)

std::string ChatUserFilter::GetListKey() { return Preferences::Get(preferenceKey, ""); }

bool ChatUserFilter::Contains(const std::string& playerId) {
    return (GetListKey() + ",").find("," + playerId + ",") != std::string::npos;
}

void ChatUserFilter::AddKey(const std::string& playerId) {
    if (!Contains(playerId)) Preferences::Set(preferenceKey, GetListKey() + "," + playerId);
    Preferences::SaveSoon();
}

void ChatUserFilter::RemoveKey(const std::string& playerId) {
    std::string list = GetListKey();
    size_t position = (list + ",").find("," + playerId + ",");
    if (position != std::string::npos) Preferences::Set(preferenceKey, list.erase(position, playerId.size() + 1));
    Preferences::SaveSoon();
}

}   // namespace Plumwing::Chat
