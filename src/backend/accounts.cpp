#include "backend/accounts.h"

#include <algorithm>

#include "backend/profile.h"
#include "backend/secrets.h"
#include "backend/service.h"

namespace backend {

namespace {

std::string CountryOf(std::string region) {
    for (char& letter : region) {
        if (letter >= 'a' && letter <= 'z') letter += 'A' - 'a';
    }
    const bool isCode = region.size() == 2 && std::ranges::all_of(region, [](char c) { return c >= 'A' && c <= 'Z'; });
    return isCode ? region : "";
}

// Only hashes of the keys are stored, so a copy of the database logs nobody in.
std::string KeyHash(const std::string& key) {
    Require(IsSecret(key), "the key should be 64 hexadecimal digits");
    return Hash(key);
}

std::string FirstText(const std::vector<Row>& rows) { return rows.empty() ? "" : rows[0].Text(0); }

std::string AccountOfDevice(Database& database, const std::string& keyHash) {
    return FirstText(database.Run("SELECT account FROM devices WHERE key_hash = $1", {keyHash}));
}

std::string AccountOfPilot(Database& database, const std::string& pilot) {
    return FirstText(database.Run("SELECT id FROM accounts WHERE pilot = $1", {pilot}));
}

void LimitNewAccounts(const Request& request) {
    Require(request.shared.newAccounts.Take(request.caller.address, request.now),
            "too many new accounts from an IP address", ErrorCode::TooOften, "--new-accounts");
}

// Within a transaction.
void CreateAccount(Request& request, const std::string& id) {
    LimitNewAccounts(request);
    request.database.Run("INSERT INTO accounts (id, country, last_active) VALUES ($1, $2, $3)",
                         {id, request.caller.country, request.time});
}

protocol::Login LogIn(Request& request, const std::string& account, bool isNew) {
    protocol::Profile profile = LoadProfile(request.database, account, request.CurrentSeason().number);
    if (profile.country != request.caller.country) {
        profile.country = request.caller.country;
        request.database.Run("UPDATE accounts SET country = $2 WHERE id = $1", {account, profile.country});
    }
    request.caller.account = account;
    return {profile, isNew};
}

// Locks the caller's pilot until the end of the transaction, and returns its account, if any.
std::string LockPilot(Request& request) {
    request.database.Run("UPDATE pilots SET name = name WHERE id = $1", {request.caller.pilot});
    return AccountOfPilot(request.database, request.caller.pilot);
}

void GivePilot(Request& request, const std::string& account) {
    auto linked = request.database.Run(
        R"(UPDATE accounts SET (pilot, name, avatar) = (SELECT id, name, avatar FROM pilots WHERE id = $2)
           WHERE id = $1 AND pilot IS NULL RETURNING id)",
        {account, request.caller.pilot});
    Require(!linked.empty(), "this account has another pilot", ErrorCode::AccountHasPilot);
}

// Returns null if the name is unknown or the password is wrong.
std::optional<protocol::Pilot> AuthenticatePilot(Request& request, const protocol::PilotSignIn& call) {
    SharedState& shared = request.shared;
    Require(shared.signIns.Take(request.caller.address, request.now), "too many sign-ins", ErrorCode::TooOften);
    // Each try counts as wrong until it has proved right, so that tries in parallel gain nothing.
    const std::string nameKey = protocol::PilotNameKey(call.name);
    const std::string nameAndAddress = nameKey + ' ' + request.caller.address;
    Require(shared.passwords.Take(nameAndAddress, request.now) &&
                shared.passwordsByAddress.Take(request.caller.address, request.now) &&
                shared.passwordsByName.Take(nameKey, request.now),
            "too many wrong passwords", ErrorCode::TooOften);
    auto rows =
        request.database.Run("SELECT id, name, avatar, password_hash FROM pilots WHERE name_key = $1", {nameKey});
    if (rows.empty() || !VerifyPassword(call.password, rows[0].Text(3))) return {};
    shared.passwords.Refund(nameAndAddress, request.now);
    shared.passwordsByAddress.Refund(request.caller.address, request.now);
    shared.passwordsByName.Refund(nameKey, request.now);
    const Row& row = rows[0];
    return protocol::Pilot{row.Text(0), row.Text(1), row.Text(2), AccountOfPilot(request.database, row.Text(0))};
}

protocol::Pilot RegisterPilot(Request& request, const protocol::PilotSignIn& call) {
    Require(call.password.size() >= protocol::minPasswordLength, "the password is too short");
    Require(protocol::IsValidAvatar(call.avatar), "unknown avatar");
    const std::string nameKey = protocol::PilotNameKey(call.name);
    const std::string existing =
        FirstText(request.database.Run("SELECT id FROM pilots WHERE name_key = $1", {nameKey}));
    if (!existing.empty()) {
        // The player may have created it before, and never got the answer. Another player's password isn't tried, as an
        // older game would move into that account.
        const std::string owner = AccountOfPilot(request.database, existing);
        const bool mayBeOwn = owner.empty() || owner == request.caller.account;
        const auto own = mayBeOwn ? AuthenticatePilot(request, call) : std::nullopt;
        Require(own.has_value(), "this name is taken", ErrorCode::NameTaken);
        return *own;
    }

