#include "game/services/online/account_preferences.h"

#include "backend/protocol.h"
#include "game/services/online/auto_load_mail_to_local.h"
#include "game/services/online/chat_wrapper.h"
#include "game/services/online/gift_codes.h"
#include "platform/io/preferences.h"

namespace {

constexpr const char* othersKey = "OtherAccounts";
constexpr const char* mailKey = AutoLoadMailToLocal::preferenceKey;
// The player chooses the servers, but each of them can make up any number of accounts.
constexpr size_t maxAccounts = 12, maxAccountsOfServer = 3;
constexpr size_t maxSize = 40 << 10;   // bytes of an account's values, as JSON text

struct OtherAccount {
    std::string key;
    std::map<std::string, Json> values;
    RECORD(key, values)
};

std::string ServerOf(const std::string& key) { return key.substr(0, key.find('/')); }
std::string AccountOf(const std::string& key) { return key.substr(key.rfind('/') + 1); }

// Whether the same ids are the same players.
bool IsSameService(const std::string& previous, const std::string& current) {
    const std::string service = previous.substr(0, previous.rfind('/') + 1);
    return AccountPreferences::IsSameAccount(service + AccountOf(current), current);
}

// The latest first.
std::vector<OtherAccount> Load() {
    std::vector<OtherAccount> others;
    return protocol::ReadText(Preferences::Get(othersKey, ""), others) ? others : std::vector<OtherAccount>();
}

void Store(std::vector<OtherAccount> others) {
    std::vector<OtherAccount> kept;
    std::map<std::string, size_t> accountsOfServer;
    for (OtherAccount& each : others) {
        if (kept.size() == maxAccounts || ++accountsOfServer[ServerOf(each.key)] > maxAccountsOfServer) continue;
        Json& letters = each.values[mailKey];
        letters = AutoLoadMailToLocal::PutAway(letters.AsString());
        if (WriteRecord(each).Write().size() <= maxSize) kept.push_back(std::move(each));
    }
    Preferences::Set(othersKey, WriteRecord(kept).Write());
    Preferences::SaveSoon();
}

}   // namespace

bool AccountPreferences::IsSameAccount(const std::string& stored, const std::string& current) {
    const bool isOld = std::ranges::count(stored, '/') < 2;
    return stored == current || (isOld && current.ends_with("/" + stored));
}

void AccountPreferences::Switch(const std::string& previous, const std::string& current) {
    OtherAccount left{previous, {}};
    const std::string gifts = unconfirmedGiftPrefix + AccountOf(previous) + "/";
    std::vector<std::string_view> prefixes = {mailKey, "PVP_LEAGUE_", "PVP_LEADERBOARD_", gifts};
    if (!IsSameService(previous, current)) prefixes.push_back(Plumwing::Chat::ChatUserFilter::preferenceKey);
    for (std::string_view prefix : prefixes) left.values.merge(Preferences::Take(prefix));

    std::vector<OtherAccount> others = Load();
    const auto returning =
        std::ranges::find_if(others, [&](const OtherAccount& each) { return IsSameAccount(each.key, current); });
    if (returning != others.end()) {
        Preferences::PutBack(returning->values);
        others.erase(returning);
    }
    others.insert(others.begin(), std::move(left));
    Store(std::move(others));
}

// Older games had one preference for each account's letters, and no limit.
void AccountPreferences::Migrate() {
    const std::string prefix = std::string(mailKey) + "/";
    std::map<std::string, Json> old = Preferences::Take(prefix);
    if (old.empty()) return;
    std::vector<OtherAccount> others = Load();
    for (auto& [key, letters] : old) others.push_back({key.substr(prefix.size()), {{mailKey, std::move(letters)}}});
    Store(std::move(others));
}
