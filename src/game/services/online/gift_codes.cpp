#include "game/services/online/gift_codes.h"

#include <sstream>

#include "game/core/format_text.h"
#include "game/data/config/ui_config.h"
#include "game/services/online/my_play_fab_manager.h"
#include "game/services/online/online_service.h"
#include "game/services/online/reply.h"
#include "platform/io/preferences.h"

namespace {

using enum GiftResult::Outcome;
using protocol::ErrorCode;
using OnResult = std::function<void(const GiftResult&)>;

constexpr const char* redeemedKey = "PlayfabDataGiftCode";
constexpr size_t maxItems = 9;          // as when a code is published
constexpr int maxAmount = 10'000'000;   // a UIReward holds larger ones inexactly

struct PlayfabListKeyGiftCode {
    std::vector<std::string> keys;
    RECORD(keys)
};

std::optional<UIReward> ParseEntry(std::string entry) {
    size_t dash = entry.find('-');
    if (dash == std::string::npos) return {};
    for (char& letter : entry) letter = letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
    std::optional<ITEM_NAME> item = EnumValue<ITEM_NAME>(entry.substr(0, dash));
    const int amount = ParseInt(std::string_view(entry).substr(dash + 1)).value_or(0);
    if (!item || !UIConfig::Instance().GetItemConfig().GetConfig(*item)) return {};
    if (amount < 1 || amount > maxAmount) return {};
    return UIReward(*item, static_cast<float>(amount));
}

// Other title data, such as the game's version, has no such content and is therefore no code.
std::optional<std::vector<UIReward>> RewardsOf(const std::string& code, const protocol::Values& titleData) {
    auto found = titleData.values.find(code);
    UseGiftcodeResponse response;
    if (found == titleData.values.end() || !protocol::ReadText(found->second, response)) return {};
    if (response.status != 0 || !response.data) return {};
    return ParseGiftContent(response.data->content);
}

// Runs one redemption at a time, since each rewrites the whole list of codes.
class GiftCodeClient : public TSingleton<GiftCodeClient> {
public:
    Coroutine Enqueue(std::string code, OnResult done) {
        while (isBusy) co_await NextFrame();
        isBusy = true;
        co_await Redeem(code, done);
        isBusy = false;
    }

private:
    // Both reads are fresh: a code may be new, or another device of the account may have used it.
    static Coroutine Redeem(std::string code, OnResult done, bool isSecondTry = false) {
        if (!MyPlayFabManager::IsLoggedOnPlayFab()) co_return done({NoConnection});
        auto titleData = OnlineService::Main().Call(protocol::GetTitleData{});
        Reply<MyPlayFabManager::UserValue> stored;
        MyPlayFabManager::GetUserData(false, redeemedKey, stored.Callback());
        co_await titleData;
        co_await stored;
        if (titleData->error || !stored->isRead) co_return done({NoConnection});

        std::optional<std::vector<UIReward>> rewards = RewardsOf(code, titleData->result);
        if (!rewards) co_return done({Invalid});
        PlayfabListKeyGiftCode redeemed;
        if (stored->text && !protocol::ReadText(*stored->text, redeemed)) redeemed = {};

        // If the service records a code but its answer is lost, the gifts are still due at the next try.
        const std::string mark = unconfirmedGiftPrefix + MyPlayFabManager::AccountId() + "/" + code;
        if (std::ranges::count(redeemed.keys, code) == 0) {
            Preferences::Set(mark, 1);
            if (!Preferences::Save()) {   // before the service hears of it
                Preferences::Delete(mark);
                co_return done({NotSaved});
            }
            redeemed.keys.push_back(code);
            Reply<ErrorCode> answer;
            MyPlayFabManager::ReplaceUserData(
                redeemedKey, WriteRecord(redeemed).Write(), {stored->version},
                [callback = answer.Callback()](ErrorCode error, const std::string&) { callback(error); });
            co_await answer;
            if (*answer == ErrorCode::Offline) co_return done({NoConnection});
            if (*answer != ErrorCode::None) {   // nothing was recorded
                Preferences::Delete(mark);
                Preferences::SaveSoon();
            }
            if (*answer == ErrorCode::Changed && !isSecondTry)   // by another device
                co_return co_await Redeem(code, done, true);
            if (*answer != ErrorCode::None) co_return done({NoConnection});
        }
        if (!Preferences::Has(mark)) co_return done({Invalid});
        Preferences::Delete(mark);
        done({Accepted, *rewards});
    }

    bool isBusy = false;
    PROPERTIES(TSingleton<GiftCodeClient>)
};
COMPONENT(GiftCodeClient)

}   // namespace

std::optional<std::vector<UIReward>> ParseGiftContent(std::string_view content) {
    std::vector<UIReward> rewards;
    std::istringstream entries{std::string(content)};
    for (std::string entry; std::getline(entries, entry, ';');) {
        std::optional<UIReward> reward = ParseEntry(entry);
        if (!reward || rewards.size() == maxItems) return {};
        rewards.push_back(*reward);
    }
    return rewards;
}

void CheckGiftCode(const std::string& code, OnResult done) {
    GiftCodeClient& client = GiftCodeClient::Instance();
    client.StartCoroutine(client.Enqueue(code, std::move(done)));
}
