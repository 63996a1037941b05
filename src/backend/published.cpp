#include "backend/published.h"

#include <algorithm>
#include <ctime>
#include <regex>
#include <set>

namespace backend {

using engine::DataError;
using engine::Reader;

namespace {

constexpr int64_t secondsPerDay = 86400;
constexpr size_t minCodeLength = 6;                         // the game refuses shorter ones
constexpr size_t maxItemsLength = 1000;                     // std::regex recurses for each character
constexpr size_t maxSize = protocol::maxResponseSize / 4;   // bytes, so that any part fits in a response
constexpr size_t maxEntries = 2000;                         // of each list
constexpr int maxNumber = 10'000;                           // for seasons, days, stakes and strengths

// UTC seconds at the start of a day such as "2026-12-07".
std::optional<int64_t> ParseDay(const std::string& text) {
    std::tm fields{};
    const char* end = strptime(text.c_str(), "%F", &fields);
    if (!end || *end) return {};
    const int day = fields.tm_mday;
    const int64_t time = timegm(&fields);   // turns 30 February into March
    return fields.tm_mday == day ? std::optional(time) : std::nullopt;
}

void Validate(const Published& published, Reader& reader) {
    auto check = [&](bool condition, const std::string& key, const char* what) {
        if (!condition) reader.Error(key + ": " + what);
    };
    auto checkNumber = [&](int value, const std::string& key) {
        check(value >= 1 && value <= maxNumber, key, "should be from 1 to 10000");
    };

    check(published.titleData.contains("AndroidVersion"), "titleData", "needs \"AndroidVersion\"");
    const std::regex items("([A-Za-z_0-9]+-[1-9][0-9]{0,8})(;[A-Za-z_0-9]+-[1-9][0-9]{0,8}){0,8}");
    for (const auto& [code, content] : published.giftCodes) {
        const std::string key = "giftCodes." + code;
        check(code.size() >= minCodeLength, key, "needs at least 6 characters");
        check(!published.titleData.contains(code), key, "is a key of titleData too");
        check(content.size() <= maxItemsLength && std::regex_match(content, items), key,
              "should be 1 to 9 items, like \"ITEM-10;ITEM-5\"");
    }

    std::set<std::string> mailIds, pilotIds;
    for (const Published::Mail& mail : published.mail) {
        check(!mail.id.empty() && mailIds.insert(mail.id).second, "mail." + mail.id, "needs an id of its own");
        check(!mail.text.empty(), "mail." + mail.id, "needs a text");
    }

    checkNumber(published.season.number, "season.number");
    checkNumber(published.season.days, "season.days");
    check(ParseDay(published.season.firstDay).has_value(), "season.firstDay", "should be a day like \"2026-12-07\"");

    checkNumber(published.league.largestStake, "league.largestStake");
    for (const Published::ComputerPilot& pilot : published.league.computerPilots) {
        const std::string key = "league.computerPilots." + pilot.id;
        check(!pilot.id.empty() && pilotIds.insert(pilot.id).second, key, "needs an id of its own");
        check(protocol::IsValidPilotName(pilot.name), key, "has no valid name");
        check(protocol::IsValidAvatar(pilot.avatar), key, "has no avatar that the game ships");
        checkNumber(pilot.strength, key + ".strength");
    }

    const size_t longestList = std::max({published.titleData.size(), published.giftCodes.size(), published.mail.size(),
                                         published.remoteSettings.size()});
    const std::string text = engine::WriteRecord(published).Write();
    if (longestList > maxEntries) reader.Error("has a list of more than 2000 entries");
    if (text.size() > maxSize) reader.Error("is larger than 256 KB");
    if (text.find("\\u0000") != std::string::npos) reader.Error("has a zero byte");
}

}   // namespace

Published Published::Read(const engine::Json& document, const std::string& source) {
    Published published;
    Reader reader(source, Reader::Unknown::Error);
    reader.logsErrors = false;
    ReadValue(document, published, reader);
    if (reader.Errors().empty()) Validate(published, reader);
    if (reader.Errors().empty()) return published;
    std::string message;
    for (const std::string& error : reader.Errors()) message += (message.empty() ? "" : "\n") + error;
    throw DataError(message);
}

Season Published::SeasonAt(int64_t time) const {
    const int64_t start = ParseDay(season.firstDay).value(), length = season.days * secondsPerDay;
    const int64_t elapsed = std::max<int64_t>(time - start, 0) / length;
    return {season.number + static_cast<int>(elapsed), start + (elapsed + 1) * length};
}

const Published::ComputerPilot* Published::FindComputerPilot(std::string_view id) const {
    auto found = std::ranges::find(league.computerPilots, id, &ComputerPilot::id);
    return found == league.computerPilots.end() ? nullptr : &*found;
}

std::map<std::string, std::string> Published::RemoteValues() const {
    std::map<std::string, std::string> values;
    for (const auto& [key, value] : remoteSettings) values[key] = value.IsString() ? value.AsString() : value.Write();
    return values;
}

void Publish(Database& database, const Published& published) {
    const std::string text = engine::WriteRecord(published).Write();
    database.Transaction([&] {
        database.Run("UPDATE service SET version = version + 1, published = $1", {text});
        for (const Published::ComputerPilot& pilot : published.league.computerPilots) {
            auto stored = database.Run(
                R"(INSERT INTO accounts (id, is_computer, name, avatar, country) VALUES ($1, 1, $2, $3, $4)
                   ON CONFLICT (id) DO UPDATE SET name = $2, avatar = $3, country = $4 WHERE accounts.is_computer = 1
                   RETURNING id)",
                {pilot.id, pilot.name, pilot.avatar, pilot.country});
            if (stored.empty()) throw DataError("the computer pilot " + pilot.id + " has a player's id");
        }
    });
}

bool HasPublished(Database& database) { return database.Run("SELECT version FROM service").at(0).Int(0) > 0; }

}   // namespace backend
