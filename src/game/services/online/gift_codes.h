#pragma once

#include "game/data/reward.h"

enum class GiftcodeType { ONE_TIME, MULTI_TIME, LIMIT_AMOUNT };

// A gift code as the operator writes it. Only the content matters to the game.
struct Giftcode {
    std::string code;
    GiftcodeType type = GiftcodeType::ONE_TIME;
    int64_t createdTime = 0, expiredTime = 0;   // ms since 1970, like usedTime
    bool enable = false, used = false;
    int64_t usedTime = 0;
    std::string title;
    std::string content;   // "GOLD_SMALL_AMOUNT-1000;CRYSTAL_SMALL_AMOUNT-50"
    std::string description;
    int remain = 0;   // uses left of a LIMIT_AMOUNT code
    RECORD(code, type, createdTime, expiredTime, enable, used, usedTime, title, content, description, remain)
};

// The title data's value under a code.
struct UseGiftcodeResponse {
    int status = 0;   // anything else refuses the code
    std::optional<Giftcode> data;
    RECORD(status, data)
};

// Of preferences, one for each code that the service may have recorded without the gifts being granted. The account's id,
// "/" and the code follow.
constexpr const char* unconfirmedGiftPrefix = "UnconfirmedGiftCode/";

// Returns nullopt if any entry is malformed or names an unknown item.
std::optional<std::vector<UIReward>> ParseGiftContent(std::string_view content);

struct GiftResult {
    enum class Outcome { Accepted, Invalid, AlreadyRedeemed, NoConnection, NotSaved } outcome;
    std::vector<UIReward> rewards;
};

// Redeems a code once per account: checks its content, records it in the account's user data, and only then hands out
// the rewards, which `done` must grant. Calls back exactly once.
void CheckGiftCode(const std::string& code, std::function<void(const GiftResult&)> done);
