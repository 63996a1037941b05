#pragma once

#include "platform/io/record.h"

// What the game and the online service say to each other. docs/online.md has the rules.
//
//     {"id": 7, "call": "boardAround", "board": "PvPLeague", "count": 20}
//     {"id": 7, "result": {...}}    {"id": 7, "error": 1001, "message": "..."}    {"event": "chat", ...}
//
// A call is a record with a name and a result type; its fields sit beside "id" and "call", so it can't have fields of
// those names. A call without an "id" gets no response. An event is a record with a name. Times are UTC seconds since
// 1970.
namespace protocol {

using engine::Json;

constexpr int version = 2;
// The oldest game that may connect. Those before it would overwrite a newer backup unseen.
constexpr int oldestVersion = 2;

// In bytes of JSON text.
constexpr size_t maxMessageSize = 4 << 10;
constexpr size_t maxBulkMessageSize = 256 << 10;   // for records marked BULK
constexpr size_t maxResponseSize = 1 << 20;

// After this time without any response while calls are open, the game gives up its connection.
constexpr double responseTimeout = 10;   // s

#define CALL(name, ResultType)                \
    static constexpr const char* call = name; \
    using Result = ResultType;
#define BULK static constexpr bool isBulk = true;
#define EVENT(name) static constexpr const char* event = name;

template <class Call>
constexpr size_t maxSizeOf = requires { Call::isBulk; } ? maxBulkMessageSize : maxMessageSize;

enum class ErrorCode {
    None = 0,
    Offline = 1,   // never sent: the service is unreachable or silent, or the connection broke
    BadRequest = 1000,
    AccountNotFound = 1001,   // only from a device login that may not create an account
    NotAllowed,
    TooOften,
    TooLarge,
    WrongVersion,
    ServiceFailure,
    NameTaken,
    WrongPassword,   // or an unknown name
    PilotHasAccount,
    AccountHasPilot,
    Changed,
    RoomGone = 32758,
    RoomClosed = 32764,
    RoomFull = 32765,
};

struct Error {
    ErrorCode code = ErrorCode::None;
    std::string message;   // in English, for logs
};

struct Empty {
    RECORD()
};

struct Values {
    BULK std::map<std::string, std::string> values;
    RECORD(values)
};

// Connecting.

struct ServiceInfo {
    std::string identity;   // changes when the accounts are no longer the same ones
    int64_t time = 0;
    std::string roomsAddress;   // where duels are played; empty for this very service
    std::string country;        // for older games: the region that was sent; empty if it wasn't two letters
    int64_t startTime = 0;      // of this server's run: another one after a reconnect means that it was restarted
    RECORD(identity, time, roomsAddress, country, startTime)
};
struct Hello {
    CALL("hello", ServiceInfo)
    int version = 0;
    std::string region;
    bool isDuel = false;   // a duel's connection is given up sooner when it falls silent
    RECORD(version, region, isDuel)
};

// Accounts.

constexpr size_t maxIdSize = 64;   // bytes; the game keeps data under the ids of accounts and services

// The order of Profile::statistics.
enum class Statistic { Campaign, Endless, Hard, Stars, League };
constexpr const char* statisticNames[] = {"Default", "Endless", "Hard", "Stars", "PvPLeague"};

struct Profile {
    std::string id;
    std::string pilot, name, avatar;   // of the linked pilot account; empty without one
    std::string country;
    std::vector<int> statistics;   // always all five
    RECORD(id, pilot, name, avatar, country, statistics)
};

struct Login {
    Profile profile;
    bool isNew = false;
    RECORD(profile, isNew)
};

// Connection::LogInDevice and Connection::LinkDevice fill in the key.
struct DeviceLogin {
    CALL("deviceLogin", Login)
    std::string key;
    bool create = false;
    RECORD(key, create)
};
// From now on the device logs in to the caller's account.
struct LinkDevice {
    CALL("linkDevice", Empty)
    std::string key;
    RECORD(key)
};
struct GetProfile {
    CALL("getProfile", Profile)
    RECORD()
};

// Pilot accounts. A name has 3 to 16 letters, digits, inner spaces or "_-.", and is unique whatever its case.

constexpr size_t minNameLength = 3, maxNameLength = 16;            // characters
constexpr size_t minPasswordLength = 8, maxPasswordLength = 128;   // bytes
constexpr int avatarCount = 12;
// Older pilots may have letters without a shape in their names.
bool IsValidPilotName(std::string_view name, bool isNew = true);
// Equal for names that differ only in case.
std::string PilotNameKey(std::string_view name);
std::string AvatarName(int number);   // from 1: "Menu/Avatars/avatar-01"
bool IsValidAvatar(std::string_view avatar);

struct Pilot {
    std::string id, name, avatar;
    std::string account;   // the account that it is linked to, if any
    RECORD(id, name, avatar, account)
};
// Signs the connection in as a pilot until it ends. With `create`, registers the pilot first, unless it exists with
// this password and no other account has it. Errors: NameTaken, WrongPassword, TooOften.
struct PilotSignIn {
    CALL("pilotSignIn", Pilot)
    std::string name, password;
    bool create = false;
    std::string avatar;   // with `create`
    RECORD(name, password, create, avatar)
};
// Gives the caller's account the signed-in pilot, with its name and avatar. Errors: PilotHasAccount, AccountHasPilot.
struct LinkPilot {
    CALL("linkPilot", Profile)
    RECORD()
};
// Switches the connection to the signed-in pilot's account, which is created if there is none.
struct PilotLogin {
    CALL("pilotLogin", Login)
    RECORD()
};
// For an account with a pilot.
struct SetAvatar {
    CALL("setAvatar", Empty)
    std::string avatar;
    RECORD(avatar)
};

// The caller's own data.

// A value's version is its Hash, or "" for a key that was never stored. Error: Changed.
struct SetUserData {
    CALL("setUserData", Empty)
    BULK std::map<std::string, std::string> values;
    std::vector<std::string> replaces;   // if not empty, only values of these versions may be overwritten
    RECORD(values, replaces)
};
// Keys that were never stored are absent from the result.
struct GetUserData {
    CALL("getUserData", Values)
    std::optional<std::string> key;   // all keys by default
    RECORD(key)
};
// The texts by mail id, without the deleted ones.
struct GetMail {
    CALL("getMail", Values)
    RECORD()
};
struct DeleteMail {
    CALL("deleteMail", Empty)
    std::vector<std::string> ids;
    RECORD(ids)
};
struct SendSupport {
    CALL("sendSupport", Empty)
    BULK std::string text;
    RECORD(text)
};
struct SendEvents {
    CALL("sendEvents", Empty)
    BULK std::string events;   // JSON text, stored unread
    RECORD(events)
};

// What the operator publishes.

// "AndroidVersion" and other settings, and under each gift code the text
// {"status":0,"data":{"code":"...","content":"GOLD_SMALL_AMOUNT-1000;..."}}.
struct GetTitleData {
    CALL("getTitleData", Values)
    RECORD()
};
// Needs no login. Values that aren't strings come as JSON text.
struct GetRemoteSettings {
    CALL("getRemoteSettings", Values)
    RECORD()
};

// Leaderboards, named after their statistics.

constexpr int maxBoardEntries = 100;

struct BoardEntry {
    int position = 0;   // from 0
    int value = 0;
    Profile profile;
    RECORD(position, value, profile)
};
struct Board {
    std::vector<BoardEntry> entries;
    int season = 1;   // of the league
    int64_t seasonEnd = 0, time = 0;
    RECORD(entries, season, seasonEnd, time)
};
// Overwrites any statistic but the league's.
struct SetStatistic {
    CALL("setStatistic", Empty)
    std::string name;
    int value = 0;
    RECORD(name, value)
};
struct BoardPage {
    CALL("boardPage", Board)
    std::string board;
    int start = 0, count = 0;
    bool friendsOnly = false;   // pilots have no friends yet, so this lists the caller alone
    RECORD(board, start, count, friendsOnly)
};
// Always includes the caller: last, with 0, if the statistic was never set.
struct BoardAround {
    CALL("boardAround", Board)
    std::string board;
    int count = 0;
    RECORD(board, count)
};

// The one function is "AddScorePvP", from ScoreChange to LeagueScore.
struct RunFunction {
    CALL("runFunction", Json)
    std::string name;
    Json argument;
    RECORD(name, argument)
};
struct ScoreChange {
    int score = 0;
    std::string id;   // the caller or a computer pilot
    RECORD(score, id)
};
struct LeagueScore {
    int currentScore = 0, version = 0;   // the version is the season
    RECORD(currentScore, version)
};

// Chat. A subscription ends with its connection.

constexpr const char* chatChannels[] = {"WorldChannel_v8", "GuildChannel"};
constexpr size_t maxChatText = 1 << 10;   // bytes

// ChatBatch events follow, beginning with the last 20 messages.
struct Subscribe {
    CALL("subscribe", Empty)
    std::string channel;
    RECORD(channel)
};
struct Unsubscribe {
    CALL("unsubscribe", Empty)
    std::string channel;
    RECORD(channel)
};
struct SendChat {
    CALL("sendChat", Empty)
    std::string channel, text;
    RECORD(channel, text)
};
// The caller's presence, which lasts as long as the connection. It is meant for friends, and pilots have none yet.
struct SetOnlineStatus {
    CALL("setOnlineStatus", Empty)
    int status = 0;
    RECORD(status)
};
struct ChatMessage {
    int64_t number = 0;                 // in its channel, from 1
    std::string sender, name, avatar;   // as the service knows them
    std::string text;
    RECORD(number, sender, name, avatar, text)
};
struct ChatBatch {
    EVENT("chat")
    std::string channel;
    std::vector<ChatMessage> messages;   // 1 to 30, in order
    RECORD(channel, messages)
};

// Reads a record that came from the other end, logging nothing. None of its texts may be longer than a message with
// such a record, since the game writes what it keeps with every save. Returns the first error, or nullopt.
template <class Value>
std::optional<std::string> Read(const Json& from, Value& value) {
    engine::Reader reader("message");
    reader.logsErrors = false;
    reader.maxTextSize = maxSizeOf<Value>;
    ReadValue(from, value, reader);
    return reader.Errors().empty() ? std::nullopt : std::optional(reader.Errors().front());
}

// Reads JSON text that was stored on the service or sent by another player. Returns false if it is malformed.
template <class Value>
bool ReadText(std::string_view text, Value& value) {
    constexpr size_t maxValues = 100'000;
    try {
        return !Read(Json::ParseUntrusted(text, maxValues), value);
    } catch (const engine::DataError&) {
        return false;
    }
}

}   // namespace protocol