    const bool belongsToComputer = std::ranges::any_of(
        request.GetPublished()->league.computerPilots,
        [&](const Published::ComputerPilot& computer) { return protocol::PilotNameKey(computer.name) == nameKey; });
    Require(!belongsToComputer, "a computer pilot has this name", ErrorCode::NameTaken);
    Require(request.shared.newPilots.Take(request.caller.address, request.now),
            "too many new pilots from an IP address", ErrorCode::TooOften, "--new-accounts");
    const protocol::Pilot pilot{NewId(), call.name, call.avatar};
    const std::string hash = HashPassword(call.password, request.shared.limits);
    auto inserted =
        request.database.Run("INSERT INTO pilots VALUES ($1, $2, $3, $4, $5) ON CONFLICT DO NOTHING RETURNING id",
                             {pilot.id, nameKey, pilot.name, pilot.avatar, hash});
    return inserted.empty() ? RegisterPilot(request, call) : pilot;   // if another server was faster, it exists now
}

}   // namespace

protocol::ServiceInfo Hello(Service& service, Session& session, const protocol::Hello& call) {
    Require(call.version >= protocol::oldestVersion, "the game is too old", ErrorCode::WrongVersion);
    Require(!session.caller.exceedsLimit, "too many connections from an IP address", ErrorCode::TooOften,
            "--connections");
    session.caller.hasSaidHello = true;
    session.caller.isDuel = call.isDuel;
    protocol::ServiceInfo info = service.Info();
    info.country = session.caller.country = CountryOf(call.region);
    return info;
}

protocol::Login DeviceLogin(Request& request, const protocol::DeviceLogin& call) {
    Database& database = request.database;
    const std::string keyHash = KeyHash(call.key);
    if (std::string account = AccountOfDevice(database, keyHash); !account.empty())
        return LogIn(request, account, false);
    Require(call.create, "no account has this device", ErrorCode::AccountNotFound);

    // Of two logins at once, only one inserts the device.
    bool isNew = false;
    database.Transaction([&] {
        const std::string id = NewId();
        isNew = !database
                     .Run("INSERT INTO devices VALUES ($1, $2, $3) ON CONFLICT DO NOTHING RETURNING account",
                          {keyHash, id, request.time})
                     .empty();
        if (isNew) CreateAccount(request, id);
    });
    return LogIn(request, AccountOfDevice(database, keyHash), isNew);
}

protocol::Empty LinkDevice(Request& request, const protocol::LinkDevice& call) {
    const std::string keyHash = KeyHash(call.key);
    request.Write([&] {
        const std::string previous = AccountOfDevice(request.database, keyHash);
        // Our game has logged the device in before. Others pay for it, or throwaway accounts could fill the table.
        if (previous.empty()) LimitNewAccounts(request);
        // Support's answer to an account that neither a device nor a pilot opens any more would reach nobody.
        request.database.Run(
            R"(UPDATE support SET account = $3 WHERE account = $2
                   AND NOT EXISTS (SELECT 1 FROM accounts WHERE id = $2 AND pilot IS NOT NULL)
                   AND NOT EXISTS (SELECT 1 FROM devices WHERE account = $2 AND key_hash <> $1))",
            {keyHash, previous, request.caller.account});
        request.database.Run(
            "INSERT INTO devices VALUES ($1, $2, $3) ON CONFLICT (key_hash) DO UPDATE SET account = $2, linked = $3",
            {keyHash, request.caller.account, request.time});
    });
    // By itself, or two accounts that link each other's oldest device would wait for each other.
    request.database.Run(
        R"(DELETE FROM devices WHERE account = $2 AND key_hash <> $1 AND key_hash NOT IN (
               SELECT key_hash FROM devices WHERE account = $2 AND key_hash <> $1 ORDER BY linked DESC LIMIT $3))",
        {keyHash, request.caller.account, request.shared.limits.devices - 1});
    return {};
}

protocol::Profile GetProfile(Request& request, const protocol::GetProfile&) {
    return LoadProfile(request.database, request.caller.account, request.CurrentSeason().number);
}

protocol::Pilot PilotSignIn(Request& request, const protocol::PilotSignIn& call) {
    Require(protocol::IsValidPilotName(call.name, call.create), "invalid name");
    Require(call.password.size() <= protocol::maxPasswordLength, "the password is too long");
    const auto pilot = call.create ? RegisterPilot(request, call) : AuthenticatePilot(request, call);
    Require(pilot.has_value(), "wrong name or password", ErrorCode::WrongPassword);
    request.caller.pilot = pilot->id;
    return *pilot;
}

protocol::Profile LinkPilot(Request& request, const protocol::LinkPilot&) {
    request.Write([&] {
        const std::string owner = LockPilot(request);
        if (owner == request.caller.account) return;
        Require(owner.empty(), "this pilot has another account", ErrorCode::PilotHasAccount);
        GivePilot(request, request.caller.account);
    });
    return GetProfile(request, {});
}

protocol::Login PilotLogin(Request& request, const protocol::PilotLogin&) {
    std::string account;
    bool isNew = false;
    request.database.Transaction([&] {
        account = LockPilot(request);
        isNew = account.empty();
        if (!isNew) return;
        account = NewId();
        CreateAccount(request, account);
        GivePilot(request, account);
    });
    return LogIn(request, account, isNew);
}

protocol::Empty SetAvatar(Request& request, const protocol::SetAvatar& call) {
    Require(protocol::IsValidAvatar(call.avatar), "unknown avatar");
    request.Write([&] {
        const std::string pilot = FirstText(request.database.Run(
            "UPDATE accounts SET avatar = $2 WHERE id = $1 RETURNING pilot", {request.caller.account, call.avatar}));
        Require(!pilot.empty(), "this account has no pilot", ErrorCode::NotAllowed);
        request.database.Run("UPDATE pilots SET avatar = $2 WHERE id = $1", {pilot, call.avatar});
    });
    return {};
}

}   // namespace backend
