#pragma once

#include "game/services/online/gift_codes.h"
#include "game/services/online/leaderboard_static.h"
#include "game/services/online/sync_data_manager.h"

// The messages of the first game server, where `type` is the request's code. The online service has replaced it, so
// nothing sends them.

namespace SyncData {

enum class DeviceType { WINDOW, ANDROID, IOS, FACEBOOK };

namespace Base {

enum class RequestType { Save = 2, Load = 3 };

struct BaseRequest {
    RequestType type;
    RECORD(type)
};
struct BaseResponse {
    int status = 0;
    RECORD(status)
};

}   // namespace Base

struct SaveRequest : Base::BaseRequest {
    SaveRequest() : BaseRequest{Base::RequestType::Save} {}
    SaveData data;
    DeviceType deviceType = DeviceType::ANDROID;
    RECORD_OF(BaseRequest, data, deviceType)
};
struct LoadRequest : Base::BaseRequest {
    LoadRequest() : BaseRequest{Base::RequestType::Load} {}
    std::string id;
    DeviceType deviceType = DeviceType::ANDROID;
    RECORD_OF(BaseRequest, id, deviceType)
};
struct SaveResponse : Base::BaseResponse {};
struct LoadResponse : Base::BaseResponse {
    SaveData data;
    RECORD_OF(BaseResponse, data)
};

}   // namespace SyncData

// Leaderboards

struct PushLeaderboardRequest {
    int type = 4;
    UserProfile data;
    RECORD(type, data)
};
struct ReadLeaderboardRequest {
    int type = 5;
    std::string id;
    int size = 0;
    std::string country;
    RECORD(type, id, size, country)
};
struct TransferIdLeaderboardRequest {
    int type = 6;
    std::string oldId, newId;
    RECORD(type, oldId, newId)
};
struct BlockUser {
    int type = 11;
    std::string userId;
    bool hack = false;
    RECORD(type, userId, hack)
};
struct ReadLeaderboardFriendRequest {
    int type = 12;
    std::string id;
    std::vector<std::string> fId;
    RECORD(type, id, fId)
};
using PushLeaderboardResponse = SyncData::Base::BaseResponse;
using TransferIdLeaderboardResponse = SyncData::Base::BaseResponse;

struct MessageAttribute {
    std::string Name;
    bool Log = false;
    RECORD(Name, Log)
};
struct MessageBase : MessageAttribute {};
struct MessageRequest : MessageBase {};
struct UpdateLeaderBoardRequest : MessageRequest {
    std::string LeaderBoardName;
    int Score = 0;
    RECORD_OF(MessageRequest, LeaderBoardName, Score)
};
struct LeaderboardEntry {
    std::string RocketId;
    int Rank = 0, Score = 0;
    std::string DisplayName, Country, AvatarUrl;
    RECORD(RocketId, Rank, Score, DisplayName, Country, AvatarUrl)
};

struct MyConstants {
    static constexpr const char* LeaderboardName = "Default";
};

// Gift codes

struct SaveGiftcodeRequest {
    int type = 7;
    Giftcode data;
    RECORD(type, data)
};
struct FetchGiftcodeRequest {
    int type = 8;
    int skip = 0, limit = 0;
    RECORD(type, skip, limit)
};
struct DeleteGiftcodeRequest {
    int type = 9;
    std::string code;
    RECORD(type, code)
};
struct UseGiftcodeRequest {
    int type = 10;
    std::string code, id;
    RECORD(type, code, id)
};
struct CheckGiftcodeRequest {
    int type = 14;
    std::string code, id;
    RECORD(type, code, id)
};
struct DisableGiftcodeRequest {
    int type = 15;
    std::string code;
    bool enable = false;
    RECORD(type, code, enable)
};
using SaveGiftcodeResponse = SyncData::Base::BaseResponse;
using DeleteGiftcodeResponse = SyncData::Base::BaseResponse;
struct FetchGiftcodeResponse : SyncData::Base::BaseResponse {
    std::vector<Giftcode> records;
    RECORD_OF(BaseResponse, records)
};
