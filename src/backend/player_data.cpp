#include "backend/player_data.h"

#include "backend/secrets.h"

namespace backend {

namespace {

constexpr int64_t eventLifetime = int64_t{30} * 86400;   // s

protocol::Values ToValues(std::vector<Row> rows) {
    protocol::Values result;
    for (Row& row : rows) result.values[row.Text(0)] = std::move(row.columns[1]);
    return result;
}

std::string StoredVersion(Request& request, const std::string& key) {
    const protocol::Values stored = GetUserData(request, {key});
    return stored.values.empty() ? "" : Hash(stored.values.begin()->second);
}

std::string GiftCodeValue(const std::string& code, const std::string& content) {
    Json value;
    value.Set("status", 0);
    Json& data = value.Set("data", Json::MakeObject());
    data.Set("code", code);
    data.Set("content", content);
    return value.Write();
}

}   // namespace

protocol::Empty SetUserData(Request& request, const protocol::SetUserData& call) {
    const Limits& limits = request.shared.limits;
    Require(call.values.size() <= limits.userDataKeys, "too many keys", ErrorCode::TooLarge);
    for (const auto& [key, _] : call.values)
        Require(!key.empty() && key.size() <= limits.userDataKeySize, "invalid key");
    request.Write([&] {
        std::map<std::string, int64_t> sizes;
        int64_t total = 0, growth = 0, newKeys = 0;
        for (const Row& row :
             request.database.Run("SELECT name, size FROM user_data WHERE account = $1", {request.caller.account}))
            total += sizes[row.Text(0)] = row.Int(1);
        for (const auto& [key, value] : call.values) {
            Require(call.replaces.empty() || std::ranges::count(call.replaces, StoredVersion(request, key)) > 0,
                    "the value has changed", ErrorCode::Changed);
            const auto [stored, isNew] = sizes.try_emplace(key, 0);
            newKeys += isNew;
            growth += std::ssize(value) - stored->second;
        }
        Require(sizes.size() <= limits.userDataKeys, "too many keys", ErrorCode::TooLarge);
        // What was stored under a higher limit can still be replaced.
        Require(growth <= 0 || std::cmp_less_equal(total + growth, limits.userDataSize), "too much data",
                ErrorCode::TooLarge);
        request.LimitBytes(request.shared.storedBytes, growth + newKeys * rowSize);
        for (const auto& [key, value] : call.values) {
            request.database.Run(
                R"(INSERT INTO user_data VALUES ($1, $2, $3, $4)
                   ON CONFLICT (account, name) DO UPDATE SET size = excluded.size, value = excluded.value)",
                {request.caller.account, key, std::ssize(value), value});
        }
    });
    return {};
}

protocol::Values GetUserData(Request& request, const protocol::GetUserData& call) {
    Database& database = request.database;
    const std::string& account = request.caller.account;
    if (!call.key) return ToValues(database.Run("SELECT name, value FROM user_data WHERE account = $1", {account}));
    return ToValues(
        database.Run("SELECT name, value FROM user_data WHERE account = $1 AND name = $2", {account, *call.key}));
}

protocol::Values GetMail(Request& request, const protocol::GetMail&) {
    protocol::Values mailbox;
    const auto published = request.GetPublished();
    for (const Published::Mail& mail : published->mail) {
        if (mail.to.empty() || mail.to == request.caller.account) mailbox.values[mail.id] = mail.text;
    }
    for (const Row& row :
         request.database.Run("SELECT mail FROM deleted_mail WHERE account = $1", {request.caller.account}))
        mailbox.values.erase(row.Text(0));
    return mailbox;
}

protocol::Empty DeleteMail(Request& request, const protocol::DeleteMail& call) {
    request.Write([&] {
        protocol::Values mailbox = GetMail(request, {});
        int64_t bytes = 0;
        for (const std::string& id : call.ids) {
            if (mailbox.values.erase(id) == 0) continue;
            request.database.Run("INSERT INTO deleted_mail VALUES ($1, $2)", {request.caller.account, id});
            bytes += std::ssize(id) + rowSize;
        }
        request.LimitBytes(request.shared.storedBytes, bytes);
    });
    return {};
}

protocol::Empty SendSupport(Request& request, const protocol::SendSupport& call) {
    Require(!call.text.empty(), "the message is empty");
    Require(call.text.size() <= request.shared.limits.supportTextSize, "the message is too large", ErrorCode::TooLarge);
    request.LimitAccount(request.shared.supportMessages, "too many support messages");
    Require(request.shared.supportMessagesByAddress.Take(request.caller.address, request.now),
            "too many support messages from this address", ErrorCode::TooOften);
    request.LimitBytes(request.shared.storedBytes, std::ssize(call.text) + rowSize);
    request.Write([&] {
        request.database.Run("INSERT INTO support VALUES ($1, $2, $3)",
                             {request.caller.account, request.time, call.text});
    });
    return {};
}

protocol::Empty SendEvents(Request& request, const protocol::SendEvents& call) {
    Require(!call.events.empty(), "the batch is empty");
    Require(call.events.size() <= request.shared.limits.eventBatchSize, "the batch is too large", ErrorCode::TooLarge);
    request.LimitAccount(request.shared.eventBatches, "too many batches of events");
    request.LimitBytes(request.shared.eventBytes, std::ssize(call.events) + eventRowSize);
    request.Write([&] {
        request.database.Run("INSERT INTO events VALUES ($1, $2, $3, $4)",
                             {request.caller.account, request.time, call.events, std::ssize(call.events)});
    });
    return {};
}

protocol::Values GetTitleData(Request& request, const protocol::GetTitleData&) {
    const auto published = request.GetPublished();
    protocol::Values result{published->titleData};
    for (const auto& [code, content] : published->giftCodes) result.values[code] = GiftCodeValue(code, content);
    return result;
}

protocol::Values GetRemoteSettings(Request& request, const protocol::GetRemoteSettings&) {
    return {request.GetPublished()->RemoteValues()};
}

void DeleteOldEvents(Database& database, int64_t time, int64_t maxSize) {
    // Adding up millions of sizes takes a second, so it mustn't be part of the statement that writes.
    const std::vector<Row> lastWithoutRoom = database.Run(
        R"(SELECT MAX(sent) FROM (
               SELECT sent, SUM(size + $2) OVER (ORDER BY sent DESC) AS size_since FROM events) AS sums
           WHERE size_since > $1)",
        {maxSize, eventRowSize});
    database.Run("DELETE FROM events WHERE sent <= $1", {std::max(time - eventLifetime, lastWithoutRoom[0].Int(0))});
}

}   // namespace backend
