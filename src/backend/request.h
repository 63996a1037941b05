#pragma once

#include <atomic>

#include "backend/published.h"
#include "backend/session.h"

namespace backend {

// What the workers share. Thread-safe.
class SharedState {
public:
    explicit SharedState(const Limits& limits) : limits(limits) {}

    // The latest publication. It is parsed again only when its version has changed.
    std::shared_ptr<const Published> GetPublished(Database& database);

    const Limits limits;
    RateLimits newAccounts{limits.newAccounts}, newPilots{limits.newAccounts};   // by address
    RateLimits passwords{limits.wrongPasswords};                                 // by name and address together
    RateLimits passwordsByAddress{limits.wrongPasswordsByAddress}, passwordsByName{limits.wrongPasswordsByName};
    RateLimits signIns{limits.signIns};                                          // by address
    RateLimits scoreChanges{limits.scoreChanges}, chatTexts{limits.chatTexts};   // by account
    RateLimits chatTextsByAddress{limits.chatTextsByAddress}, chatBytesByAddress{limits.chatBytesByAddress};
    RateLimits supportMessagesByAddress{limits.supportMessagesByAddress};
    RateLimits storedBytes{limits.storedBytes}, eventBytes{limits.eventBytes};               // by address
    RateLimits supportMessages{limits.supportMessages}, eventBatches{limits.eventBatches};   // by account
    std::atomic<int> openedSeason = 0;   // the computer pilots are on its leaderboard
    std::atomic<int64_t> chatListeners[std::size(protocol::chatChannels)] = {};   // on this server

private:
    std::mutex mutex;
    int64_t publishedVersion = 0;
    std::shared_ptr<const Published> published;
};

// One call on a worker.
struct Request {
    Database& database;
    SharedState& shared;
    Caller& caller;   // a copy, which replaces the session's afterwards
    double now;       // monotonic seconds
    int64_t time;     // UTC seconds

    // Refuses the call if the caller's account has used up that rate, on whichever connections.
    void LimitAccount(RateLimits& rate, const char* refusal) const {
        Require(rate.Take(caller.account, now), refusal, ErrorCode::TooOften);
    }
    // Refuses the call if the caller's address has stored too much. What shrinks, by a negative number, makes room.
    void LimitBytes(RateLimits& rate, int64_t bytes) const {
        Require(rate.Take(caller.address, now, static_cast<double>(bytes)), "too much data from this address",
                ErrorCode::TooOften);
    }
    // A transaction that first locks the caller's account, so that the account's writes never overlap.
    void Write(const std::function<void()>& body);
    std::shared_ptr<const Published> GetPublished() { return shared.GetPublished(database); }
    Season CurrentSeason() { return GetPublished()->SeasonAt(time); }
};

}   // namespace backend
