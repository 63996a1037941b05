#pragma once

#include "backend/protocol.h"
#include "game/services/online/context.h"

namespace Plumwing::Chat {

constexpr const char *WORLD_CHANNEL = protocol::chatChannels[0], *GUILD_CHANNEL = protocol::chatChannels[1];

constexpr int maxMessageLength = 150;   // characters

enum class MessageType { PlainText, Emoji, Invite, InviteExpire };
enum class GameMode { TUTORIAL, MISSION, ENDLESS, ONLINE, P2V2, WORLDBOSS, ARENA, EVENTBOSS, COOP };

// A chat message, as it is sent and as it is listed. A receiver takes the sender's id, name and avatar from the
// service, and sets `size`, `isMine` and `isExpire` itself.
struct MessageChat {
    MessageType messageType = MessageType::PlainText;
    std::string msg, username, avatarUrl, emojiId, playerId, roomId;
    GameMode gameMode = GameMode::ONLINE;
    int vipLevel = 0;
    float size = -1;   // the content's height, once measured
    bool isMine = false, isExpire = false;
    std::string idPackage;   // messages of another application are dropped
    RECORD(messageType, msg, username, avatarUrl, emojiId, playerId, roomId, gameMode, vipLevel, size, isMine, isExpire,
           idPackage)
};

// Two profiles are the same player's if their ids are equal, whatever else has changed.
struct ComparerModel {
    static bool Equals(const std::optional<PlayerProfile>& one, const std::optional<PlayerProfile>& other) {
        return one && other && one->playerId == other->playerId;
    }
};

// One chat channel: it subscribes, again after each reconnect, sends and collects messages. It needs a login, and
// unsubscribes when it is destroyed.
class ChatWrapper : public Component {
public:
    void Connect(const std::string& appId, std::string channelName);

    bool CanChat() const { return isSubscribed; }
    bool IsSubscribing() const { return isSubscribing; }
    // False for 5 s after each message. The buttons follow this; sending doesn't check it.
    bool CanChatEnable() const { return Time::RealNow() >= lockedUntil; }
    void SendMessage(const std::string& text) { Publish({.msg = text}); }
    void SendEmoji(const std::string& id) { Publish({.messageType = MessageType::Emoji, .emojiId = id}); }
    void SendInvite(const std::string& text, const std::string& room, GameMode mode);
    void SendInviteExpire(const std::string& room);

    std::vector<MessageChat> MessageList;   // the last thousand, oldest first
    // After each batch, which may also have expired invites. `dropped` is how many of the oldest messages are gone.
    std::function<void(int dropped)> onMessages;
    std::function<void(const MessageChat&)> onSendFailed;

    void OnDestroy() override;

private:
    Coroutine StaySubscribed();
    void Publish(MessageChat message);
    void OnGetMessages(const protocol::ChatBatch& batch);

    std::string channel;
    bool isSubscribed = false, isSubscribing = false;
    std::string serviceIdentity;   // whose numbers these are
    int64_t lastNumber = 0;        // of the newest message received
    double lockedUntil = 0;        // real time
    PROPERTIES(Component)
};

// The players whose messages are hidden. Kept in the preferences.
class ChatUserFilter {
public:
    static constexpr const char* preferenceKey = "USER_FILTER_KEYS";

    static bool Contains(const std::string& playerId);
    static void AddKey(const std::string& playerId);
    static void RemoveKey(const std::string& playerId);
    static std::string GetListKey();   // each id with a comma before it
};

}   // namespace Plumwing::Chat
